using Engine.Physics;
using ThornveilTileSystem;
using ThornveilUnitSystem;

namespace ThornveilCreatureSystem;

/// <summary>An arrow stays in the tile that it has hit, harmless, for some seconds or until the tile is gone.</summary>
[In<ContactGroup>, After<BulletUnitTriggerEventSystem>]
public sealed class ArrowBulletStickSystem : TileSystem
{
    public const float StuckLifetime = 5;
    const int ArrowHitWoodAudioId = 13;
    const float IntoTheTile = 0.1f;

    [Gate]
    readonly Query arrows = new Query().All<ArrowBulletComponent, UnitInitedComponent, UnitColliderStatusComponent>()
        .None<UnitDestroyComponent>();

    protected override void Update(TileGrid grid)
    {
        foreach (var arrow in arrows)
        {
            ref var state = ref Entities.Get<ArrowBulletComponent>(arrow);
            if (state.isStuck == 1)
            {
                state.stuckTimer += Time.Delta;
                if (state.stuckTimer >= StuckLifetime || grid[state.stuckTileI, state.stuckTileJ].IsEmpty)
                    Commands.Add<UnitDestroyComponent>(arrow);
            }
            else if (Entities.Get<UnitColliderStatusComponent>(arrow).colliderStatus != 0)
            {
                var cell = TouchedCell(grid, Entities.UnitBox(arrow));
                state = new(isStuck: 1, stuckTimer: 0, cell.I, cell.J);
                Entities.Get<Velocity>(arrow).Linear = default;
                Entities.Add(arrow, new GravityFactor(0));
                int audio = cell.Data.DigAudio >= 1 ? cell.Data.DigAudio : ArrowHitWoodAudioId;
                Sound3DCreateEvent.PostUnvaried(Commands, audio, Entities.Get<Position>(arrow).XY);
            }
        }
    }

    /// <summary>The physics has pushed the arrow out of the tile, so its own cell is the air beside it.</summary>
    static Cell TouchedCell(TileGrid grid, Rect box)
    {
        Cell first = grid.At(box.Grow(IntoTheTile).Min), last = grid.At(box.Grow(IntoTheTile).Max);
        var best = first;
        for (int i = Math.Max(first.I, 0); i <= Math.Min(last.I, grid.Height - 1); i++)
            for (int j = Math.Max(first.J, 0); j <= Math.Min(last.J, grid.Width - 1); j++)
                if (Rank(grid[i, j]).CompareTo(Rank(best)) < 0) best = grid[i, j];
        return best;

        (bool IsOpen, float Distance) Rank(Cell cell) =>
            (Obstacle.At(cell).Kind == ObstacleKind.None, Vector2.DistanceSquared(cell.Center, box.Center));
    }
}
