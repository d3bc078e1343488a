using Thornveil.Network;
using static Thornveil.PlayerFigure.AnimationType;
using static Thornveil.TileStateConst;

namespace Thornveil;

public sealed class TileChairInteractiveEvent(Cell root, Seat seat) : TileFurnitureInteractiveEvent(root)
{
    static readonly Seat Bench = new(Interaction_Chair, new(1.003f, 0.586f, -0.131f));

    static readonly Dictionary<byte, Seat> LargeDecorations = new()
    {
        [Living_Wood_Stool] = new(Interaction_Chair, new(0.515f, 0.595f, 0)),
        [Living_Wood_Bench] = Bench,
        [Wooden_Chair] = new(Interaction_Chair, new(0.528f, 0.771f, -0.069f)),
        [Worn_Wooden_Stool] = new(Interaction_Chair, new(0.445f, 0.66f, 0)),
        [Bathtub] = new(Interaction_SingleSofa, new(1, 0.29f, 0.993f)),
        [Sofa] = new(Interaction_Sofa, new(1.384f, 0.782f, -0.362f)),
        [Wooden_Stool] = new(Interaction_Chair, new(0.547f, 0.766f, -0.069f)),
        [Toilet] = new(Interaction_Toilet, new(0.63f, 0.662f, -0.086f)),
        [Single_Sofa] = new(Interaction_SingleSofa, new(0.452f, 0.765f, 0)),
    };

    protected override Seat Seat => seat;

    /// <summary>Null for a tile that one cannot sit on.</summary>
    public static Seat? SeatOn(Cell tile) => tile switch
    {
        { Type: TileTypeConst.SmallDecoration, State: Worn_Wooden_Bench } => Bench,
        { Type: TileTypeConst.LargeDecoration } when LargeDecorations.TryGetValue(tile.State, out var found) => found,
        _ => null,
    };

    protected override void OnUse(Entity player, bool isInUse) =>
        TileFurnitureInteractionNetUtil.ApplyFurnitureVisualByTileState(Root, isInUse);
}
