namespace Thornveil;

/// <summary>
/// A proper room is closed in by blocks, platforms and at least one door, has a built wall behind every cell, and holds a
/// wooden table, a wooden chair and a torch.
/// </summary>
public static class AchievementRoomValidator
{
    public const int MaxRoomCells = 500;

    const int CandidateRadius = 2;

    public static readonly (short Type, byte State)[] Furnishings =
    [
        (TileTypeConst.SmallDecoration, TileStateConst.Wooden_Table),
        (TileTypeConst.LargeDecoration, TileStateConst.Wooden_Chair),
        (TileTypeConst.Light, TileStateConst.Torch),
    ];

    /// <summary>What was placed last may be a part of the room's shell, so the cells around it are tried too.</summary>
    public static bool HasValidRoomNear(Cell center)
    {
        HashSet<Cell> checkedCells = [];
        for (int rows = -CandidateRadius; rows <= CandidateRadius; rows++)
        {
            for (int columns = -CandidateRadius; columns <= CandidateRadius; columns++)
            {
                var start = center.Offset(rows, columns);
                if (IsInterior(start) && !checkedCells.Contains(start) && IsValidRoom(start, checkedCells)) return true;
            }
        }
        return false;
    }

    static bool IsValidRoom(Cell start, HashSet<Cell> checkedCells)
    {
        HashSet<Cell> room = [start];
        Queue<Cell> open = new(room);
        bool hasDoor = false;
        while (open.TryDequeue(out var cell))
        {
            checkedCells.Add(cell);
            if (room.Count > MaxRoomCells || !cell.HasBuiltWall) return false;
            foreach (var neighbour in (ReadOnlySpan<Cell>)[cell.Above, cell.Below, cell.Right, cell.Left])
            {
                if (!neighbour.Exists) return false;
                hasDoor |= neighbour.Type == TileTypeConst.Door;
                if (IsInterior(neighbour) && room.Add(neighbour)) open.Enqueue(neighbour);
            }
        }
        return hasDoor && Furnishings.All(wanted => room.Any(cell => (cell.Type, cell.State) == wanted));
    }

    static bool IsInterior(Cell cell) => cell.Type is not (TileTypeConst.Platform or TileTypeConst.Door) && !cell.IsFullBlock;
}
