using Thornveil.Network;
using ThornveilBuffSystem;
using ThornveilUnitSystem;

namespace ThornveilPlayerSystem;

/// <summary>Offers the local player the nearest saddled alpaca. One button gets him on and off.</summary>
[In<PlayerActionGroup>, After<UnitAttackCheckSystem>]
public sealed class PlayerMountGetSystem : EntitySystem
{
    const float Reach = 3.5f, Endless = -1;

    [Gate] readonly Query players = LocalPlayer.Living();
    readonly Query mounts = new Query().All<MountableCreatureComponent, Position>()
        .None<UnitDisappearComponent, UnitDestroyComponent, BuffPetrificationCpt>();

    /// <summary>Null before the first frame and after a pause.</summary>
    bool? lastFrameShowBtn;

    /// <summary>For whom the buff of a dark ride was requested.</summary>
    Entity darkRider;

    /// <summary>None when no saddled one is in reach.</summary>
    public Entity ClosestMount(Entity player)
    {
        var feet = Entities.Get<Position>(player).XY;
        var closest = Entity.None;
        float best = Reach;
        foreach (var mount in mounts)
        {
            float distance = Vector2.Distance(feet, Entities.Get<Position>(mount).XY);
            if (distance > best || Entities.Get<MountableCreatureComponent>(mount).isSaddled != 1) continue;
            closest = mount;
            best = distance;
        }
        return closest;
    }

    protected override void OnStartRunning()
    {
        InputManager.Instance?.TryMountThisFrame = false;
        lastFrameShowBtn = null;
    }

    protected override void OnUpdate()
    {
        if (!players.TryFirst(out var player) || InputManager.Instance is not { } hub) return;
        bool rides = Entities.IsRiding(player);
        var closest = rides || Entities.Has<InteractivingComponent>(player) ? Entity.None : ClosestMount(player);
        SetDarkRider(IsDarkAlpacaRide(player) ? player : Entity.None);
        ShowButton(rides || !closest.IsNone);

        if (!hub.TryMountThisFrame) return;
        hub.TryMountThisFrame = false;
        if (rides) Dismount(player);
        else if (!closest.IsNone) Mount(player, closest);
    }

    /// <summary>Death and the end of a world take every buff with them. A pause leaves the button.</summary>
    protected override void OnStopRunning()
    {
        darkRider = Entity.None;
        if (players.IsEmpty) ShowButton(false);
    }

    bool IsDarkAlpacaRide(Entity player) =>
        Riding.MountOf(player)?.saddleId == ItemIDConst.ITEM_ID_DARK_ALPACA_SADDLE
        || Entities.Has<DarkAlpacaAppearanceComponent>(Entities.Get<PlayerSpineComponent>(player).mountEntity);

    void Mount(Entity player, Entity mount)
    {
        bool wasStabled = Entities.Has<PrisonedInContainerComponent>(mount);
        CreatureContainerUtil.ClearPrisoned(mount, Entities);
        if (NetGameManager.Instance is not { } room)
        {
            Riding.MountLocalKeepingWorldMount(player, mount);
            return;
        }

        uint mountId = Entities.Get<UnitIDComponent>(mount).id;
        short kind = Entities.Get<UnitKindComponent>(mount).kind;
        if (wasStabled) room.Report(new MountReport.Release(Entities.Get<UnitIDComponent>(player).id, mountId, kind));
        room.Report(new MountReport.Ride(mountId));
    }

    internal static void Dismount(Entity player)
    {
        if (NetGameManager.Instance is { } room) room.Report(new MountReport.Dismount());
        else Riding.DismountLocalKeepingWorldMount(player);
    }

    void SetDarkRider(Entity rider)
    {
        if (rider == darkRider) return;
        const uint Buff = (uint)BuffId.DarkAlpacaRide;
        if (rider.IsNone) World.GetSystem<BuffDestroySystem>().AddBuffToUnit(darkRider, Buff);
        else World.GetSystem<BuffDelayCreateSystem>().AddBuffToUnit(rider, Buff, level: 1, Endless);
        darkRider = rider;
    }

    void ShowButton(bool show)
    {
        if (show != lastFrameShowBtn) Facade.Instance.PostNotification(NotifName.UPDATE_MOUNT_BTN, show);
        lastFrameShowBtn = show;
    }
}
