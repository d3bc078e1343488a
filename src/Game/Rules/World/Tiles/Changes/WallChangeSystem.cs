namespace ThornveilTileSystem;

/// <summary>Writes the walls that were asked for, at the start of the next frame.</summary>
[In<TileGroup>]
public sealed class WallChangeSystem : TileSystem
{
    [Gate] readonly Query changing = new Query().Any<WallTypeChangeComponent, WallStateChangeComponent>();

    protected override void Update(TileGrid grid) => NextFrame(changing, Change);

    static void Change(Cell cell)
    {
        var (type, state) = cell.EffectiveWall;
        cell.WriteWall(type, state);
        cell.Remove<WallTypeChangeComponent>();
        cell.Remove<WallStateChangeComponent>();
        cell.Add<ReRenderWallSignComponent>();
        cell.Grid.Journal?.Walls.Note(cell);
    }
}
