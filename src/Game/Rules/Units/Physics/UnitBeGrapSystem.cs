using Engine.Physics;
using ThornveilTileSystem;

namespace ThornveilUnitSystem;

/// <summary>Holds grabbed units where their grabber has pulled them, and frees them when a block comes between the two.</summary>
[In<FixedStepGroup>, After<PhysicsStepGroup>]
public sealed class UnitBeGrapSystem : TileSystem
{
    [Gate]
    readonly Query grabbed = new Query().All<UnitBeGrabComponent, UnitLastPosCpt, Velocity, Collider>()
        .None<UnLocalUnitComponent>();

    protected override void Update(TileGrid grid)
    {
        foreach (var unit in grabbed)
        {
            var grab = Entities.Get<UnitBeGrabComponent>(unit);
            if (CheckBroken(grid, Entities.Get<Position>(unit).XY, grab.targetPosition, Entities.UnitBox(unit).Size))
                Commands.Remove<UnitBeGrabComponent>(unit);
            else Entities.PlaceUnit(unit, grab.curPosition);
        }
    }

    /// <summary>
    /// Whether a full block lies in the band that a box sweeps, feet on the line. Where it starts does not count.
    /// </summary>
    public static bool CheckBroken(TileGrid grid, Vector2 start, Vector2 end, Vector2 size)
    {
        var way = end - start;
        if (MathF.Abs(way.X) < MathF.Abs(way.Y))
            return Steps(start.Y, end.Y).Any(row =>
            {
                float x = start.X + (row - start.Y) * way.X / way.Y;
                return UpTo(Round.Down(x - size.X / 2), x + size.X / 2).Any(column => grid[row, column].IsFullBlock);
            });

        return Steps(start.X, end.X).Any(column =>
        {
            float y = start.Y + (column - start.X) * way.Y / way.X;
            return UpTo(Round.HalfToEven(y), y + size.Y).Any(row => grid[row, column].IsFullBlock);
        });
    }

    /// <summary>The whole numbers after the one nearest to the start, up to the one nearest to the end.</summary>
    static IEnumerable<int> Steps(float from, float to)
    {
        var first = Round.HalfToEven(from);
        var last = Round.HalfToEven(to);
        return Enumerable.Range(first < last ? first + 1 : last, Math.Abs(last - first));
    }

    static IEnumerable<int> UpTo(int first, float end) => Enumerable.Range(first, (int)MathF.Ceiling(end) - first + 1);
}
