using Engine.Graphics;
using Engine.Input;
using Engine.Text;

namespace Engine.Interface;

/// <summary>Something on a node that is drawn on the canvas, or catches pointers there, or both.</summary>
public abstract class Graphic : Widget
{
    readonly Sketch sketch = new();
    (Rect Area, float Density, int Glyphs)? sketchedFor;

    public Color Color { get; set => Change(ref field, value); } = Color.White;

    public bool Grey { get; set => Change(ref field, value); }

    /// <summary>Null is the ordinary one. The shader of any other includes "common/interface".</summary>
    public Material? Material { get; set => Change(ref field, value); }

    /// <summary>Whether the masks above it apply to it.</summary>
    public bool Maskable { get; set => Change(ref field, value); } = true;

    /// <summary>Whether it catches pointers: over its whole rectangle, however see-through it is.</summary>
    public bool TakesPointers { get; set; }

    /// <summary>Pointers are caught this many units around the rectangle as well.</summary>
    public float TouchMargin { get; set; }

    public override void Invalidate()
    {
        sketchedFor = null;
        base.Invalidate();
    }

    /// <summary>Adds its quads. Called again only after a change.</summary>
    protected abstract void Draw(Sketch sketch, Rect area);

    protected virtual bool CatchesAt(Vector2 localPoint) => Box.Rect.Grow(TouchMargin).Contains(localPoint);

    internal Sketch SketchAt(float density)
    {
        var wanted = (Box.Rect, density, Glyphs.Generation);
        if (sketchedFor == wanted) return sketch;
        sketch.Begin(density);
        Guarded(static self => ((Graphic)self).DrawWithEffects());
        sketchedFor = wanted;
        return sketch;
    }

    internal bool Catches(Vector2 world) =>
        Matrix3x2.Invert(Object.LocalToWorld, out var toLocal) && CatchesAt(Vector2.Transform(world, toLocal));

    void DrawWithEffects()
    {
        Draw(sketch, Box.Rect);
        for (int i = 0; i < Object.Behaviours.Count; i++)
            if (Object.Behaviours[i] is MeshEffect { Enabled: true } effect) effect.ModifyMesh(sketch);
    }
}

/// <summary>Catches pointers and shows nothing.</summary>
public sealed class TouchArea : Graphic
{
    public TouchArea() => TakesPointers = true;

    /// <summary>The mouse passes through it.</summary>
    public bool FingersOnly { get; set; }

    protected override bool CatchesAt(Vector2 localPoint) => (Touches.AreInUse || !FingersOnly) && base.CatchesAt(localPoint);

    protected override void Draw(Sketch sketch, Rect area) { }
}

/// <summary>A texture of its own, spread over the rectangle: a map, the picture of a camera. Nothing while it has none.</summary>
public sealed class TextureImage : Graphic
{
    public Texture? Texture { get; set => Change(ref field, value); }

    /// <summary>Of the texture: left, top, width, height.</summary>
    public Vector4 Part { get; set => Change(ref field, value); } = Sprite.Whole;

    protected override void Draw(Sketch sketch, Rect area)
    {
        if (Texture is not null) sketch.Add(Texture, area, Part, Color);
    }
}
