namespace ThornveilUnitSystem;

[Flags]
enum Sides { None = 0, Right = 1, Left = 2, Bottom = 4, Top = 8 }

/// <summary>
/// A unit's box during one physics step, after it has moved freely: <see cref="Collide"/> pushes it back out of the
/// tiles and notes what it ran into. Only the cells under the box are read.
/// </summary>
struct TileBody
{
    /// <summary>A tile that overlaps less than this along a side lets the box slide past its corner.</summary>
    public const float ERROR_VALUE = 0.25f;

    const float WORLD_FLOOR_FEET_EPSILON = 0.01f;

    public readonly TileGrid Grid;

    /// <summary>The cells under the box before any correction.</summary>
    public readonly int FirstRow, LastRow, FirstColumn, LastColumn;

    readonly Rect shape;

    public Vector2 Position;

    /// <summary>
    /// Kept beside the position, so that an edge laid against a tile is exact and rounds down to the right cell.
    /// </summary>
    public float Left, Right, Bottom, Top;

    public Sides Blocked, Bouncy;

    /// <summary>The cactus block that stopped it, if one did.</summary>
    public Entity Cactus;

    /// <param name="shape">The box as seen from the position.</param>
    public TileBody(TileGrid grid, Vector2 position, Rect shape)
    {
        Grid = grid;
        Position = position;
        this.shape = shape;
        var box = shape.Move(position);
        Left = box.Left;
        Right = box.Right;
        Bottom = box.Bottom;
        Top = box.Top;
        FirstRow = CellOf(Bottom, grid.Height);
        LastRow = CellOf(Top, grid.Height);
        FirstColumn = CellOf(Left, grid.Width);
        LastColumn = CellOf(Right, grid.Width);
    }

    public readonly Vector2 Size => shape.Size;
    public readonly Vector2 Center => new Vector2(Left, Bottom) + Size / 2;

    /// <summary>Full blocks stand in its middle from head to foot.</summary>
    public readonly bool IsBuried
    {
        get
        {
            for (var cell = Grid.At(new(Center.X, Bottom)); cell.IsFullBlock; cell = cell.Above)
                if (cell.I == Round.Down(Top)) return true;
            return false;
        }
    }

    public readonly bool IsBesideTheWorld => Center.X < 0 || Center.X > Grid.Width;

    public readonly bool IsBlocked(Sides side) => (Blocked & side) != 0;

    public readonly bool IsBouncy(Sides side) => (Bouncy & side) != 0;

    /// <summary>Tests the two sides that face the way it moves, that of the faster direction first.</summary>
    /// <param name="step">How far it has moved.</param>
    /// <param name="lastHeight">The y of its position a step ago, before any tile pushed it back.</param>
    /// <param name="isShot">It meets only what it flies towards. Anybody else who is still must get out of fallen sand.</param>
    public void Collide(Vector2 step, float lastHeight, bool dropsThroughPlatforms, bool isShot = false)
    {
        bool isSteep = MathF.Abs(step.Y) > MathF.Abs(step.X), meetsWall = step.X != 0 || !isShot;
        var wall = step.X < 0 ? Sides.Left : Sides.Right;

        if (meetsWall && !isSteep) CheckWall(wall);

        // Whom a ceiling pushed back has not fallen from as high as that.
        if (step.Y < 0) CheckFloor(MathF.Min(lastHeight + shape.Bottom, Bottom - step.Y), dropsThroughPlatforms);
        else if (step.Y > 0 || !isShot) CheckCeiling(cameFrom: Top - step.Y);
        if (meetsWall && isSteep) CheckWall(wall);
    }

    /// <summary>
    /// Whether more than a tile's corner is in the way of this side of a box. What lies before its middle always is: an arrow is
    /// so small that it would slip in between two tiles, past the corners of both.
    /// </summary>
    public static bool Meets(float from, float to, float tileFrom, float tileTo)
    {
        float middle = (from + to) / 2;
        return (tileTo - from >= ERROR_VALUE && to - tileFrom >= ERROR_VALUE) || (tileFrom <= middle && middle < tileTo);
    }

    public void KeepInWorld(bool hasRoof)
    {
        if (Right > Grid.Width) Lay(Sides.Right, Grid.Width);
        if (Left < 0) Lay(Sides.Left, 0);
        if (hasRoof && Top > Grid.Height) Lay(Sides.Top, Grid.Height);
        if (Bottom < 0) Lay(Sides.Bottom, 0);
    }

    /// <summary>Below the lowest row there is ground for everybody.</summary>
    public void StandOnWorldFloor()
    {
        if (Bottom < 0 || (!IsBlocked(Sides.Bottom) && Bottom <= WORLD_FLOOR_FEET_EPSILON)) Stop(Sides.Bottom, 0);
    }

