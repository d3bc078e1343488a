using Engine.Animation;
using Engine.Scene;
using Engine.Time;

namespace Thornveil;

/// <summary>
/// What makes a piece of equipment a weapon that a player can hold. Its object is the grip, and x points to the tip.
/// </summary>
public class FXWeapon : Behaviour
{
    public enum UseType { Melee, Magic }

    const float CoolingASecond = 0.17f;

    /// <summary>Its picture while nobody holds it.</summary>
    public SceneObject? weapon;

    public SceneObject? tip;

    /// <summary>The name of its picture among those of the player's figure.</summary>
    public string? pictureInHand;

    public float overheatInc;

    public virtual float Overheat { get; set => field = Scalar.Clamp01(value); }

    public void Use(UseType useType)
    {
        if (useType == UseType.Magic) Overheat += overheatInc;
    }

    protected override void OnUpdate() => Overheat -= CoolingASecond * Clock.Delta;
}

/// <summary>A weapon that smoulders for as long as it is hot. The game has none.</summary>
public sealed class FXWeaponStaff : FXWeapon
{
    public EffectRenderer? overheatFX;

    public override float Overheat
    {
        set
        {
            bool wasHot = Overheat > 0;
            base.Overheat = value;
            if (Overheat == 0) overheatFX?.Stop();
            else if (!wasHot) overheatFX?.Play();
        }
    }
}
