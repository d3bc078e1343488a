using static Thornveil.ItemIDConst;

namespace Thornveil;

/// <summary>What buckets and bottles pour and scoop.</summary>
public static class Vessels
{
    public static bool IsFull(int itemId) => itemId is ITEM_ID_WATER_BUCKET or ITEM_ID_LAVA_BUCKET;

    public static bool IsEmpty(int itemId) => itemId is ITEM_ID_BUCKET or ITEM_ID_Glass_Bottle;

    public static bool IsVessel(int itemId) => IsFull(itemId) || IsEmpty(itemId);

    /// <summary>Whether there is room to pour it out, or something to scoop.</summary>
    public static bool CanUse(Cell cell, int vesselId) => IsFull(vesselId)
        ? TileManager.Instance.CanPlaceLiquid(cell.I, cell.J)
        : cell.Water > 0 || cell.Lava > 0;

    public static bool TryPour(Cell cell, int bucketId) => TileManager.Instance.PlaceLiquid(
        cell.I, cell.J, bucketId == ITEM_ID_LAVA_BUCKET ? LiquidTypeConst.Lava : LiquidTypeConst.Water, byte.MaxValue);

    /// <summary>What the empty one would become there; 0 when there is nothing to scoop.</summary>
    public static int PeekFilledContainerItemId(Cell cell, int emptyId) =>
        (TileManager.Instance.PeekLiquid(cell.I, cell.J), emptyId) switch
        {
            (LiquidKind.Water, ITEM_ID_BUCKET) => ITEM_ID_WATER_BUCKET,
            (LiquidKind.Lava, ITEM_ID_BUCKET) => ITEM_ID_LAVA_BUCKET,
            (LiquidKind.Water, _) => ITEM_ID_Water_Bottle,
            (LiquidKind.Lava, _) => ITEM_ID_Lava_Bottle,
            _ => 0,
        };
}
