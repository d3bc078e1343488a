using Engine.Entities;
using ThornveilTileComponent;

namespace Thornveil.Scenarios;

static class CellWords
{
    /// <summary>A row, counted from the bottom, and a column.</summary>
    public static Cell Cell(this Words words)
    {
        var cell = TileManager.Instance.Grid[words.Int(), words.Int()];
        if (cell.Exists) return cell;
        throw new StepFailure(TileManager.Instance.IsGridReady ? "that cell lies outside the world" : "there is no world yet");
    }

    /// <summary>One cell, or with "to" and a second the box between them.</summary>
    public static IEnumerable<Cell> Cells(this Words words)
    {
        var first = words.Cell();
        var last = words.TryTake("to") ? words.Cell() : first;
        return first.Grid.Box(first.I, first.J, last.I - first.I + 1, last.J - first.J + 1);
    }
}

sealed class EmptyWorldStep() : Step("empty world", "replace the grid with nothing but air and let the rules run")
{
    public override void Play(Words words, ScenarioPlayer player)
    {
        var tiles = TileManager.Instance;
        var world = World.Default!;
        Vesk.Framework.Facade.Instance.ViewCore.DestroyPassingViews();
        tiles.BuildGrid();
        world.Entities.AddToAll<TileInitedComponent>(tiles.Grid.Range);
        world.GetSystem<SimulationGroup>().Enabled = true;
    }
}

sealed class SetTileStep() : Step("set tile I J [to I J] ID", "write the tile into the cells, against all rules")
{
    public override void Play(Words words, ScenarioPlayer player)
    {
        Cell[] cells = [.. words.Cells()];
        int id = words.Int();
        foreach (var cell in cells)
            TileManager.Instance.SetTileTypeAndState(cell.I, cell.J, ConfigManager.GetTileTypeById(id),
                ConfigManager.GetTileStateById(id));
    }
}

sealed class SetWallStep() : Step("set wall I J [to I J] TYPE", "write the wall behind the cells")
{
    public override void Play(Words words, ScenarioPlayer player)
    {
        Cell[] cells = [.. words.Cells()];
        short type = (short)words.Int();
        foreach (var cell in cells) TileManager.Instance.SetWallTypeAndState(cell.I, cell.J, type, 0);
    }
}

sealed class PourStep() : Step("pour water|lava I J [to I J]", "empty a bucket into each of the cells")
{
    public override void Play(Words words, ScenarioPlayer player)
    {
        var liquid = words.Choice<LiquidKind>();
        foreach (var cell in words.Cells()) cell.Pour(liquid, byte.MaxValue);
    }
}

sealed class DigTileStep() : Step("dig tile I J", "dig the tile without a tool; fails where a player could not")
{
    public override void Play(Words words, ScenarioPlayer player)
    {
        var cell = words.Cell();
        if (!TileManager.Instance.CanDigTile(cell.I, cell.J)) throw new StepFailure("it cannot be dug");
        TileManager.Instance.DigTile(cell.I, cell.J);
    }
}

sealed class PlaceTileStep() : Step("place tile I J ID", "place the tile without paying; fails where a player could not")
{
    public override void Play(Words words, ScenarioPlayer player)
    {
        var cell = words.Cell();
        if (!TileManager.Instance.PlaceTile(cell.I, cell.J, words.Int())) throw new StepFailure("it cannot be placed there");
    }
}

sealed class TileReadings : IReadings
{
    public IEnumerable<Reading> All =>
    [
        new("tile I J", "its id, type × 10000 + state; 0 for air", words => words.Cell().TileId),
        new("wall I J", "its type; 0 for none", words => (int)words.Cell().WallType),
        new("shape I J", "the facing of furniture, the leaf of a door, the piece of a platform", words =>
            (int)words.Cell().Shape),
        new("water I J [to I J]", "its volume, 255 for each full cell", words => words.Cells().Sum(cell => cell.Water)),
        new("lava I J [to I J]", "its volume, 255 for each full cell", words => words.Cells().Sum(cell => cell.Lava)),
        new("flowing", "in how many cells liquid is moving", _ => World.Default!.Entities.Store<LiquidActiveComponent>().Count),
    ];
}
