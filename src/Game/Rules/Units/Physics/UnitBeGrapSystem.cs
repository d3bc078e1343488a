using Engine.Physics;
using ThornveilTileSystem;

namespace ThornveilUnitSystem;

/// <summary>Holds grabbed units where their grabber has pulled them, and frees them when a block comes between the two.</summary>
[In<FixedStepGroup>, After<PhysicsStepGroup>, Before<UnitPhysicSystem>]
public sealed class UnitBeGrapSystem : TileSystem
{
    [Gate]
    readonly Query grabbed = new Query().All<UnitBeGrabComponent, UnitLastPosCpt, Velocity, Collider>()
        .None<UnLocalUnitComponent>();

    protected override void Update(TileGrid grid)
    {
        foreach (var unit in grabbed.Snapshot())
        {
            var grab = Entities.Get<UnitBeGrabComponent>(unit);
            if (CheckBroken(grid, Entities.Get<Position>(unit).XY, grab.targetPosition, Entities.UnitBox(unit).Size))
                Entities.Remove<UnitBeGrabComponent>(unit);
            else Entities.PlaceUnit(unit, grab.curPosition);
        }
    }

    /// <summary>
    /// Whether a full block lies in the band that a box sweeps, feet on the line. Where it starts does not count.
    /// </summary>
    public static bool CheckBroken(TileGrid grid, Vector2 start, Vector2 end, Vector2 size)
    {
        var way = end - start;
        bool isSteep = MathF.Abs(way.X) < MathF.Abs(way.Y);
        int first = Round.HalfToEven(isSteep ? start.Y : start.X), last = Round.HalfToEven(isSteep ? end.Y : end.X);
        for (int line = last; line != first; line += Math.Sign(first - last))
        {
            bool isBlocked = isSteep
                ? BlocksRow(grid, line, start.X + (line - start.Y) * way.X / way.Y, size.X)
                : BlocksColumn(grid, line, start.Y + (line - start.X) * way.Y / way.X, size.Y);
            if (isBlocked) return true;
        }

        return false;
    }

    static bool BlocksRow(TileGrid grid, int row, float middle, float width)
    {
        for (int column = Round.Down(middle - width / 2); column <= MathF.Ceiling(middle + width / 2); column++)
            if (grid[row, column].IsFullBlock) return true;
        return false;
    }

    static bool BlocksColumn(TileGrid grid, int column, float feet, float height)
    {
        for (int row = Round.HalfToEven(feet); row <= MathF.Ceiling(feet + height); row++)
            if (grid[row, column].IsFullBlock) return true;
        return false;
    }
}
