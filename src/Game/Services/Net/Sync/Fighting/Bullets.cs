using Engine.Physics;
using ThornveilPlayerSystem;

namespace Thornveil.Network;

/// <summary>A bullet flies in the game that fired it. The others get a copy, which follows its ticks and hurts nobody.</summary>
public sealed class Bullets : RoomSubject
{
    /// <summary>No row has an angle. A bullet that is held or stuck is sent with this small speed, the way it points.</summary>
    const float Crawl = 0.1f;

    /// <summary>How fast a ball of wind seems to grow; what its caster has gathered is not told.</summary>
    const float SecondsToGrow = 1.5f;

    /// <summary>Of one message.</summary>
    const int MaxRows = 1024;

    readonly Query own = Entities.Query().All<BulletUnitComponent, UnitInitedComponent>().None<UnLocalUnitComponent>();
    readonly List<BulletRow> rows = [];

    protected internal override void Begin()
    {
        OnReport<UnitReport.Spawned>(born =>
        {
            if (born.Record.unitType == UnitType.BULLET) TellOfShot(born.Record);
        });
        OnReport<UnitReport.Despawned>(gone =>
        {
            if (gone.UnitType != UnitType.BULLET) return;
            if (IsHost) Room.SendToRoom(new H2R_BulletDespawn([gone.UnitId]));
            else Room.SendToHost(new C2H_BulletDespawn(gone.UnitId));
        });

        // It travels like the burst of a bullet that nobody knows.
        OnReport<EffectReport>(effect =>
            Room.SendToRoom(new H2R_BulletEvent(EventId: 0, BulletUnitId: 0, effect.Place, Angle: 0, effect.EffectId)));

        FromGuest<C2H_BulletSpawn>((guest, shot) =>
        {
            bool isHis = guest.Owns(shot.BulletUnitId) && shot.CreatorUnitId == guest.UnitId;
            if (isHis && TryMirror(shot))
                Room.SendToRoom(new H2R_BulletSpawn(shot.CreatorUnitId, shot));
        });
        FromGuest<C2H_BulletUpdate>((guest, update) =>
        {
            if (!update.Rows.All(row => guest.Owns(row.BulletUnitId))) return;
            Follow(update.Rows);
            Room.SendToRoom(new H2R_BulletUpdate(update.Rows));
        });
        FromGuest<C2H_BulletDespawn>((guest, gone) =>
        {
            if (guest.Owns(gone.BulletUnitId)) EndForAll([gone.BulletUnitId]);
        });

        FromHost<H2R_BulletSpawn>(spawn =>
        {
            var shot = spawn.Bullet;
            bool isOwn = shot.CreatorUnitId == Room.Manager.LocalUnitId;
            Debug.Log($"[NetCombat] H2R_BulletSpawn owner={spawn.OwnerUnitId} creator={shot.CreatorUnitId} "
                + $"localResolved={Room.Manager.LocalUnitId} bulletUnitId={shot.BulletUnitId} kind={shot.BulletKind} "
                + $"skip={isOwn}");
            if (!isOwn) TryMirror(shot);
        });
        FromHost<H2R_BulletUpdate>(update => Follow(update.Rows));
        FromHost<H2R_BulletDespawn>(gone => End(gone.BulletUnitIds));
        FromHost<H2R_BulletEvent>(ShowImpact);
    }

    protected internal override void OnTick()
    {
        foreach (var bullet in own)
        {
            var velocity = Entities.Get<Velocity>(bullet).Linear;
            if (velocity.Length() < Crawl) velocity = Velocity.Along(Entities.Get<Rotation>(bullet).Degrees, Crawl).Linear;
            rows.Add(new(Entities.Get<UnitIDComponent>(bullet).id, Entities.Get<Position>(bullet).XY, velocity));
            if (rows.Count == MaxRows) TellRows();
        }
        if (rows.Count > 0) TellRows();
    }

    /// <summary>A flame that he held would burn for ever.</summary>
    protected internal override void OnGuestAway(Guest guest) =>
        EndForAll([.. Units.Units.Keys.Where(id => guest.Owns(id) && IsCopy(Units.GetEntity(id)))]);

