namespace Thornveil;

/// <summary>How a platform joins its neighbours: the state says flat or stair, the shape byte which piece is drawn.</summary>
public static class PlatformPieces
{
    // The pieces. "Rests" means against a block, "ends" in the open air.
    public const byte Lone = 0, Between = 4;
    public const byte RestsLeft = 8, RestsRight = 12, RestsLeftGoesOn = 16, RestsRightGoesOn = 20;
    public const byte EndsRight = 40, EndsLeft = 44;
    public const byte FallingJoined = 24, FallingFree = 36, RisingJoined = 28, RisingFree = 32;

    /// <summary>Added to a piece: it reaches up to a stair on that side, where it has no level neighbour.</summary>
    public const byte ReachesUpRight = 1, ReachesUpLeft = 2;

    // The states of a style, counted from its flat one. A stair falls or rises as one walks to the right.
    const int Flat = 0, Falling = 1, Rising = 2;

    static readonly (int Up, int Right, int Stair)[] Diagonals =
        [(-1, 1, Falling), (-1, -1, Rising), (1, -1, Falling), (1, 1, Rising)];

    /// <summary>A platform becomes a stair towards a diagonal neighbour, unless that stair already passes beside it.</summary>
    public static byte ChooseState(Cell cell)
    {
        byte flat = TileFacingRules.FlatPlatformState(cell.State);
        foreach (var (up, right, stair) in Diagonals)
        {
            var diagonal = cell.Offset(up, right);
            if (IsPlatform(diagonal, flat + Flat) || IsPlatform(diagonal, flat + stair))
                return IsPlatform(cell.Offset(up, 0), flat + stair) ? cell.State : (byte)(flat + stair);
        }
        return cell.State;
    }

    public static byte ChoosePiece(Cell cell, byte state)
    {
        byte flat = TileFacingRules.FlatPlatformState(state);
        var left = new Side(cell.Left, HasStairAbove: IsPlatform(cell.Left.Above, flat + Falling));
        var right = new Side(cell.Right, HasStairAbove: IsPlatform(cell.Right.Above, flat + Rising));

        int piece = (state - flat) switch
        {
            Rising => (left.IsLevel || left.HasStairAbove ? RisingJoined : RisingFree) | (right.IsLevel ? 0 : ReachesUpRight),
            Falling => (right.IsLevel || right.HasStairAbove ? FallingJoined : FallingFree) | (left.IsLevel ? 0 : ReachesUpLeft),
            _ => FlatPiece(left, right),
        };
        if (right.HasStairAbove && !right.IsLevel) piece |= ReachesUpRight;
        if (left.HasStairAbove && !left.IsLevel) piece |= ReachesUpLeft;
        return (byte)piece;
    }

    static byte FlatPiece(Side left, Side right)
    {
        if (left.IsBlock && right.GoesOn) return RestsLeftGoesOn;
        if (right.IsBlock && left.GoesOn) return RestsRightGoesOn;
        if (left.IsBlock && !right.IsLevel) return RestsLeft;
        if (right.IsBlock && !left.IsLevel) return RestsRight;
        if ((left.IsBlock && right.IsBlock) || (left.GoesOn && right.GoesOn)) return Between;
        if (right.GoesOn) return EndsLeft;
        return left.GoesOn ? EndsRight : Lone;
    }

    static bool IsPlatform(Cell cell, int state) => cell.Type == TileTypeConst.Platform && cell.State == state;

    readonly record struct Side(Cell Neighbour, bool HasStairAbove)
    {
        public bool IsBlock => Neighbour.IsFullBlock;
        public bool IsLevel => IsBlock || Neighbour.Type == TileTypeConst.Platform;
        public bool GoesOn => HasStairAbove || Neighbour.Type == TileTypeConst.Platform;
    }
}
