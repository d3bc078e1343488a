namespace ThornveilTileSystem;

/// <summary>Tells the eight neighbours of a changed tile: water may run, sand may fall, platforms may join anew.</summary>
[In<TileGroup>, After<TileChangeSystem>]
public sealed class TileChangeEventSystem : TileSystem
{
    [Gate] readonly Query changed = new Query().All<TileChangeEventComponent>();

    protected override void Update(TileGrid grid) => NextFrame(changed, WakeAround);

    static void WakeAround(Cell cell)
    {
        cell.Remove<TileChangeEventComponent>();
        if (cell.Above.Has<CanDropComponent>()) cell.Above.Add<TileDropActiveComponent>();

        for (int up = -1; up <= 1; up++)
            for (int right = -1; right <= 1; right++)
            {
                if (up == 0 && right == 0) continue;
                var neighbour = cell.Offset(up, right);
                if (up == 0 || right == 0) neighbour.WakeLiquid();
                if (neighbour.Has<TileShapeComponent>()) neighbour.Add<TileShapeInitingComponent>();
            }
    }
}
