namespace ThornveilUnitComponent;

/// <summary>
/// What a bullet does and how fast it flies, in 45 bytes. With a speed of 0 its create record's velocity holds.
/// </summary>
public readonly record struct BulletBlob(BulletInfomationComponent Bullet, float Speed)
{
    /// <summary>A bullet as its row describes it, with the shooter's damage and choice of targets.</summary>
    public static BulletBlob Of(BulletData row, float damage, DamageType damageType, TargetType targetType) => new(
        new()
        {
            hp = row.Hp,
            damage = damage,
            damageType = damageType,
            targetType = targetType,
            force = row.AttackForce,
            stunTime = row.StunTime,
            attackRect = row.AttackRectSize,
            attackCD = row.AttackCD,
            collideDestroy = row.CollideDestroy,
        },
        row.Velocity);

    public static BulletBlob Read(InfoBlob info)
    {
        var package = info.Read();
        var bullet = new BulletInfomationComponent
        {
            hp = package.ReadFloat(),
            damage = package.ReadFloat(),
            damageType = (DamageType)package.ReadInt(),
            targetType = (TargetType)package.ReadInt(),
            force = new(package.ReadFloat(), package.ReadFloat()),
            stunTime = package.ReadFloat(),
            attackRect = new(package.ReadFloat(), package.ReadFloat()),
        };
        float speed = package.ReadFloat();
        bullet.collideDestroy = package.ReadBool();
        bullet.attackCD = package.ReadFloat();
        return new(bullet, speed);
    }

    public InfoBlob Write() => BytePackage.Encode(WriteTo);

    void WriteTo(BytePackage package)
    {
        package.WriteFloat(Bullet.hp);
        package.WriteFloat(Bullet.damage);
        package.WriteInt((int)Bullet.damageType);
        package.WriteInt((int)Bullet.targetType);
        package.WriteFloat(Bullet.force.X);
        package.WriteFloat(Bullet.force.Y);
        package.WriteFloat(Bullet.stunTime);
        package.WriteFloat(Bullet.attackRect.X);
        package.WriteFloat(Bullet.attackRect.Y);
        package.WriteFloat(Speed);
        package.WriteBool(Bullet.collideDestroy);
        package.WriteFloat(Bullet.attackCD);
    }
}
