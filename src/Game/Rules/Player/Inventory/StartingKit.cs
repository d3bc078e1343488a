using static Thornveil.InventoryReceive;

namespace Thornveil;

/// <summary>
/// What scenarios and tests give a new character, where a player's has nothing: enough for a shaft, a hut, and to move a
/// pond. That takes a whole stack of buckets, for each is spent with what it pours.
/// </summary>
public static class StartingKit
{
    const int WoodenSword = 50000000, WoodenPickaxe = 50000001;
    const int Wood = 110010, WoodenWall = 20070000, Door = 210000, Torch = 180001, Bed = 170000;

    static readonly ItemAmount[] Items =
    [
        new(ItemIDConst.ITEM_ID_Apple, 5), new(WoodenSword, 1), new(Torch, 20), new(Wood, 50), new(WoodenWall, 40),
        new(Door, 1), new(Bed, 1), new(ItemIDConst.ITEM_ID_BUCKET, 99),
    ];

    /// <summary>Fills the bag and selects the wood. It is no find, so no quest counts it.</summary>
    public static void Give()
    {
        foreach (var (itemId, count) in Items)
            ItemProxy.Instance.PickItemInternal(ItemSpec.ForReward(itemId, count).ToModel(), reportObtained: false);
        ItemProxy.Instance.SelectInventoryItem(ItemProxy.Instance.FindSlot(item => item.ItemId == Wood));
    }

    /// <summary>The character with a pickaxe in his hand.</summary>
    public static RoleInfomation Arm(RoleInfomation role) =>
        role with { weapon = WoodenPickaxe, weaponCount = ResolveRewardItemCount(WoodenPickaxe, 1) };
}
