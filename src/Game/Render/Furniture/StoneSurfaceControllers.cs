using Engine.Graphics;
using Engine.Time;

namespace Thornveil;

/// <summary>A stone whose signs breathe. They are the overlay "light" of its picture.</summary>
public abstract class GlowingStoneSurfaceController : NormalUnlitSurfaceController
{
    const float Faintest = 0.5f, BreathsPerSecond = 0.3f, ChangePerSecond = 1.5f;

    public float Glow
    {
        get => Signs.Color.A;
        protected set => Signs.Color = Signs.Color.WithAlpha(value);
    }

    protected virtual bool Glows => true;

    SpriteRenderer Signs => field ??= Body.Find("light")!.Get<SpriteRenderer>()!;

    protected override void OnCreate()
    {
        base.OnCreate();
        // It lights itself, so that it shines in the dark and yet is hidden by whoever walks past.
        Signs.Stages = DrawStage.Matter | DrawStage.Light;
    }

    protected override void OnUpdate()
    {
        float breath = (float)Math.Sin(Clock.Elapsed * BreathsPerSecond * Math.Tau) / 2 + 0.5f;
        Glow = Scalar.MoveTowards(Glow, Glows ? float.Lerp(Faintest, 1, breath) : 0, ChangePerSecond * Clock.Delta);
    }
}

/// <summary>Dark until it is woken.</summary>
public sealed class RuneStoneSurfaceController : GlowingStoneSurfaceController
{
    protected override bool Glows => State;

    protected override void Switch(bool on)
    {
        base.Switch(on);
        Glow = on ? 1 : 0;
    }
}

public sealed class StoneOfRecallSurfaceController : GlowingStoneSurfaceController
{
    public void Activate()
    {
        if (!State) SingleVfx?.Play();
        State = true;
        Glow = 1;
    }

    protected override void OnSwitchedOff() { }
}

public sealed class RechargeStoneSurfaceController : GlowingStoneSurfaceController;
