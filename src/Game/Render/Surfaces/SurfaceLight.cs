using Engine.Scene;

namespace Thornveil;

/// <summary>The light of a piece of furniture. It goes out when its view is put away.</summary>
public sealed class SurfaceLight : Behaviour
{
    public Vector2 offset;
    public Color color = Color.White;
    public float strength = 1;

    public bool Shines { get; set; }
}
