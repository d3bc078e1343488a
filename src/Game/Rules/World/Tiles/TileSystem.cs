namespace ThornveilTileSystem;

/// <summary>
/// A rule of the tile world. It works on the current manager's grid, and rests while that is not its
/// own world's.
/// </summary>
public abstract class TileSystem : EntitySystem
{
    readonly List<Entity> due = [];

    protected static TileManager Tiles => TileManager.Instance;

    /// <summary>Items that appear at the start of the next frame.</summary>
    protected TileDrops Drops => new(Commands, World.GetSystem<RandomSystem>());

    protected sealed override void OnUpdate()
    {
        if (TileManager.Current?.Grid is { } grid && grid.Entities == Entities) Update(grid);
    }

    protected abstract void Update(TileGrid grid);

    /// <summary>At the start of the next frame, does something to each cell that matches now. At most once an update.</summary>
    protected void NextFrame(Query cells, Action<Cell> action)
    {
        var grid = Tiles.Grid;
        cells.CopyTo(due);
        Commands.Call(entities =>
        {
            foreach (var entity in due)
                if (entities.Exists(entity)) action(grid[entity]);
        });
    }
}
