using Engine.Physics;
using static Thornveil.CreatureFigure;

namespace Thornveil;

/// <summary>
/// Getting on and off. Alone, the mount's entity sleeps until the ride is over. In a room the host takes the mount out of the
/// world, and the rider carries a record of it. Either way the rider's view draws it.
/// </summary>
public static class Riding
{
    public const float FullFlyEnergy = 100;

    /// <summary>How much higher he sits than he stands.</summary>
    public const float SeatHeight = 1;

    /// <summary>
    /// What a second in the air costs, and what one on the ground gives back: it lasts for ten seconds, and fills up in twenty.
    /// </summary>
    const float FlyEnergySpent = 10, FlyEnergyRegained = 5;

    static EntityManager Entities => World.Default!.Entities;

    public static bool IsRiding(this EntityManager entities, Entity player) =>
        !entities.GetOrDefault<PlayerSpineComponent>(player).mountEntity.IsNone
        || entities.Has<PlayerNetMountPersistComponent>(player);

    /// <summary>What is seen of a unit. A rider has the box of his mount, and looks out over it.</summary>
    public static Vector2 FigureSize(this EntityManager entities, Entity unit) =>
        entities.Get<Collider>(unit).Bounds.Size + new Vector2(0, entities.IsRiding(unit) ? SeatHeight : 0);

    /// <summary>What he rides, in whichever of the two ways; null on foot.</summary>
    public static PlayerNetMountPersistComponent? MountOf(Entity player) =>
        Entities.TryGet(player, out PlayerNetMountPersistComponent record)
            ? record
            : RecordOf(Entities.GetOrDefault<PlayerSpineComponent>(player).mountEntity);

    /// <summary>All that must be known to make the mount anew; null for anything but a saddled creature.</summary>
    public static PlayerNetMountPersistComponent? RecordOf(Entity mount)
    {
        if (Entities.GetOrDefault<MountableCreatureComponent>(mount) is not { isSaddled: 1 } tack) return null;
        return new(
            Entities.Get<UnitKindComponent>(mount).kind,
            tack.saddleId,
            Entities.Get<CreatureInfomationComponent>(mount).hp,
            Entities.TryGet(mount, out FlyAlpacaPersistedEnergyCpt kept) ? kept.flyEnergy : FullFlyEnergy,
            Entities.Has<FlyAlpacaUnitComponent>(mount));
    }

    public static void MountLocalKeepingWorldMount(Entity player, Entity mount)
    {
        if (RecordOf(mount) is not { } record) return;
        Entities.Get<PlayerSpineComponent>(player).mountEntity = mount;
        Entities.Get<MountableCreatureComponent>(mount).riderEntity = player;
        Entities.Add<Disabled>(mount);
        Entities.Remove<UnitFollowByGameObject>(mount);
        UnitManager.Instance.RemoveGameObject(Entities.Get<UnitIDComponent>(mount).id);
        SitUp(player, record);
        Debug.Log("[骑乘重构] 上马初始化成功，碰撞体已调整，坐骑实体已休眠。");
    }

    /// <summary>The mount wakes where its rider stands. Returns it, or none if it is gone.</summary>
    public static Entity DismountLocalKeepingWorldMount(Entity player)
    {
        ref var figure = ref Entities.Get<PlayerSpineComponent>(player);
        var mount = Entities.Exists(figure.mountEntity) ? figure.mountEntity : Entity.None;
        figure.mountEntity = Entity.None;
        if (!mount.IsNone) Wake(mount, player);
        GetDown(player);
        Debug.Log("[骑乘重构] 成功下马，模型和碰撞体已重置。");
        return mount;
    }

    public static float FlyEnergyAfter(float seconds, float flyEnergy, bool flies) =>
        Bounded(flyEnergy + (flies ? -FlyEnergySpent : FlyEnergyRegained) * seconds);

