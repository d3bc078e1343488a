using static Thornveil.TileData;

namespace Thornveil.WorldGeneration;

// What a new structure has robbed of its hold must not float: plants, vines, and boughs that it has cut from their tree.
public sealed partial class WorldBuildingInserter
{
    void ClearWhatLostItsHold(Cell origin, int height, int width)
    {
        foreach (var cell in world.Grid.Box(origin.I + height, origin.J, 1, width))
            if (cell.Data.PlaceType is TilePlaceType.OverTile or TilePlaceType.OverMud or TilePlaceType.OverSand
                && !cell.Below.Data.Bearing)
                world.Remove(cell.I, cell.J);

        foreach (var bottom in world.Grid.Box(origin.I, origin.J, 1, width)) ClearVinesBelow(bottom);

        var held = new HashSet<Cell>();
        foreach (var cell in world.Grid.Box(origin.I - 1, origin.J - 1, height + 2, width + 2))
        {
            if (!IsBough(cell) || held.Contains(cell)) continue;
            var bough = BoughAround(cell);
            if (bough.Any(IsHeld)) held.UnionWith(bough);
            else foreach (var part in bough) Fell(part);
        }
    }

    void Fell(Cell bough)
    {
        world.Remove(bough.I, bough.J);
        ClearVinesBelow(bough);
    }

    void ClearVinesBelow(Cell cell)
    {
        for (var vine = cell.Below; vine.TileId == TileIds.Vine && vine.Above.IsEmpty; vine = vine.Below)
            world.Remove(vine.I, vine.J);
    }

    /// <summary>Leaves, and wood that is not a trunk.</summary>
    bool IsBough(Cell cell) =>
        !cell.HasWall && (cell.Type == TileTypeConst.LivingWood || world.TileAt(cell.I, cell.J) == Blocks.Canopy);

    HashSet<Cell> BoughAround(Cell cell)
    {
        var bough = new HashSet<Cell>();
        var found = new Stack<Cell>([cell]);
        while (found.TryPop(out var part))
            if (IsBough(part) && bough.Add(part))
                foreach (var next in Beside(part)) found.Push(next);
        return bough;
    }

    /// <summary>A trunk, a roof or the ground is next to it.</summary>
    bool IsHeld(Cell bough) =>
        Beside(bough).Any(cell => cell.HasWall || !(cell.IsEmpty || cell.TileId == TileIds.Vine || IsBough(cell)));

    static Cell[] Beside(Cell cell) => [cell.Above, cell.Below, cell.Left, cell.Right];
}
