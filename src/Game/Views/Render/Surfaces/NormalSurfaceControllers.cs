using Engine.Animation;

namespace Thornveil;

/// <summary>A still picture that is switched on and off, with an effect while it is on and another when it goes off.</summary>
public class NormalUnlitSurfaceController : SurfaceBase
{
    public EffectRenderer? LoopVfx, SingleVfx;

    /// <summary>How it is found when it comes into view.</summary>
    public bool startsOn;

    bool state;

    public bool State
    {
        get => state;
        set
        {
            if (state == value) return;
            Switch(value);
            if (value) OnSwitchedOn();
            else OnSwitchedOff();
        }
    }

    public override void Init(byte[] info, byte shape)
    {
        base.Init(info, shape);
        Switch(startsOn);
    }

    protected virtual void Switch(bool on)
    {
        state = on;
        if (on) LoopVfx?.Play();
        else LoopVfx?.Stop();
    }

    protected virtual void OnSwitchedOn() { }

    protected virtual void OnSwitchedOff() => SingleVfx?.Play();
}

/// <summary>It also gives light while it is on.</summary>
public class NormalLightSurfaceController : NormalUnlitSurfaceController
{
    protected override void Switch(bool on)
    {
        base.Switch(on);
        Object.Get<TileLightCreateComponentMono>()?.SetLight(on);
    }
}
