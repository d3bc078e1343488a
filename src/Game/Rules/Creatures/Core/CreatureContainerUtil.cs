using Thornveil.Network;

namespace Thornveil;

/// <summary>Stables. One holds one mount, until somebody rides it out or the stable is gone.</summary>
public static class CreatureContainerUtil
{
    const float Reach = 3;

    static EntityManager Entities => World.Default!.Entities;

    public static Rect GetStableLimits(int rootI, int rootJ) => new(rootJ, rootI, Width: 3, Height: 4);

    /// <summary>The middle of its bottom row.</summary>
    public static Vector2 GetStableCenter(int rootI, int rootJ) => new(rootJ + 1.5f, rootI + 0.5f);

    public static bool IsStable(Cell cell) => cell.Root is { Type: TileTypeConst.LargeDecoration, State: TileStateConst.Stable };

    public static bool IsStableOccupied(int rootI, int rootJ) => Occupants(rootI, rootJ).Any();

    /// <summary>The local player uses any cell of a stable. True when his mount is shut in, or the host has been asked.</summary>
    public static bool TryShutInFromStableInteraction(Cell stable)
    {
        var (i, j) = ((short)stable.Root.I, (short)stable.Root.J);
        var player = UnitManager.Instance.GetLocalPlayer();
        if (!IsStable(stable) || IsStableOccupied(i, j) || Riding.MountOf(player) is not { } ridden) return false;
        if (Vector2.Distance(Entities.Get<Position>(player).XY, GetStableCenter(i, j)) > Reach) return false;

        var mount = Entities.Get<PlayerSpineComponent>(player).mountEntity;
        uint mountUnitId = Entities.GetOrDefault<UnitIDComponent>(mount).id;
        if (!mount.IsNone) ShutInPlayerMount(player, i, j);
        NetGameManager.Instance?.Report(new MountReport.ShutIn(i, j, mountUnitId, ridden.mountKind, ridden.saddleId));
        return true;
    }

    /// <summary>For a mount that is born in a stable, saddled.</summary>
    public static InfoBlob BuildPrisonedMountCreateInfo(short containerI, short containerJ, int saddleId, float hp) =>
        CreatureBlob.Write(hp, stable: (containerI, containerJ), saddleId: saddleId);

    /// <summary>The host says that this mount stands in this stable now. A peer that does not have it makes a copy.</summary>
    public static void ApplyNetShutInContainer(
        uint playerUnitId, uint mountUnitId, short mountKind, int saddleId, short containerI, short containerJ)
    {
        var units = UnitManager.Instance;
        ClearPlayerRidingVisual(playerUnitId);
        var mount = units.GetEntity(mountUnitId);
        if (Entities.Has<MountableCreatureComponent>(mount))
        {
            ApplyPrisoned(mount, containerI, containerJ);
            EnsureSaddle(mount, saddleId);
        }
        else if (mountUnitId != 0 && mount.IsNone)
        {
            float hp = ConfigManager.Instance.CreatureDataMap[UnitType.CREATURE + mountKind].Hp;
            var info = BuildPrisonedMountCreateInfo(containerI, containerJ, saddleId, hp);
            units.CreateRemoteCreature(mountUnitId, mountKind, GetStableCenter(containerI, containerJ), info, CreateType.None, 0);
        }
    }

    /// <summary>The mount stays in sight until the ride is granted, so that a refused ride does not lose it.</summary>
    public static void ApplyNetReleaseFromContainer(uint mountUnitId) =>
        ClearPrisoned(UnitManager.Instance.GetEntity(mountUnitId), Entities);

    /// <summary>He is on foot afterwards, however he rode.</summary>
    public static void ClearPlayerRidingVisual(uint playerUnitId)
    {
        var player = UnitManager.Instance.GetEntity(playerUnitId);
        if (Riding.EndByRecord(player) is null && Entities.IsRiding(player)) Riding.DismountLocalKeepingWorldMount(player);
    }

    /// <summary>
    /// A saddled creature belongs to the world for good, and a white alpaca is dark under the dark saddle. 0 takes it off.
    /// </summary>
    public static void EnsureSaddle(Entity mount, int saddleId)
    {
        if (!Entities.Has<MountableCreatureComponent>(mount)) return;
        Entities.Add(mount, new MountableCreatureComponent(isSaddled: saddleId != 0 ? 1 : 0, saddleId, Entity.None));
        if (saddleId != 0) Entities.Tame(mount);
        Entities.Mark<DarkAlpacaAppearanceComponent>(mount,
            Entities.UnitIndex(mount) == CreatureIDConst.ALPACA && saddleId == ItemIDConst.ITEM_ID_DARK_ALPACA_SADDLE);
    }

    /// <summary>Lets the creature out of its stable, and back among the others in depth.</summary>
    public static void ClearPrisoned(Entity creature, EntityManager entities)
    {
        if (!entities.Remove<PrisonedInContainerComponent>(creature)) return;
        float rank = UnitIds.DepthRank(entities.Get<UnitIDComponent>(creature).id);
        entities.Get<Position>(creature).Value.Z = GameLayers.GetPosZ(rank, GameLayers.CREATURE_LAYER);
    }

    static void ShutInPlayerMount(Entity player, short rootI, short rootJ) =>
        ApplyPrisoned(Riding.DismountLocalKeepingWorldMount(player), rootI, rootJ);

    static void ApplyPrisoned(Entity mount, short rootI, short rootJ)
    {
        Entities.Add(mount, new PrisonedInContainerComponent(rootI, rootJ));
        Entities.PlaceUnit(mount, GetStableCenter(rootI, rootJ));
        float rank = UnitIds.DepthRank(Entities.Get<UnitIDComponent>(mount).id);
        Entities.Get<Position>(mount).Value.Z = GameLayers.GetPrisonedPosZ(rank);
    }

    static IEnumerable<Entity> Occupants(int rootI, int rootJ) =>
        Entities.Query().All<PrisonedInContainerComponent>().ToList().Where(mount =>
        {
            var (i, j) = Entities.Get<PrisonedInContainerComponent>(mount);
            return i == rootI && j == rootJ;
        });
}
