using Engine.Hosting;
using Engine.Scene;
using Thornveil.Network;
using MountAnimation = Thornveil.CreatureFigure.AnimationType;
using static Thornveil.PlayerFigure;

namespace Thornveil;

// On an alpaca. Its view hangs below the player's object and does what the rider does.
public sealed partial class PlayerSurfaceController
{
    const float MountDepth = 0.1f;

    /// <summary>The order between the two is the saddle's.</summary>
    const int RiderOverMount = 2;

    public CreatureSurfaceController? Mount
    {
        get => field.Alive() ? field : null;
        set;
    }

    /// <summary>A player is never outlined; the mount is.</summary>
    public override bool Highlighted
    {
        get;
        set
        {
            if (field != value) Mount?.Highlighted = value;
            field = value;
        }
    }

    public override int Facing
    {
        set
        {
            base.Facing = value;
            Mount?.Facing = value;
        }
    }

    /// <param name="mount">A view of its own, which follows no creature and ends with the ride.</param>
    public void TakeMount(CreatureSurfaceController? mount)
    {
        Mount = mount;
        if (mount is null) return;
        Bubbles.Object.LocalPosition = new(0, Riding.SeatHeight, 0);
        mount.Object.SetParent(Object);
        mount.Object.LocalPosition = new(0, 0, MountDepth);
        mount.Renderer.SortingOrder = Renderer.SortingOrder - RiderOverMount;
        mount.Facing = Facing;
    }

    public void GiveUpMount()
    {
        // In a room the creature that takes its place is born a frame later. Until then it is still seen.
        if (Mount is { } left && NetGameManager.IsInOnlineRoom()) MainThread.Post(() => left.Object.Destroy());
        else Mount?.Object.Destroy();
        Mount = null;
        Bubbles.Object.LocalPosition = default;
    }

    /// <summary>Right after mounting or dismounting, so that the clips change in the same frame.</summary>
    public void ApplySpineStateFromEntityImmediate()
    {
        if (!IsBound) return;
        var state = World.Default!.Entities.Get<PlayerSpineComponent>(Entity);
        SetLoopAnimation(state.loopAnima);
        SetActAnimation(state.actAnima);
    }

    /// <summary>
    /// Starts the mount's part and names the rider's clip; null on foot, and for what is not done in the saddle.
    /// </summary>
    string? RideLoop(AnimationType value)
    {
        (string Rider, MountAnimation Mount)? ride = value switch
        {
            AnimationType.Idle => ("Idle_Alpaca", MountAnimation.Idle),
            AnimationType.Walk => ("Walk_Alpaca", MountAnimation.Walk),
            AnimationType.Walk_Backward => ("Walk_Alpaca", MountAnimation.Walk_Backward),
            AnimationType.Run => ("Run_Alpaca", MountAnimation.Run),
            AnimationType.Brake => ("Brake_Alpaca", MountAnimation.Brake),
            AnimationType.Air_Up => ("Air_Up_Alpaca", MountAnimation.Air_Up),
            AnimationType.Air_Down => ("Air_Down_Alpaca", MountAnimation.Air_Down),
            _ => null,
        };
        // Rider and mount share one beat, so neither may go by the speed of its own feet.
        Renderer.MatchesGait = Mount is null;
        if (Mount is null || ride is null) return null;
        Mount.Renderer.MatchesGait = false;
        Mount.ForceLoopAnimation(ride.Value.Mount);

        // Its only act is landing, and that is over.
        if (value == AnimationType.Air_Up) Mount.ActAnimation = MountAnimation.None;
        return ride.Value.Rider;
    }
}