    public void Stop(Sides side, float edge)
    {
        Lay(side, edge);
        Blocked |= side;
    }

    void CheckWall(Sides side)
    {
        bool isLeft = side == Sides.Left;
        int column = isLeft ? FirstColumn : LastColumn;
        if (isLeft ? column < 0 : column >= Grid.Width)
        {
            Stop(side, isLeft ? 0 : Grid.Width);
            column = isLeft ? 0 : Grid.Width - 1;
        }

        var (left, right) = (Left, Right);
        for (int row = FirstRow; row <= LastRow; row++)
            if (Obstacle.At(Grid[row, column]) is { Kind: ObstacleKind.Solid, Box: var tile } obstacle
                && tile.Right > left && tile.Left < right && Meets(Bottom, Top, tile.Bottom, tile.Top))
            {
                // Back where it came from, unless that is out of the world.
                bool toTheRight = isLeft ? Grid.Width - tile.Right >= Size.X / 2 : tile.Left < Size.X / 2;
                Hit(obstacle, toTheRight ? Sides.Left : Sides.Right, toTheRight ? tile.Right : tile.Left);
            }
    }

    /// <summary>A tile that is about the head already, as fallen sand may be, would press the unit into the floor.</summary>
    /// <param name="cameFrom">Where the head was before this step.</param>
    void CheckCeiling(float cameFrom)
    {
        if (LastRow >= Grid.Height)
        {
            Stop(Sides.Top, Grid.Height);
            return;
        }

        var top = Top;
        for (int column = FirstColumn; column <= LastColumn; column++)
            if (Obstacle.At(Grid[LastRow, column]) is { Kind: ObstacleKind.Solid, Box: var tile } obstacle
                && Spans(tile) && tile.Bottom < top && tile.Bottom >= cameFrom - ERROR_VALUE)
                Hit(obstacle, Sides.Top, tile.Bottom);
    }

    /// <summary>Goes down through every row that the feet passed in this step, so that no fall is too fast for a floor.</summary>
    void CheckFloor(float lastFeet, bool dropsThroughPlatforms)
    {
        float cameFrom = MathF.Max(lastFeet, Bottom);

        for (int row = CellOf(cameFrom, Grid.Height); row >= FirstRow && !IsBlocked(Sides.Bottom); row--)
        {
            var feet = new Feet(Left, Right, MathF.Max(row, Bottom), cameFrom);
            for (int column = FirstColumn; column <= LastColumn; column++)
            {
                var obstacle = Obstacle.At(Grid[row, column]);
                if (obstacle.Kind == ObstacleKind.None || (dropsThroughPlatforms && obstacle.Kind != ObstacleKind.Solid))
                    continue;

                var tile = obstacle.Box;
                if (obstacle.Kind == ObstacleKind.OneWay)
                {
                    if (UnitPlatformStandUtil.TryStand(obstacle, feet, out float surface)) Stop(Sides.Bottom, surface);
                }
                else if (Spans(tile) && tile.Top > feet.Height && tile.Bottom < feet.Height + Size.Y
                    && (!obstacle.IsDoor || feet.CameFrom >= tile.Top - ERROR_VALUE))
                    Hit(obstacle, Sides.Bottom, tile.Top);
            }
        }
        StandOnWorldFloor();
    }

    readonly bool Spans(Rect tile) => Meets(Left, Right, tile.Left, tile.Right);

    void Hit(in Obstacle obstacle, Sides side, float edge)
    {
        Stop(side, edge);
        int tileId = obstacle.Cell.TileId;
        if (tileId == ItemIDConst.ITEM_ID_Slime_Block) Bouncy |= side;
        if (tileId == ItemIDConst.ITEM_ID_Cactus_Block) Cactus = obstacle.Cell.Entity;
    }

    /// <summary>Moves the box until this side lies on the line.</summary>
    public void Lay(Sides side, float edge)
    {
        if (side is Sides.Left or Sides.Right)
        {
            (Left, Right) = side == Sides.Left ? (edge, edge + Size.X) : (edge - Size.X, edge);
            Position.X = Left - shape.Left;
        }
        else
        {
            (Bottom, Top) = side == Sides.Bottom ? (edge, edge + Size.Y) : (edge - Size.Y, edge);
            Position.Y = Bottom - shape.Bottom;
        }
    }

    /// <summary>However far outside the world, it counts as one cell outside.</summary>
    static int CellOf(float coordinate, int cells) => Math.Clamp(Round.Down(coordinate), -1, cells);
}
