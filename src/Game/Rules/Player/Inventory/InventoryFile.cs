namespace Thornveil;

/// <summary>
/// A character's "inventory.sav": a version, for each slot an item id, a count and a detail, then the two selections.
/// The detail is the magic in a scroll or book, or the creature of a statue. The older form has no version and no details.
/// Luggage follows, as further slots.
/// </summary>
public static class InventoryFile
{
    /// <summary>Without luggage.</summary>
    const int Length = 428;

    const int Version = 2;

    /// <summary>Twelve dishes once had ids among the tiles.</summary>
    const int FirstOldDish = 183033, LastOldDish = 183044;

    public static byte[] Encode(ItemProxy bag) => BytePackage.Encode(package =>
    {
        package.WriteInt(Version);
        foreach (var item in bag.Items) Write(package, item.IsEmpty ? default : ItemProxy.ToPile(item));
        package.WriteShort((short)bag.ItemSelectItemIndex);
        package.WriteShort((short)bag.TileSelectItemIndex);
        foreach (var pile in bag.Luggage) Write(package, pile);
    });

    /// <summary>False when the bytes are cut short; then the bag is as it was.</summary>
    /// <param name="lost">How many piles are cut short, or of things that this version does not know.</param>
    public static bool TryDecode(byte[] bytes, ItemProxy bag, out int lost)
    {
        // No item has the id 2, so a short file that begins with it is a damaged new one, not an old one.
        var package = new BytePackage(bytes);
        int version = package.ReadInt();
        bool isOld = bytes.Length < Length && version != Version;
        if (isOld) package.BeginRead();

        lost = 0;
        var items = new ItemModel[ItemProxy.CAPACITY];
        for (int slot = 0; slot < items.Length; slot++)
        {
            int itemId = package.ReadInt(), count = package.ReadInt();
            items[slot] = ModelOf(itemId, count, !isOld && version >= Version ? package.ReadInt() : 0);
            if (count > 0 && items[slot].IsEmpty) lost++;
        }
        var itemSelection = package.ReadShort();
        var tileSelection = package.ReadShort();
        if (package.Failed) return false;

        bag.Luggage.Clear();
        while (version == Version && package.Remaining > 0)
        {
            var item = ModelOf(package.ReadInt(), package.ReadInt(), package.ReadInt());
            if (package.Failed || item.IsEmpty) lost++;
            else bag.Luggage.Add(ItemProxy.ToPile(item));
        }
        for (int slot = 0; slot < items.Length; slot++) bag.SetItemWithOutCheck(slot, items[slot]);
        bag.SelectInventoryItem(itemSelection);
        bag.SelectInventoryItem(tileSelection);
        return true;
    }

    static void Write(BytePackage package, ItemUnitComponent pile)
    {
        package.WriteInt(pile.itemId);
        package.WriteInt(pile.count);
        bool isStatue = pile.itemId == ItemCreatureStatueModel.PETRIFICATION_STATUE_ITEM_ID;
        package.WriteInt(isStatue ? PackStatue(pile) : pile.boundMagicId);
    }

    static ItemModel ModelOf(int itemId, int count, int detail)
    {
        itemId = RemapLegacyItemId(itemId);
        if (count < 0 || !ConfigManager.Instance.ItemDataMap.ContainsKey(itemId)) return ItemProxy.CreateEmptyItem();

        if (itemId == ItemCreatureStatueModel.PETRIFICATION_STATUE_ITEM_ID)
            return ItemProxy.CreateItem(itemId, count, (short)(detail >> 16), (byte)(detail >> 8), (byte)detail != 0);
        return detail > 0 && BoundMagicItemUtil.IsBoundMagicTemplate(itemId)
            ? ItemProxy.CreateBoundMagicItem(itemId, count, detail)
            : ItemProxy.CreateItem(itemId, count);
    }

    static int PackStatue(ItemUnitComponent statue) =>
        statue.statueCreatureKind << 16 | statue.statueLoopAnima << 8 | (statue.statueFaceLeft ? 1 : 0);

    static int RemapLegacyItemId(int itemId) =>
        itemId is >= FirstOldDish and <= LastOldDish ? itemId - FirstOldDish + ItemIDConst.ITEM_ID_Banana : itemId;
}
