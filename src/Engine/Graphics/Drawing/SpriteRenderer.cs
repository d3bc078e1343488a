namespace Engine.Graphics;

/// <summary>Draws one picture where its object stands.</summary>
public class SpriteRenderer : Renderer
{
    public Sprite? Sprite { get; set; }
    public Color Color { get; set; } = Color.White;
    public Dye Dye { get; set; }

    /// <summary>The point of the picture that lies on the object, from its lower left (0, 0) to its upper right (1, 1).</summary>
    public Vector2 Pivot { get; set; } = new(0.5f);

    /// <summary>In units; null is the picture's own size.</summary>
    public Vector2? Size { get; set; }

    /// <summary>Mirrored about the pivot.</summary>
    public bool FlipX { get; set; }

    /// <summary>Brightens what lies behind instead of hiding it.</summary>
    public bool Additive { get; set; }

    protected override void Draw(Batch batch)
    {
        if (Sprite is null) return;
        var size = (Size ?? Sprite.SizeInUnits) * new Vector2(FlipX ? -1 : 1, 1);
        var tint = Additive ? PackedColor.Additive(Color) : Color;
        batch.Add(Sprite, new Rect(-Pivot * size, size), Object.LocalToWorld, tint, Dye);
    }
}
