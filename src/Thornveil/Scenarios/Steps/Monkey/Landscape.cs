using ThornveilTileComponent;

namespace Thornveil.Scenarios;

/// <summary>The tiles and walls of the world and what its chests hold, as they were when this was made.</summary>
sealed class Landscape
{
    /// <summary>None for a cell with a change on its way: a save stores what that will become.</summary>
    readonly Look?[] looks =
        [.. Enumerable.Range(0, Grid.Count).Select(index => IsAboutToChange(Grid[index]) ? (Look?)null : LookAt(Grid[index]))];

    readonly record struct Look(int Tile, int Wall, int Pieces);

    static TileGrid Grid => TileManager.Instance.Grid;

    public void MustStillBeSo()
    {
        foreach (var (index, then) in looks.Index())
        {
            if (then is null) continue;
            var now = LookAt(Grid[index]);
            if (now != then) MonkeyChecks.Fail($"{Grid[index]} is {now}, but was {then}");
        }
    }

    static bool IsAboutToChange(Cell cell) =>
        cell.IsSpokenFor || cell.Has<WallPlaceComponent>() || cell.Has<WallTypeChangeComponent>();

    static Look LookAt(Cell cell) => new(cell.TileId, cell.WallId, cell.Type != TileTypeConst.Chest ? 0
        : TileExtraDataBase.CreateTileExtraData(cell.Type, cell.OwnExtraData)?.Piles().Sum(pile => pile.count) ?? 0);
}
