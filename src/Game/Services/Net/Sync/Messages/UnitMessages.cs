namespace Thornveil.Network;

// Units come, hurt each other and go. Their state in every tick is an EntityState.

[Message(37, IsDealing = true)]
public readonly record struct C2H_EntitySpawn(
    uint UnitId, int UnitType, short UnitKind, Vector2 Place, float Angle, float Velocity, uint CreatorUnitId,
    CreateType CreateType, InfoBlob Info) : ILayout<C2H_EntitySpawn>
{
    public static C2H_EntitySpawn Of(in UnitCreateBufferData record) => new(
        record.unitId, record.unitType, record.unitKind, record.unitPos, record.angle, record.velocity, record.creatorUnitId,
        record.createType, record.info);

    public C2H_EntitySpawn Layout(MessageCodec c) => new(
        c.Field(UnitId), c.Field(UnitType), c.Field(UnitKind), c.Field(Place), c.Field(Angle), c.Field(Velocity),
        c.Field(CreatorUnitId), (CreateType)c.Field((byte)CreateType), c.Field(Info));
}

[Message(57)]
public readonly record struct H2R_EntitySpawn(C2H_EntitySpawn Unit) : ILayout<H2R_EntitySpawn>
{
    public H2R_EntitySpawn Layout(MessageCodec c) => new(Unit.Layout(c));
}

[Message(39, IsDealing = true)]
public readonly record struct C2H_EntityDespawn(IReadOnlyList<uint> UnitIds) : ILayout<C2H_EntityDespawn>
{
    public C2H_EntityDespawn Layout(MessageCodec c) => new(c.Rows(UnitIds));
}

[Message(58)]
public readonly record struct H2R_EntityDespawn(IReadOnlyList<uint> UnitIds) : ILayout<H2R_EntityDespawn>
{
    public H2R_EntityDespawn Layout(MessageCodec c) => new(c.Rows(UnitIds));
}

[Message(24)]
public readonly record struct C2H_EntityMessage(uint TargetUnitId, byte[] Bytes) : ILayout<C2H_EntityMessage>
{
    public C2H_EntityMessage Layout(MessageCodec c) => new(c.Field(TargetUnitId), c.Field(Bytes));
}

[Message(110, IsDealing = true)]
public readonly record struct H2P_EntityMessage(IReadOnlyList<C2H_EntityMessage> Rows) : ILayout<H2P_EntityMessage>
{
    public H2P_EntityMessage Layout(MessageCodec c) => new(c.Rows(Rows));
}

[Message(12)]
public readonly record struct C2H_HurtData(
    uint AttackerUnitId, uint VictimUnitId, byte DamageType, byte DeathCause, float Damage, Vector2 Force, float StunTime,
    Vector2 Direction) : ILayout<C2H_HurtData>
{
    public C2H_HurtData Layout(MessageCodec c) => new(
        c.Field(AttackerUnitId), c.Field(VictimUnitId), c.Field(DamageType), c.Field(DeathCause), c.Field(Damage),
        c.Field(Force), c.Field(StunTime), c.Field(Direction));
}

[Message(62)]
public readonly record struct H2R_HurtResult(
    uint AttackerUnitId, uint VictimUnitId, byte DamageType, float FinalDamage, float VictimHpAfter, Vector2 Force,
    float StunTime, Vector2 Direction, bool IsDead) : ILayout<H2R_HurtResult>
{
    public H2R_HurtResult Layout(MessageCodec c) => new(
        c.Field(AttackerUnitId), c.Field(VictimUnitId), c.Field(DamageType), c.Field(FinalDamage), c.Field(VictimHpAfter),
        c.Field(Force), c.Field(StunTime), c.Has(2 * sizeof(float) + sizeof(byte)) ? c.Field(Direction) : default,
        (c.Field(Convert.ToByte(IsDead)) & 1) != 0);
}

[Message(113)]
public readonly record struct H2P_KillAchievementAck(int CreatureId) : ILayout<H2P_KillAchievementAck>
{
    public H2P_KillAchievementAck Layout(MessageCodec c) => new(c.Field(CreatureId));
}

[Message(79)]
public readonly record struct H2R_HPBar : ILayout<H2R_HPBar>
{
    public H2R_HPBar Layout(MessageCodec c) => this;
}

[Message(81)]
public readonly record struct H2R_AddBuff : ILayout<H2R_AddBuff>
{
    public H2R_AddBuff Layout(MessageCodec c) => this;
}

[Message(82)]
public readonly record struct H2R_RemoveBuff : ILayout<H2R_RemoveBuff>
{
    public H2R_RemoveBuff Layout(MessageCodec c) => this;
}

[Message(7)]
public readonly record struct C2H_BulletSpawn(
    uint BulletUnitId, short BulletKind, Vector2 Place, float Angle, float Velocity, uint CreatorUnitId,
    InfoBlob Info) : ILayout<C2H_BulletSpawn>
{
    public C2H_BulletSpawn Layout(MessageCodec c) => new(
        c.Field(BulletUnitId), c.Field(BulletKind), c.Field(Place), c.Field(Angle), c.Field(Velocity), c.Field(CreatorUnitId),
        c.Field(Info));
}

[Message(59)]
public readonly record struct H2R_BulletSpawn(uint OwnerUnitId, C2H_BulletSpawn Bullet) : ILayout<H2R_BulletSpawn>
{
    public H2R_BulletSpawn Layout(MessageCodec c) => new(c.Field(OwnerUnitId), Bullet.Layout(c));
}

public readonly record struct BulletRow(uint BulletUnitId, Vector2 Place, Vector2 Velocity) : ILayout<BulletRow>
{
    public const int Bytes = 20;

    public BulletRow Layout(MessageCodec c) => new(c.Field(BulletUnitId), c.Field(Place), c.Field(Velocity));
}

/// <summary>A single row without a count is read too.</summary>
[Message(8)]
public readonly record struct C2H_BulletUpdate(IReadOnlyList<BulletRow> Rows) : ILayout<C2H_BulletUpdate>
{
    public C2H_BulletUpdate Layout(MessageCodec c)
    {
        var rows = c.HasOnly(BulletRow.Bytes) ? c.Rows(Rows, count: 1) : c.Rows(Rows);
        if (rows.Count == 0 || c.Unread > 0) c.Refuse();
        return new(rows);
    }
}

[Message(60)]
public readonly record struct H2R_BulletUpdate(IReadOnlyList<BulletRow> Rows) : ILayout<H2R_BulletUpdate>
{
    public H2R_BulletUpdate Layout(MessageCodec c) => new(c.Rows(Rows));
}

[Message(9)]
public readonly record struct C2H_BulletDespawn(uint BulletUnitId) : ILayout<C2H_BulletDespawn>
{
    public C2H_BulletDespawn Layout(MessageCodec c) => new(c.Field(BulletUnitId));
}

[Message(61)]
public readonly record struct H2R_BulletDespawn(IReadOnlyList<uint> BulletUnitIds) : ILayout<H2R_BulletDespawn>
{
    public H2R_BulletDespawn Layout(MessageCodec c) => new(c.Rows(BulletUnitIds));
}

[Message(78)]
public readonly record struct H2R_BulletEvent(byte EventId, uint BulletUnitId, Vector2 Place, float Angle, int DestroyEffectId)
    : ILayout<H2R_BulletEvent>
{
    public H2R_BulletEvent Layout(MessageCodec c) => new(
        c.Field(EventId), c.Field(BulletUnitId), c.Field(Place), c.Field(Angle), c.Field(DestroyEffectId));
}
