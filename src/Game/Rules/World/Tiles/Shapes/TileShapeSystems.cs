using Thornveil.Network;

namespace ThornveilTileSystem;

/// <summary>Lets platforms choose their state and piece whenever they or their neighbours have changed.</summary>
[In<TileGroup>, After<TileChangeSystem>, Before<TileChangeEventSystem>]
public sealed class TileShapeInitingSystem : TileSystem
{
    [Gate] readonly Query marked = new Query().All<TileShapeInitingComponent>();

    protected override void Update(TileGrid grid)
    {
        foreach (var entity in marked.Snapshot())
        {
            var cell = grid[entity];
            cell.Remove<TileShapeInitingComponent>();

            // A cell that is changing is marked again when its new tile stands.
            if (!cell.IsChanging) Join(cell, isLocked: cell.Remove<TileShapeStateLockComponent>());
        }
    }

    void Join(Cell cell, bool isLocked)
    {
        // The choice depends on the order of the changes, so a guest takes the host's.
        if (!NetGameManager.HasAuthority || !TileFacingRules.UsesPlatformCycle(cell.Type, cell.State)) return;
        byte state = isLocked ? cell.State : PlatformPieces.ChooseState(cell);
        byte piece = PlatformPieces.ChoosePiece(cell, state);
        if ((state, piece) == (cell.State, cell.Shape)) return;

        // The state waits for the next frame, so that all platforms choose from the same picture.
        cell.Add(new TileShapeComponent(piece));
        Commands.Set(cell.Entity, new TileStateComponent(state));
        Commands.Add<ReRenderTileSignComponent>(cell.Entity);
        if (cell.Grid.Journal is { } journal) NoteOnceWritten(cell, journal);
    }

    void NoteOnceWritten(Cell cell, CellJournal journal) => Commands.Call(_ =>
    {
        journal.Tiles.Note(cell);
        journal.Shapes.Note(cell);
    });
}

/// <summary>Turns furniture and swings doors. A shape that comes together with a new tile waits until that stands.</summary>
[In<TileGroup>, After<TileChangeSystem>]
public sealed class TileShapeChangeSystem : TileSystem
{
    [Gate]
    readonly Query waiting = new Query().All<TileShapeChangeComponent>()
        .None<TilePlaceComponent, TileTypeChangeComponent>();

    // The view is told when the shape is written, so that it hears of a second push that came in between.
    protected override void Update(TileGrid grid) => NextFrame(waiting, Reshape);

    static void Reshape(Cell cell)
    {
        if (!cell.TryGet(out TileShapeChangeComponent wanted)) return;
        cell.Remove<TileShapeChangeComponent>();
        if (cell.IsEmpty) return;
        cell.Add(new TileShapeComponent(wanted.shape));
        cell.Grid.Journal?.Shapes.Note(cell);
        if (cell.Has<HaveEcsObject>()) cell.Add<ReRenderTileSignComponent>();
        if (cell.Root == cell) Tiles.ViewOf(cell)?.ChangeShape(wanted.shape);
    }
}
