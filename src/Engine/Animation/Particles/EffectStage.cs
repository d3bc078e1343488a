namespace Engine.Animation;

/// <summary>What effects need to know of their surroundings, and the budget of pieces that they share.</summary>
public sealed class EffectStage
{
    public const int HighQuality = 2;

    internal const int MostPieces = 3000;

    /// <summary>Streams leave this many to bursts, so that a hit is seen even in the worst storm.</summary>
    internal const int KeptForBursts = 400;

    /// <summary>Whether the cell in this column and row stops pieces. A cell is one unit wide.</summary>
    public Func<int, int, bool> IsSolid { get; set; } = (_, _) => false;

    /// <summary>Pixels a second, to the right.</summary>
    public float Wind { get; set; }

    /// <summary>2 shows all pieces, 1 four fifths, 0 half.</summary>
    public int Quality { get; set; } = HighQuality;

    public int PieceCount { get; internal set; }

    internal float ShareOfPieces => Quality switch { 0 => 0.5f, 1 => 0.8f, _ => 1 };

    internal bool Blocks(Vector2 pixels) => IsSolid(Round.Down(pixels.X / Rig.PixelsPerUnit), Round.Down(pixels.Y / Rig.PixelsPerUnit));
}
