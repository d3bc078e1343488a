namespace ThornveilUnitSystem;

enum ObstacleKind
{
    None,
    Solid,

    /// <summary>Holds only what comes from above: platforms, table tops, closed trapdoors.</summary>
    OneWay,
}

/// <summary>What a cell's tile means to a moving unit. A tile that the tables do not know is not in the way.</summary>
/// <param name="Cell">The root of the tile.</param>
readonly record struct Obstacle(ObstacleKind Kind, Cell Cell, Rect Box)
{
    /// <summary>It reaches up to the lintel: whoever stands in one that closes must not be lifted onto it.</summary>
    public bool IsDoor => Cell.Type == TileTypeConst.Door;

    public static Obstacle At(Cell cell)
    {
        if (cell.IsEmpty) return default;

        var root = cell.Root;
        var tile = root.Data;
        bool isDoor = tile.Type == TileTypeConst.Door;
        if (isDoor ? TileDoorShapeData.IsOpen(root.Shape) : tile.ColliderSize == Vector2.Zero && !tile.IsPlatform) return default;

        bool isOneWay = tile.IsPlatform || (isDoor && tile.State == TileStateConst.Wooden_Trapdoor);
        return new(isOneWay ? ObstacleKind.OneWay : ObstacleKind.Solid, root,
            new(root.Corner + tile.ColliderOffset, tile.ColliderSize));
    }
}
