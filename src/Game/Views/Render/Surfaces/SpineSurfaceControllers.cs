using Engine.Animation;

namespace Thornveil;

/// <summary>A figure that somebody can work at, and that can run by itself meanwhile.</summary>
public class SpineUnlitSurfaceController : SurfaceController
{
    const int RunningTrack = 1;

    public EffectRenderer? RunningVfx, CompleteVfx;

    bool isInteracting, isRunning;

    /// <summary>A rig without a loop for this holds the end of its start.</summary>
    public bool IsInteracting
    {
        get => isInteracting;
        set
        {
            if (isInteracting == value) return;
            isInteracting = value;
            if (value) PlayThen(LoopTrack, "Interaction_Start", "Interaction_Loop");
            else Clips.Play(LoopTrack, "Interaction_End");
        }
    }

    /// <summary>Of the furniture, not of this behaviour.</summary>
    public new bool IsRunning
    {
        get => isRunning;
        set
        {
            if (isRunning == value) return;
            Run(value);
            if (value) PlayThen(RunningTrack, "Running_Start", "Running_Loop");
            else Clips.Play(RunningTrack, "Running_End");
            if (!value) OnRunEnded();
        }
    }

    public override void Init(byte[] info, byte shape)
    {
        base.Init(info, shape);
        isInteracting = false;
        Run(false);
    }

    public override void ShowInUse(bool isInUse) => IsInteracting = isInUse;

    protected virtual void Run(bool runs)
    {
        isRunning = runs;
        if (runs) RunningVfx?.Play();
        else RunningVfx?.Stop();
    }

    protected virtual void OnRunEnded() => CompleteVfx?.Play();
}

/// <summary>It also gives light while it runs.</summary>
public class SpineLightSurfaceController : SpineUnlitSurfaceController
{
    protected override void Run(bool runs)
    {
        base.Run(runs);
        Object.Get<TileLightCreateComponentMono>()?.SetLight(runs);
    }
}
