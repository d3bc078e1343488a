namespace Thornveil;

/// <summary>
/// What a tile remembers beyond its type and state, unpacked. The bytes have no header: the tile's type decides their
/// layout, and no bytes mean the defaults. Saves, map packages and messages carry them unchanged.
/// </summary>
public abstract class TileExtraDataBase
{
    /// <summary>The record that tiles of this type keep, or null when they keep neither items nor a text.</summary>
    public static TileExtraDataBase? CreateTileExtraData(int tileType, byte[]? bytes) => tileType switch
    {
        TileTypeConst.Sign => new TileSignExtraData(bytes),
        TileTypeConst.Chest or TileTypeConst.MultipleContainer => new TileChestExtraData(bytes),
        TileTypeConst.Furnace => new TileFurnaceExtraData(bytes),
        TileTypeConst.EnchantmentTable => new TileEnchantmentExtraData(bytes),
        TileTypeConst.SingleContainer => new TileSingleContainerEventData(bytes),
        _ => null,
    };

    public byte[] InCode() => BytePackage.Encode(Write);

    /// <summary>The stacks that spill when the tile is dug. Item 0 stands for an empty place.</summary>
    public virtual (int itemId, int itemCount)[] GetItemIdAndItemCountArray() => [];

    /// <summary>The same with all that a pile in the world can carry.</summary>
    public virtual IEnumerable<ItemUnitComponent> Piles() =>
        GetItemIdAndItemCountArray().Select(stack => new ItemUnitComponent(stack.itemId, stack.itemCount));

    protected abstract void Write(BytePackage package);
}
