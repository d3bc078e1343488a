using Engine.Scene;
using MountAnimation = Thornveil.CreatureFigure.AnimationType;
using static Thornveil.PlayerFigure;

namespace Thornveil;

// On an alpaca. Its view hangs below the player's object and does what the rider does.
public sealed partial class PlayerSurfaceController
{
    /// <summary>How the name of a mount begins that has no creature on this peer.</summary>
    public const string RemoteMountName = "NetRemoteMountVisual";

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

    /// <summary>For a view that changes hands. A mount that was only a picture goes; a creature's own view is let go.</summary>
    public void GiveUpMount()
    {
        if (Mount?.Object.Name.StartsWith(RemoteMountName, StringComparison.Ordinal) == true) Mount.Object.Destroy();
        else if (Mount?.Object.Parent is not null) Mount.Object.SetParent(null);
        Mount = null;
    }

    /// <summary>Only the mount's order changes, so the rider has none to restore afterwards.</summary>
    public void ApplyAlpacaMountDrawOrder(CreatureSurfaceController? mountCreature) =>
        mountCreature?.Renderer.SortingOrder = Renderer.SortingOrder - RiderOverMount;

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
        return ride.Value.Rider;
    }
}
