using Engine.Scene;
using Engine.Time;

namespace Thornveil;

/// <summary>
/// What makes a piece of equipment a weapon that a player can hold. Its object is the grip, and x points to the tip.
/// </summary>
public sealed class FXWeapon : Behaviour
{
    public enum UseType { Melee, Magic }

    const float CoolingASecond = 0.17f;

    /// <summary>Its picture while nobody holds it.</summary>
    public SceneObject? weapon;

    public SceneObject? tip;

    /// <summary>The name of its picture among those of the player's figure.</summary>
    public string? pictureInHand;

    public float overheatInc;

    public float Overheat { get; set => field = Scalar.Clamp01(value); }

    public void Use(UseType useType)
    {
        if (useType == UseType.Magic) Overheat += overheatInc;
    }

    protected override void OnUpdate() => Overheat -= CoolingASecond * Clock.Delta;
}
