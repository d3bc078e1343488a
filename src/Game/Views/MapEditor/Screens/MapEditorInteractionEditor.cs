using Engine.Interface;
using Engine.Scene;
using static Thornveil.MapEditor.MapEditorTileExtraRegistry;
using ChestData = Thornveil.TileChestExtraData.ChestData;

namespace Thornveil.MapEditor;

/// <summary>Fills a chest, or a frame, stand or plate. Nothing reaches the map until it is confirmed.</summary>
sealed class MapEditorInteractionEditor
{
    static readonly Color SelectedColor = new(0.18f, 0.48f, 0.55f), SlotColor = new(0.09f, 0.15f, 0.19f);
    static readonly Vector2 SingleSlotSize = new(220, 120);

    readonly MapEditorSession session;
    readonly TileExtraSnapshot working;
    readonly MapEditorOverlay overlay;
    readonly InputField itemIdInput, countInput;
    readonly Label status;
    readonly List<ChestData> slots;
    readonly List<SceneObject> slotButtons = [];
    int selectedSlot;

    MapEditorInteractionEditor(SceneObject screen, MapEditorSession session, TileExtraSnapshot working, int? offeredItem)
    {
        this.session = session;
        this.working = working;
        slots = IsChest ? DecodeChest(working.payload) : [DecodeSingle(working.payload)];
        overlay = new(screen, "MapEditorContainerEditor");
        overlay.Find<Label>("Title").Text = Title;
        status = overlay.Find<Label>("Status");
        if (offeredItem is { } item) status.Text = $"当前调色板物品：{GetItemName(item)}";
        itemIdInput = NumberField("物品ID", offeredItem);
        countInput = NumberField("数量", 1);

        AddSlotButtons();
        overlay.Wire("填入选中格", FillSelected);
        overlay.Wire("清空选中格", ClearSelected);
        overlay.Wire("清空全部", ClearAll);
        overlay.Wire("取消", overlay.Close);
        overlay.Wire("确定", Confirm);
        RefreshSlots();
    }

    bool IsChest => working.extraType == ChestV1;

    string Title => IsChest ? "配置箱子内容" : "配置单物品容器";

    /// <summary>False where there is no container. An item that is chosen in the palette is offered first.</summary>
    public static bool TryOpen(SceneObject screen, MapEditorSession session, EditorPaletteItem? selectedItem, MapPoint point)
    {
        var document = session.Document!;
        int root = document.FurnitureAt(point)?.rootCellIndex ?? document.GetIndex(point);
        int type = document.GetCellByIndex(root).tileType;
        if (!IsConfigurable(type) || !TryCreateDefault(root, type, out var empty)) return false;

        var stored = document.Extras.GetValueOrDefault(root);
        int? offered = selectedItem is { Kind: EditorPlacementKind.ItemEntity } ? selectedItem.Id : null;
        _ = new MapEditorInteractionEditor(screen, session, stored?.extraType == empty.extraType ? stored : empty, offered);
        return true;
    }

    static ChestData DecodeSingle(byte[] payload)
    {
        DecodeSingleContainer(payload, out int itemId, out int count);
        return new(0, itemId, count);
    }

    static string GetItemName(int itemId)
    {
        if (!ConfigSafe.TryGetValidItem(itemId, out var item)) return $"未知物品 {itemId}";
        return item.NameKey == "" ? $"物品 {itemId}" : item.NameKey;
    }

    static string Describe(ChestData slot) => slot.isEmpty ? "空" : $"{GetItemName(slot.itemId)} ×{slot.itemCount}";

    static string? FaultOf(int itemId, int count)
    {
        if (itemId <= 0) return "请输入有效物品 ID";
        if (!ConfigSafe.TryGetValidItem(itemId, out var item)) return $"物品配置不存在：{itemId}";
        if (count < 1) return "请输入大于 0 的数量";
        return FitsOneStack(item, count) ? null : $"数量不能超过堆叠上限 {Math.Max(1, item.StackMax)}";
    }

    static int NumberIn(InputField input) => int.TryParse(input.Text, out int number) ? number : 0;

    InputField NumberField(string name, int? initial)
    {
        var input = overlay.Find<InputField>(name);
        input.Kind = InputKind.Digits;
        input.Text = $"{initial}";
        return input;
    }

    void AddSlotButtons()
    {
        var grid = overlay.Find<GridLayout>("Slots");
        Layout.Update(grid.Object.Parent!.Parent!);
        float widest = (grid.Box.Size.X + grid.Gap.X) / grid.Columns - grid.Gap.X;
        grid.Cell = IsChest ? grid.Cell with { X = Math.Min(grid.Cell.X, widest) } : SingleSlotSize;
        if (!IsChest) grid.Columns = 1;

        var template = grid.Object.Children[0];
        foreach (int index in Enumerable.Range(0, slots.Count))
        {
            var button = template.Instantiate(grid.Object);
            button.Name = $"Slot{index + 1}";
            button.Wire(() => Select(index));
            slotButtons.Add(button);
        }
        template.Active = false;
    }

    void RefreshSlots()
    {
        foreach (var (index, button) in slotButtons.Index())
        {
            button.Find("Label")!.Get<Label>()!.Text = $"{index + 1}\n{Describe(slots[index])}";
            button.Get<Image>()!.Color = index == selectedSlot ? SelectedColor : SlotColor;
        }
    }

    void Select(int index)
    {
        selectedSlot = index;
        RefreshSlots();
        if (slots[index].isEmpty) return;
        itemIdInput.Text = $"{slots[index].itemId}";
        countInput.Text = $"{slots[index].itemCount}";
        status.Text = $"当前槽位：{Describe(slots[index])}";
    }

    void FillSelected()
    {
        int itemId = NumberIn(itemIdInput);
        int count = NumberIn(countInput);
        string? fault = FaultOf(itemId, count);
        if (fault is null)
            slots[selectedSlot] = new(selectedSlot, itemId, InventoryReceive.ResolveRewardItemCount(itemId, count));
        status.Text = fault ?? $"已填入：{Describe(slots[selectedSlot])}";
        RefreshSlots();
    }

    void ClearSelected()
    {
        slots[selectedSlot] = new(selectedSlot);
        status.Text = $"已清空第 {selectedSlot + 1} 格";
        RefreshSlots();
    }

    void ClearAll()
    {
        for (int index = 0; index < slots.Count; index++) slots[index] = new(index);
        status.Text = "已清空全部槽位（尚未保存）";
        RefreshSlots();
    }

    void Confirm()
    {
        byte[] payload = IsChest ? EncodeChest(slots) : EncodeSingleContainer(slots[0].itemId, slots[0].itemCount);
        var after = working with { payload = payload };
        var cell = session.Document!.GetCellByIndex(after.cellIndex);
        if (!Validate(after, cell.tileType, cell.tileState, out string? error))
        {
            status.Text = error;
            return;
        }

        var before = session.Document.Extras.GetValueOrDefault(after.cellIndex);
        if (before?.extraType != after.extraType || !before.payload.SequenceEqual(after.payload))
            session.Execute(new TileExtraPatchCommand(Title, after.cellIndex, before, after));
        overlay.Close();
    }
}
