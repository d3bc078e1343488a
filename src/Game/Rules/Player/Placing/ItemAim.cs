namespace ThornveilPlayerSystem;

/// <summary>Where the item stick points, from a player's feet.</summary>
/// <param name="PointedAt">A mouse means exactly this point, even if he cannot reach it.</param>
readonly record struct ItemAim(Vector2 Feet, Vector2 Stick, Vector2? PointedAt)
{
    /// <summary>Cells to every side of the one in which he stands.</summary>
    public const int Reach = 3;

    /// <summary>A stick gets to the last cell a little before its rim.</summary>
    const float StickSpan = Reach * 1.2f;

    const float SaddleSpan = Reach * 1.5f;
    const float AtRestSq = 0.0001f;

    public Cell Cell => PointedAt is { } point
        ? TileManager.Instance.Grid.At(point)
        : Footing.Offset(Round.TowardZero(Stick.Y * StickSpan), Round.TowardZero(Stick.X * StickSpan));

    public bool IsInReach => PointedAt is null || Math.Max(Math.Abs(Cell.I - Footing.I), Math.Abs(Cell.J - Footing.J)) <= Reach;

    /// <summary>Beside him while the stick rests; on the block or platform pointed at, else on the floor of the cell.</summary>
    public Vector2 StatuePlace
    {
        get
        {
            var place = Feet + (Stick.LengthSquared() < AtRestSq ? Vector2.UnitX : Stick * StickSpan);
            bool isInAFloor = TileManager.Instance.Grid.At(place).IsFloor;
            return place with { Y = MathF.Floor(place.Y) + (isInAFloor ? 1 : 0) };
        }
    }

    public Vector2 SaddlePlace => PointedAt is { } point
        ? Vector2.Clamp(point, Feet - new Vector2(SaddleSpan), Feet + new Vector2(SaddleSpan))
        : Feet + Stick * SaddleSpan;

    Cell Footing => TileManager.Instance.Grid.At(Feet);

    /// <summary>The stick that comes nearest to the point.</summary>
    public static ItemAim Towards(Vector2 feet, Vector2 point) =>
        new(feet, Vector2.Clamp((point - feet) / StickSpan, -Vector2.One, Vector2.One), point);
}
