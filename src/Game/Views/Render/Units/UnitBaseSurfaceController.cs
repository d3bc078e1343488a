namespace Thornveil;

/// <summary>What the views of all units show alike: burning, frost, stone, and the flash of a hit.</summary>
public class UnitBaseSurfaceController : SurfaceController
{
    /// <summary>A unit that is made of ice, lava or stone keeps that look, whatever else befalls it.</summary>
    public enum ElementAppearanceOverride : byte { None, Freeze, Burn, Petrify }

    public const float INJURE_INDICATOR_STRENGTH = 1;

    /// <summary>The share of a flash that goes each frame.</summary>
    public const float INJURE_INDICATOR_LERP = 0.1f;

    /// <summary>
    /// Players, skeletons and ghouls strike in the frame in which they decide to, so the swing is shown from its top.
    /// </summary>
    protected const float WindUpSeconds = 0.21f;

    const float FaintestFlash = 0.005f;

    /// <summary>Burning, frost, stone and the flash.</summary>
    const int ShownValues = 4;

    /// <summary>An act gives way to the loop over this last share of its length.</summary>
    const float ActFadeShare = 0.15f;

    float flash, burn, freeze, petrify;
    ElementAppearanceOverride element;
    bool elementKeepsMoving;

    /// <summary>Shown from the next update on.</summary>
    public virtual float BurnAmount
    {
        get => burn;
        set => burn = Scalar.Clamp01(value);
    }

    public virtual float FreezeAmount
    {
        get => freeze;
        set => Show("_Freeze", freeze = Scalar.Clamp01(value));
    }

    /// <summary>Above 0 the figure stands still.</summary>
    public float PetrifyAmount
    {
        get => petrify;
        set
        {
            Show("_Petrify", petrify = Scalar.Clamp01(value));
            Renderer.Speed = petrify > 0 && !(element == ElementAppearanceOverride.Petrify && elementKeepsMoving) ? 0 : TimeScale;
        }
    }

    /// <summary>How much of the flash of a hit it shows.</summary>
    protected virtual float FlashShare => 1;

    protected override int HighlightLayer => RenderLayers.CreatureHighLight;

    public void ApplySurfaceStateImmediate(float burn, float freeze, float petrify)
    {
        Show("_Burn", this.burn = Scalar.Clamp01(burn));
        Show("_Freeze", this.freeze = Scalar.Clamp01(freeze));
        PetrifyAmount = petrify;
    }

    public void SetElementAppearanceOverride(ElementAppearanceOverride mode, bool keepAnimationWhenPetrified)
    {
        element = mode;
        elementKeepsMoving = keepAnimationWhenPetrified;
    }

    public void ApplyElementAppearanceOverrideIfNeeded()
    {
        if (element == ElementAppearanceOverride.None) return;
        ApplySurfaceStateImmediate(
            burn: element == ElementAppearanceOverride.Burn ? 1 : 0,
            freeze: element == ElementAppearanceOverride.Freeze ? 1 : 0,
            petrify: element == ElementAppearanceOverride.Petrify ? 1 : 0);
    }

    public void IndicateInjure() => flash = INJURE_INDICATOR_STRENGTH;

    public void ClearInjureIndicator() => Show("_OverlayStrength", flash = 0);

    protected override void OnCreate()
    {
        base.OnCreate();
        Renderer.Values.Reserve(ShownValues);
    }

    protected override void OnUpdate()
    {
        if (Clips[ActTrack] is { } act)
        {
            float shareLeft = 1 - act.Time / act.Clip.Length;
            act.Alpha = Math.Min(shareLeft / ActFadeShare, 1);
        }
        flash *= 1 - INJURE_INDICATOR_LERP;
        if (flash < FaintestFlash) flash = 0;
        Show("_OverlayStrength", flash * FlashShare);
        Show("_Burn", burn);
    }

    protected override void OnLateUpdate() => ApplyElementAppearanceOverrideIfNeeded();

    /// <summary>Units without any value of their own are drawn together in one call.</summary>
    protected void Show(string shaderValue, float amount)
    {
        if (amount == 0) Renderer.Values.Remove(shaderValue);
        else Renderer.Values.Set(shaderValue, amount);
    }
}
