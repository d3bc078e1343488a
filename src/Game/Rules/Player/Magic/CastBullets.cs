using Engine.Physics;

namespace ThornveilPlayerSystem;

/// <summary>The bullets of the current cast, and those that earlier casts still have to fire or end.</summary>
sealed class CastBullets(Caster caster)
{
    /// <summary>A unit that was ordered is known by then, or will never be.</summary>
    const int FramesOfABirth = 3;

    record struct Shot(float Angle, float Speed);

    record struct PendingInstantBulletBurst(MagicData Magic, Shot Shot, float Timer, int CreatedCount);

    record struct Ending(uint UnitId, float Delay, int FramesLeft);

    readonly List<uint> bulletUnitIdList = [];
    readonly List<PendingInstantBulletBurst> bursts = [];
    readonly List<Ending> endings = [];

    Shot? requested;
    float fireTimer;

    /// <summary>With those that are not born yet, and those that have ended.</summary>
    public int Count => bulletUnitIdList.Count;

    EntityManager Entities => caster.Entities;

    /// <summary>None before its birth and after its end.</summary>
    public Entity this[int index] => UnitManager.Instance.GetEntity(bulletUnitIdList.ElementAtOrDefault(index));

    public static Vector2 OffsetOf(MagicData magic, int index) => magic.CreatePosOffset.ElementAtOrDefault(index);

    /// <summary>Asks for a volley in this frame. One comes once it has been asked for throughout the magic's interval.</summary>
    public void RequestFire(MagicData magic, bool standing = false) => requested = Aim(magic, standing);

    public void FireIfRequested(MagicData magic, float delta)
    {
        fireTimer = requested is null ? 0 : fireTimer + delta;
        if (requested is { } shot && fireTimer >= magic.BulletCreateInterval)
        {
            fireTimer -= magic.BulletCreateInterval;
            if (Count < magic.BulletCount) bulletUnitIdList.AddRange(CreateVolley(magic, shot));
        }
        requested = null;
    }

    /// <summary>One volley at once, and no more.</summary>
    public void CreateStanding(MagicData magic) => bulletUnitIdList.AddRange(CreateVolley(magic, Aim(magic, standing: true)));

    /// <summary>All the magic's bullets, a volley at a time, whatever the caster does meanwhile.</summary>
    public void StartBurst(MagicData magic)
    {
        var shot = Aim(magic, standing: false);
        int created = CreateVolley(magic, shot).Length;
        if (created > 0) bursts.Add(new(magic, shot, 0, created));
    }

    /// <summary>Holds a bullet where it is put. It does not age meanwhile, or it might be gone when it is let go.</summary>
    public void Hold(Entity bullet, Vector2 place, EffectSurfaceComponent look = default)
    {
        Entities.PlaceUnit(bullet, place);

        // It was carried here and has not flown, so it has met nobody on the way.
        Entities.Get<BulletSweepComponent>(bullet) = new(place);
        Entities.Get<BulletTimerComponent>(bullet).updateTimer = 0;
        Entities.Add(bullet, new Rotation(caster.Angle));
        Entities.Add(bullet, look with { rotationAngle = new(0, 0, caster.Angle) });
    }

    /// <summary>The cast is over, and its bullets have this many seconds left.</summary>
    public void EndAfter(float delay)
    {
        foreach (uint unitId in bulletUnitIdList) endings.Add(new(unitId, delay, FramesOfABirth));
        LetGo();
    }

    /// <summary>The cast is over, and its bullets live as long as their row says.</summary>
    public void LetGo()
    {
        bulletUnitIdList.Clear();
        fireTimer = 0;
    }

    public void Advance(float delta)
    {
        for (int index = bursts.Count - 1; index >= 0; index--)
        {
            var burst = bursts[index];
            var magic = burst.Magic;
            for (burst.Timer += delta; burst.Timer >= magic.BulletCreateInterval && burst.CreatedCount < magic.BulletCount;)
            {
                burst.CreatedCount += CreateVolley(magic, burst.Shot).Length;
                burst.Timer -= magic.BulletCreateInterval;
            }
            if (burst.CreatedCount < magic.BulletCount) bursts[index] = burst;
            else bursts.RemoveAt(index);
        }

        for (int index = endings.Count - 1; index >= 0; index--)
        {
            var (unitId, delay, framesLeft) = endings[index];
            var bullet = UnitManager.Instance.GetEntity(unitId);
            if (Entities.Exists(bullet)) Entities.Add(bullet, new UnitDestroyDelayComponent(delay));
            if (Entities.Exists(bullet) || framesLeft == 0) endings.RemoveAt(index);
            else endings[index] = new(unitId, delay, framesLeft - 1);
        }
    }

    Shot Aim(MagicData magic, bool standing)
    {
        var row = ConfigManager.Instance.BulletDataMap[magic.BulletId];
        if (standing || row.Velocity == 0) return new(caster.Angle, 0);

        // A pointer that lies between shoulder and tip gives only the way.
        var offset = caster.PointedAt - caster.WeaponTip ?? Vector2.Zero;
        if (Vector2.Dot(offset, caster.Direction) <= 0) return new(caster.Angle, row.Velocity);
        return new(Ballistics.AngleToHit(offset, row.Velocity, row.Gravity * MotionSystem.Gravity), row.Velocity);
    }

    uint[] CreateVolley(MagicData magic, Shot shot)
    {
        if (!ConfigManager.Instance.BulletDataMap.TryGetValue(magic.BulletId, out var row)) return [];
        var bullet = BulletBlob.Of(row, row.Damage, DamageType.Magic, TargetType.All) with { Speed = shot.Speed };
        var info = bullet.Write();
        var kind = (short)UnitManager.GetUnitKind(magic.BulletId);
        var place = PlaceOf(row);

        var unitIds = new uint[magic.BulletCreateCountOneTime];
        for (int index = 0; index < unitIds.Length; index++)
            unitIds[index] = UnitManager.Instance.CreateLocalBullet(
                kind, place + OffsetOf(magic, index), shot.Angle, info, caster.Player, caster.UnitId);
        return unitIds;
    }

    /// <summary>A whirlwind stands on the ground, even one cast from the saddle; only the mouse can put one in the air.</summary>
    Vector2 PlaceOf(BulletData bullet)
    {
        var onFoot = StaffWeaponBulletUtil.ShoulderOnFoot(Entities, caster.Player);
        bool stands = onFoot.Y - UnitManager.Instance.BodyOf(bullet.PrefabUrl)!.Size.Y / 2 <= caster.Feet.Y;
        return stands && caster.PointedAt is null ? caster.WeaponTip + onFoot - caster.Shoulder : caster.WeaponTip;
    }
}
