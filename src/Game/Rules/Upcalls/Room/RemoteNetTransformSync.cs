namespace Thornveil.Network;

/// <summary>Where its own peer last said a unit is, and how fast; the copy here eases towards it.</summary>
public record struct RemoteNetTransformSync(Vector2 TargetPos, Vector2 TargetVel) : IComponent
{
    /// <summary>Seconds since then.</summary>
    public float Age { get; set; }
}