    static bool IsCopy(Entity unit) => Entities.Has<BulletUnitComponent>(unit) && Entities.Has<UnLocalUnitComponent>(unit);

    static bool TryMirror(C2H_BulletSpawn shot)
    {
        var (id, kind, place, angle, speed, creatorId, info) = shot;
        bool isKnownKind = kind >= 0 && ConfigManager.Instance.BulletDataMap.ContainsKey(UnitType.BULLET + kind);
        bool isThere = Units.Units.ContainsKey(id) || Units.IsUnborn(id);
        if (isThere) Debug.Log($"[NetCombat] H2R_BulletSpawn skip duplicate unitId={id}");
        if (!isKnownKind || id == 0 || isThere) return false;
        Units.CreateRemoteBullet(id, kind, Sanitizer.NearTheWorld(place), angle, speed, info, creatorId);
        return true;
    }

    /// <summary>One that is not born yet flies on from its start, and is put right by the next tick.</summary>
    static void Follow(IReadOnlyList<BulletRow> told)
    {
        foreach (var (id, place, velocity) in told)
        {
            var bullet = Units.GetEntity(id);
            if (!IsCopy(bullet))
            {
                if (!bullet.IsNone) Debug.Log($"[NetCombat] H2R_BulletUpdate skip local bullet unitId={id}");
                continue;
            }

            NetRemoteTransformLerpSystem.Aim(Entities, bullet, place, velocity);
            Entities.Add(bullet, LookOf(bullet, new(velocity)));
        }
    }

    /// <summary>The larger a ball of wind is, the faster it is thrown.</summary>
    static EffectSurfaceComponent LookOf(Entity bullet, Velocity motion)
    {
        var turn = new Vector3(0, 0, motion.Degrees);
        float speed = motion.Linear.Length(), age = Entities.Get<BulletTimerComponent>(bullet).updateTimer;
        float fullSpeed = ConfigManager.Instance.BulletDataMap[Entities.UnitIndex(bullet)].Velocity;
        return speed > 2 * Crawl && fullSpeed > 0
            ? new(turn, speed / fullSpeed, WindRotatePillCasting.PHASE_LAUNCH)
            : new(turn, age / SecondsToGrow, WindRotatePillCasting.PHASE_ACCUM);
    }

    static void ShowImpact(H2R_BulletEvent impact)
    {
        const byte BulletEvent_HitTile = 1;
        if (impact.EventId > BulletEvent_HitTile) return;

        var bullet = Units.GetEntity(impact.BulletUnitId);
        int effectId = impact.DestroyEffectId < 1 && IsCopy(bullet)
            ? ConfigManager.Instance.BulletDataMap[Entities.UnitIndex(bullet)].DestroyEffectId
            : impact.DestroyEffectId;
        EffectCreateEvent.At(effectId, impact.Place, impact.Angle).Post(Entities);
    }

    void TellRows()
    {
        if (IsHost) Room.SendToRoom(new H2R_BulletUpdate(rows));
        else Room.SendToHost(new C2H_BulletUpdate(rows));
        rows.Clear();
    }

    /// <summary>One that ends in the frames of its birth still bursts. No other kind of unit is ended this way.</summary>
    void End(IReadOnlyList<uint> ids)
    {
        foreach (uint id in ids)
            Room.WithUnit(id, unit =>
            {
                if (IsCopy(unit)) Entities.Add<UnitDestroyComponent>(unit);
            });
    }

    void EndForAll(uint[] ids)
    {
        End(ids);
        foreach (uint[] batch in ids.Chunk(MaxRows)) Room.SendToRoom(new H2R_BulletDespawn(batch));
    }

    void TellOfShot(in UnitCreateBufferData record)
    {
        var shot = new C2H_BulletSpawn(
            record.unitId, record.unitKind, record.unitPos, record.angle, record.velocity, record.creatorUnitId, record.info);
        if (IsHost) Room.SendToRoom(new H2R_BulletSpawn(record.creatorUnitId, shot));
        else Room.SendToHost(shot);
    }
}
