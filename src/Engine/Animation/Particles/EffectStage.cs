using Engine.Graphics;

namespace Engine.Animation;

/// <summary>What effects need to know of their surroundings, and the budget of pieces that they share.</summary>
public sealed class EffectStage
{
    public const int HighQuality = 2;

    internal const int MaxPieces = 3000;

    /// <summary>Streams leave this many to bursts, so that a hit is seen even in the worst storm.</summary>
    internal const int KeptForBursts = 400;

    /// <summary>The one that all renderers play on.</summary>
    public static EffectStage Shared { get; internal set; } = new();

    /// <summary>Whether the cell in this column and row stops pieces. A cell is one unit wide.</summary>
    public Func<int, int, bool> IsSolid { get; set; } = (_, _) => false;

    /// <summary>Pixels a second, to the right.</summary>
    public float Wind { get; set; }

    /// <summary>2 shows all pieces, 1 four fifths, 0 half.</summary>
    public int Quality { get; set; } = HighQuality;

    /// <summary>What is drawn "behind" lies at least this deep: behind all figures.</summary>
    public float BehindDepth { get; set; }

    public int PieceCount { get; internal set; }

    internal float ShareOfPieces => Quality switch { 0 => 0.5f, 1 => 0.8f, _ => 1 };

    internal bool Blocks(Vector2 pixels) =>
        IsSolid(Round.Down(pixels.X / Sprite.PixelsPerUnit), Round.Down(pixels.Y / Sprite.PixelsPerUnit));
}
