using Engine.Graphics;
using Engine.Scene;
using Engine.Time;

namespace Thornveil;

/// <summary>A stone whose lights breathe. They are overlays of its picture.</summary>
public abstract class GlowingStoneSurfaceController : NormalUnlitSurfaceController
{
    const float Faintest = 0.5f, BreathsPerSecond = 0.3f, ChangePerSecond = 1.5f;

    public float Glow
    {
        get => Light.Color.A;
        protected set => Light.Color = Light.Color.WithAlpha(value);
    }

    protected virtual bool Glows => true;

    protected SpriteRenderer Light { get; private set; } = null!;

    protected override void OnCreate()
    {
        base.OnCreate();
        Light = MakeGlow("light");
    }

    protected override void OnUpdate() => Breathe(Light, Glows);

    /// <summary>It lights itself, so that it shines in the dark and yet is hidden by whoever walks past.</summary>
    protected SpriteRenderer MakeGlow(string overlay)
    {
        var light = Body.Find(overlay)!.Get<SpriteRenderer>()!;
        light.Stages = DrawStage.Matter | DrawStage.Light;
        return light;
    }

    protected static void Breathe(SpriteRenderer light, bool glows)
    {
        float wanted = glows ? float.Lerp(Faintest, 1, Swing(BreathsPerSecond)) : 0;
        light.Color = light.Color.WithAlpha(Scalar.MoveTowards(light.Color.A, wanted, ChangePerSecond * Clock.Delta));
    }

    /// <summary>To and fro between 0 and 1.</summary>
    protected static float Swing(float timesASecond, float headStart = 0) =>
        (float)Math.Sin((Clock.Elapsed * timesASecond + headStart) * Math.Tau) / 2 + 0.5f;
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

    protected override void OnSwitchedOff() => SingleVfx?.Stop();
}

public sealed class StoneOfRecallSurfaceController : GlowingStoneSurfaceController
{
    public void Activate()
    {
        State = true;
        Glow = 1;
    }

    protected override void OnSwitchedOn() => SingleVfx?.Play();

    protected override void OnSwitchedOff() { }
}

/// <summary>Something floats and rocks in the light between its horns. The signs in its foot glow while it is on.</summary>
public sealed class RechargeStoneSurfaceController : GlowingStoneSurfaceController
{
    const float Bob = 0.07f, BobsPerSecond = 0.35f, Tilt = 6, TiltsPerSecond = 0.22f;

    /// <summary>What floats, and the node that carries it. Without it the upper light goes out.</summary>
    public SceneObject? itemSP;
    public SceneObject itemArea = null!;

    SpriteRenderer signs = null!;
    float restingHeight, headStart;

    protected override bool Glows => itemSP.Alive();

    protected override void OnCreate()
    {
        base.OnCreate();
        signs = MakeGlow("signs");
        restingHeight = itemArea.LocalPosition.Y;
        headStart = Chance.Shared.NextFloat(0, 1);
        if (itemSP is null) return;
        itemSP.SetParent(itemArea);
        itemSP.LocalPosition = new(0, -restingHeight, 0);
    }

    protected override void OnUpdate()
    {
        base.OnUpdate();
        Breathe(signs, State);
        float height = restingHeight + float.Lerp(-Bob, Bob, Swing(BobsPerSecond, headStart));
        itemArea.LocalPosition = itemArea.LocalPosition with { Y = height };
        itemArea.LocalRotation = float.Lerp(-Tilt, Tilt, Swing(TiltsPerSecond, headStart));
    }
}
