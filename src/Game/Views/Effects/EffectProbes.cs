using Engine.Animation;
using Engine.Graphics;
using Engine.Input;
using Engine.Scene;
using Engine.Time;

namespace Thornveil;

// For whoever works on an effect: hang one of these on its object for the time being.

/// <summary>Logs how long the effects below its object had living pieces.</summary>
public sealed class VFXPlayTime : Behaviour
{
    float playTime;

    protected override void OnUpdate()
    {
        if (Object.AllInChildren<EffectRenderer>().Any(effect => effect.Playing.PieceCount > 0)) playTime += Clock.Delta;
        else if (playTime > 0)
        {
            Debug.Log($"{Object.Name} : {playTime}");
            playTime = 0;
        }
    }
}

/// <summary>The key K dissolves a figure's material as if he died, standing or lying, and plays an effect with it.</summary>
public sealed class PlayerDieCtrl : Behaviour
{
    const float DissolveSeconds = 7;

    public Material? PlayerMat;
    public EffectRenderer? VFX;
    public bool IsStand;

    protected override void OnStart() => VFX?.Stop();

    protected override void OnUpdate()
    {
        if (!Keyboard.WasPressed(Engine.Input.Key.K)) return;
        VFX?.Play();
        if (PlayerMat?.Values is not { } values) return;
        values.Set("_DisoveOffset", IsStand ? 0 : 0.5f).Set("_Spreat", IsStand ? 1.5f : 0.35f);
        Tween.To(IsStand ? 0 : 0.25f, 1, DissolveSeconds, share => values.Set("_Disove", share)).BoundTo(this);
    }
}
