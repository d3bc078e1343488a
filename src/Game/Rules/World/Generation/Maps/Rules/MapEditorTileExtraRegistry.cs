using System.Diagnostics.CodeAnalysis;
using static Thornveil.TileChestExtraData;
using static Thornveil.TileExtraDataBase;

namespace Thornveil.MapEditor;

/// <summary>Which tiles of a map may carry extra data, under which tag, and what that data may say.</summary>
public static class MapEditorTileExtraRegistry
{
    public const string ChestV1 = "Chest/v1";
    public const string SingleContainerV1 = "SingleContainer/v1";
    public const string FurnaceV1 = "Furnace/v1";
    public const string EnchantmentV1 = "Enchantment/v1";
    public const int ChestCapacity = 25;

    public static string? GetExtraType(int tileType) => tileType switch
    {
        TileTypeConst.Chest or TileTypeConst.MultipleContainer => ChestV1,
        TileTypeConst.SingleContainer => SingleContainerV1,
        TileTypeConst.Furnace => FurnaceV1,
        TileTypeConst.EnchantmentTable => EnchantmentV1,
        _ => null,
    };

    /// <summary>The editor lets the player choose the contents.</summary>
    public static bool IsConfigurable(int tileType) => GetExtraType(tileType) is ChestV1 or SingleContainerV1;

    public static bool TryCreateDefault(int cellIndex, int tileType, [NotNullWhen(true)] out TileExtraSnapshot? snapshot)
    {
        snapshot = GetExtraType(tileType) is { } tag
            ? new() { cellIndex = cellIndex, extraType = tag, payload = CreateTileExtraData(tileType, [])!.InCode() }
            : null;
        return snapshot is not null;
    }

    /// <summary>The position in the list is the slot, whatever an entry says of itself.</summary>
    public static byte[] EncodeChest(IEnumerable<ChestData>? slots)
    {
        var chest = new TileChestExtraData();
        chest.Expansion(ChestCapacity);
        foreach (var (position, slot) in (slots ?? []).Take(ChestCapacity).Index()) chest.SetChestData(position, slot);
        return chest.InCode();
    }

    /// <summary>A record may name any slot up to 32767; no space is made for those that a chest does not have.</summary>
    public static List<ChestData> DecodeChest(byte[]? payload)
    {
        var slots = Enumerable.Range(0, ChestCapacity).Select(slot => new ChestData(slot)).ToList();
        foreach (var stored in new TileChestData(payload).chestDataList)
            if (stored is { index: >= 0 and < ChestCapacity, isEmpty: false }) slots[stored.index] = stored;
        return slots;
    }

    public static byte[] EncodeSingleContainer(int itemId, int itemCount) =>
        new TileSingleContainerEventData { itemId = itemId, itemNum = itemCount }.InCode();

    public static void DecodeSingleContainer(byte[]? payload, out int itemId, out int itemCount)
    {
        var shown = new TileSingleContainerEventData(payload);
        itemId = shown.itemId;
        itemCount = shown.itemNum;
    }

    /// <summary>Furnaces and enchantment tables can read any bytes, so for them the tag is all there is to check.</summary>
    public static bool Validate(TileExtraSnapshot? snapshot, int tileType, int tileState, [NotNullWhen(false)] out string? error)
    {
        error = snapshot switch
        {
            null => "附加数据为空",
            _ when snapshot.extraType != GetExtraType(tileType) => "附加数据类型与方块不匹配",
            { extraType: ChestV1 } => DecodeChest(snapshot.payload).Where(slot => !slot.isEmpty)
                .Select(slot => FaultOfStack(slot.itemId, slot.itemCount)).FirstOrDefault(fault => fault is not null),
            { extraType: SingleContainerV1 } => FaultOfShown(snapshot.payload, tileState),
            _ => null,
        };
        return error is null;
    }

    internal static bool FitsOneStack(ItemData item, int count) => count >= 1 && count <= Math.Max(1, item.StackMax);

    static string? FaultOfStack(int itemId, int count)
    {
        if (!ConfigSafe.TryGetValidItem(itemId, out var item)) return $"箱子物品配置不存在: {itemId}";
        return FitsOneStack(item, count) ? null : $"物品数量超出堆叠上限: {itemId} x{count}";
    }

    static string? FaultOfShown(byte[] payload, int containerState)
    {
        DecodeSingleContainer(payload, out int itemId, out int count);
        if (itemId == 0 && count == 0) return null;
        ConfigSafe.TryGetValidItem(itemId, out var item);
        bool isShown = TileSingleContainerInteractiveEvent.Accepts(containerState, item);
        return FaultOfStack(itemId, count) ?? (isShown ? null : $"该物品不符合当前展示容器类型: {itemId}");
    }
}
