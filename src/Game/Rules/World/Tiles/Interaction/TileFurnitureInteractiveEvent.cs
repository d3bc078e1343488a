using Engine.Physics;
using Thornveil.Network;
using ThornveilPlayerSystem;
using static Thornveil.PlayerFigure;

namespace Thornveil;

/// <summary>How a piece of furniture holds a player: the pose, and the place counted from its root cell.</summary>
public readonly record struct Seat(AnimationType Pose, Vector3 Offset);

/// <summary>Pins the local player to a bed or seat, until he moves, is hit or uses it again.</summary>
public abstract class TileFurnitureInteractiveEvent(Cell root) : TileInteractiveEventBase(root)
{
    protected abstract Seat Seat { get; }

    EntityManager Entities => Root.Grid.Entities;

    public static bool TryResolveLocalInteractPlayer(EntityManager entities, out Entity player)
    {
        player = UnitManager.Current?.GetLocalPlayer() ?? Entity.None;
        return entities.Exists(player) && !entities.Has<UnLocalUnitComponent>(player);
    }

    public static bool CanHoldAPlayer(Cell tile) =>
        tile.Type == TileTypeConst.Bed || TileChairInteractiveEvent.SeatOn(tile) is not null;

    /// <summary>Stands the player up. Furniture that is gone is left like a bed, which undoes the most.</summary>
    public static void Leave(Cell root)
    {
        var furniture = CanHoldAPlayer(root) ? CreateTileInteractiveEventBase(root) : new TileBedInteractiveEvent(root);
        furniture?.InteractiveEnd();
    }

    public override void InteractiveEvent()
    {
        if (TryHold()) PlayUseSound();
    }

    public override void InteractiveStart() => TryHold();

    bool TryHold()
    {
        if (!TryResolveLocalInteractPlayer(Entities, out var player)) return false;
        if (Entities.TryGet(player, out InteractivingComponent before))
        {
            Leave(Root.Grid[before.tileEntity]);

            // Used again, his own seat only lets him go.
            if (before.tileEntity == Root.Entity) return false;
        }
        if (Entities.IsRiding(player)) PlayerMountGetSystem.Dismount(player);

        var (pose, offset) = Seat;
        var place = TileFurnitureInteractFacing.ResolveSitPosition(Root, offset);
        Put(player, place, gravity: 0);
        Entities.Add(player, new InteractivingComponent(Root.Entity, place));

        ref var figure = ref Entities.Get<PlayerSpineComponent>(player);
        figure.loopAnima = pose;
        figure.actAnima = default;
        figure.faceLeft = TileFurnitureInteractFacing.IsFaceLeft(Root);
        TileFurnitureInteractionNetUtil.ReportInteractionEvent(Root, TileFurnitureInteractionNetUtil.EventId_Start);
        OnUse(player, isInUse: true);
        return true;
    }

    public override void InteractiveEnd()
    {
        if (!TryResolveLocalInteractPlayer(Entities, out var player)) return;
        var place = StandingRoom.Near(Entities.Get<Position>(player).XY, Entities.Get<Collider>(player).Bounds);
        Put(player, new(place, GameLayers.PLAYER_LAYER), ConfigManager.Instance.PlayerData.Gravity);
        Entities.Remove<InteractivingComponent>(player);
        if (!Entities.Has<UnitDieComponent>(player)) Entities.Get<PlayerSpineComponent>(player).loopAnima = AnimationType.Idle;
        OnUse(player, isInUse: false);
        TileFurnitureInteractionNetUtil.ReportInteractionEvent(Root, TileFurnitureInteractionNetUtil.EventId_Stop);
    }

    protected abstract void OnUse(Entity player, bool isInUse);

    void Put(Entity player, Vector3 place, float gravity)
    {
        Entities.PlaceUnit(player, new(place.X, place.Y));
        Entities.Get<Position>(player).Value.Z = place.Z;
        Entities.Add(player, new GravityFactor(gravity));
    }
}
