using Engine.Scene;

namespace Vesk.Utils;

/// <summary>Holds its object at one local scale, whatever else sets it.</summary>
public sealed class ScaleFixer : Behaviour
{
    public Vector2 scale = Vector2.One;

    protected override void OnUpdate() => Object.LocalScale = scale;
}