    /// <summary>
    /// What every peer does when the host says that a player rides. The host says it again after each break in the connection:
    /// one who already rides that mount rides on, and may be high in the air.
    /// </summary>
    public static void BeginByRecord(Entity player, PlayerNetMountPersistComponent record)
    {
        if (!Entities.Has<PlayerSpineComponent>(player)) return;
        bool goesOn = Entities.TryGet(player, out PlayerNetMountPersistComponent ridden)
            && ridden with { flyEnergy = record.flyEnergy } == record;
        if (goesOn) return;

        Entities.Add(player, record);
        if (!Entities.Has<UnLocalUnitComponent>(player)) SitUp(player, record);
    }

    /// <summary>Returns the record as the ride has left it, for the host to make the mount from; null if he had none.</summary>
    public static PlayerNetMountPersistComponent? EndByRecord(Entity player)
    {
        if (!Entities.TryGet(player, out PlayerNetMountPersistComponent record)) return null;
        if (Entities.TryGet(player, out FlyingAlpacaRideStateCpt flight)) record.flyEnergy = Bounded(flight.flyEnergy);
        Entities.Remove<PlayerNetMountPersistComponent>(player);
        GetDown(player);
        return record;
    }

    static void SitUp(Entity player, PlayerNetMountPersistComponent mount)
    {
        int creatureId = UnitType.CREATURE + mount.mountKind;
        if (UnitManager.Instance.BodyOf(UnitManager.TemplateName(creatureId)) is { } body)
        {
            var own = Entities.Get<Collider>(player);
            if (!Entities.Has<OwnColliderComponent>(player)) Entities.Add(player, new OwnColliderComponent(own));
            var box = body.Collider.Bounds;
            Reshape(player, Collider.Box(box.Center with { X = own.Bounds.Center.X }, box.Size, own.Layer));
        }
        if (mount.isFlyingAlpaca) Entities.Add(player, new FlyingAlpacaRideStateCpt(Bounded(mount.flyEnergy), isFlying: false));

        AchievementService.Instance.Report(AchievementConditionType.RideCreature, creatureId);
        if (mount.saddleId > 0) AchievementService.Instance.Report(AchievementConditionType.RideCreature, mount.saddleId);
    }

    static void GetDown(Entity player)
    {
        if (Entities.TryGet(player, out OwnColliderComponent own)) Reshape(player, own.collider);
        Entities.Remove<OwnColliderComponent>(player);

        if (!Entities.TryGet(player, out FlyingAlpacaRideStateCpt flight)) return;
        ref var velocity = ref Entities.Get<Velocity>(player).Linear;
        velocity = flight.isFlying ? Vector2.Zero : velocity with { Y = 0 };
        Entities.Remove<FlyingAlpacaRideStateCpt>(player);
    }

    static void Wake(Entity mount, Entity rider)
    {
        Entities.Remove<Disabled>(mount);
        Entities.PlaceUnit(mount, Entities.Get<Position>(rider).XY);
        Entities.Get<MountableCreatureComponent>(mount).riderEntity = Entity.None;
        if (Entities.TryGet(rider, out FlyingAlpacaRideStateCpt flight))
            Entities.Add(mount, new FlyAlpacaPersistedEnergyCpt(Bounded(flight.flyEnergy)));

        // Its old way and the bites at the place where it was mounted mean nothing here.
        Entities.GetList<CreatureMovingPathData>(mount).Clear();
        Entities.GetList<UnitBeAttackBufferData>(mount).Clear();
        Entities.Remove<CreatureMovePointCheckComponent>(mount);
        ref var figure = ref Entities.Get<CreatureSpineComponent>(mount);
        figure.loopAnima = AnimationType.Idle;
        figure.faceLeft = Entities.Get<PlayerSpineComponent>(rider).faceLeft;
    }

    static void Reshape(Entity player, Collider collider)
    {
        Entities.Add(player, collider);
        UnitColliderBounds2DUtility.Sync(Entities, player);
    }

    static float Bounded(float flyEnergy) => float.IsNaN(flyEnergy) ? FullFlyEnergy : Math.Clamp(flyEnergy, 0, FullFlyEnergy);
}
