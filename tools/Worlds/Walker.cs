using Thornveil.MapEditor;
using Thornveil.WorldGeneration;

namespace Worlds;

/// <summary>
/// Walks through a structure cell by cell as a player could without digging or building: two cells tall, jumping
/// three, opening doors, swimming and dropping through platforms. Beside the structure the ground is level.
/// </summary>
sealed class Walker(MapDocument map, int floorI, bool isBuried)
{
    const int JumpHeight = 3, Reach = 2, Surroundings = 2;

    /// <summary>What a visitor cannot get near enough to use, and the places from which he cannot get out again.</summary>
    public IEnumerable<string> Complaints(List<(int I, int J)> waysIn)
    {
        var reached = Explore(waysIn);
        for (int index = 0; index < map.CellCount; index++)
        {
            map.GetCoordinates(index, out int i, out int j);
            var tile = TileAt(i, j);
            bool isWanted = map.Extras.ContainsKey(index) || tile.Type == TileTypeConst.Sign;
            if (isWanted && !reached.Any(feet => Math.Abs(feet.J - j) <= Reach && Math.Abs(feet.I + 1 - i) <= Reach))
                yield return $"the {tile.Name} in column {j}, row {i} is out of reach";
        }

        foreach (var (i, j) in reached.Where(feet => CanJumpFrom(feet.I, feet.J) && !Explore([feet]).Overlaps(waysIn)))
            yield return $"there is no way back from column {j}, row {i}";
    }

    HashSet<(int I, int J)> Explore(List<(int I, int J)> starts)
    {
        var seen = new HashSet<(int I, int J, int Rise)>();
        var open = new Stack<(int I, int J, int Rise)>(starts.Select(start => (start.I, start.J, 0)));
        while (open.TryPop(out var step))
        {
            var (i, j, rise) = step;
            if (IsSolid(i, j) || IsSolid(i + 1, j) || !seen.Add(step)) continue;
            bool stands = CanJumpFrom(i, j);
            if (stands) rise = JumpHeight;

            // In the air every column to the side costs a row of the jump, or a row of falling.
            for (int side = -1; side <= 1; side++)
            {
                if (IsSolid(i, j + side) || IsSolid(i + 1, j + side)) continue;
                if (stands || CanJumpFrom(i, j + side)) open.Push((i, j + side, 0));
                if (rise > 0) open.Push((i + 1, j + side, rise - 1));
                open.Push((i - 1, j + side, 0));
            }
        }
        return [.. seen.Select(step => (step.I, step.J))];
    }

    bool CanJumpFrom(int i, int j) =>
        IsSolid(i - 1, j) || TileAt(i - 1, j).IsPlatform || (map.Contains(i, j) && map.GetCell(i, j).waterVolume > 0);

    bool IsSolid(int i, int j) => map.Contains(i, j)
        ? TileAt(i, j).IsFullBlock
        : isBuried || i < floorI || j < -Surroundings || j >= map.Width + Surroundings;

    TileData TileAt(int i, int j) =>
        (map.Contains(i, j) && map.GetCell(i, j) is var cell ? new Block(cell.tileType, cell.tileState) : default).Data;
}
