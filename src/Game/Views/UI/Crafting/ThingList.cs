using Engine.Interface;
using Engine.Scene;

namespace Thornveil;

/// <summary>A panel's list on wood: rows of a picture and a name, of which one is selected.</summary>
public sealed class ThingList
{
    /// <param name="IsAvailable">False shows its picture grey.</param>
    public readonly record struct Row(int Id, string Name, string Atlas, string Icon, bool IsAvailable)
    {
        public Row(ItemData item, bool isAvailable)
            : this(item.Id, item.NameKey, AtlasName.Item, item.Icon, isAvailable) { }

        /// <summary>Small words at its right end.</summary>
        public string Remark { get; init; } = "";

        public void ShowIcon(Image image)
        {
            image.SetSpriteWithAtlas(Atlas, Icon);
            image.Enabled = image.Sprite is not null;
            image.Grey = !IsAvailable;
        }
    }

    static readonly Color SelectedNameColor = Color.FromBytes(253, 225, 166);

    readonly CraftingItemScrollView list;
    readonly int maxRows;
    readonly Func<int, Row> rowAt;

    /// <param name="skin">It has a "ScrollView1", and may have a "mask" that takes the touches while the list glides.</param>
    public ThingList(SceneObject skin, int maxRows, Func<int, Row> rowAt)
    {
        this.maxRows = maxRows;
        this.rowAt = rowAt;
        list = skin.Find("ScrollView1")!.Get<CraftingItemScrollView>()!;
        list.alignItemsToTop = true;
        list.autoFixPos = true;
        list.autoFixVelocity = 150;
        list.onItemUpdate = Fill;
        list.onItemClick = OnItemClick;
        list.onSelectIndexChange = OnSelectIndexChange;
        list.onGotoCallBack = isGliding => skin.Find("mask")?.Active = isGliding;

        // A row for each notch, even in a list that is too short to scroll.
        list.Object.Get<ScrollRect>()!.Content!.Object.Add(new WheelListener { onNotches = Turn });
    }

    /// <summary>Dragged, flung, or gliding to a row.</summary>
    public bool IsMoving => list.IsScroll();

    /// <summary>With the row's index; also after <see cref="Rebuild"/>, and for a click on the selected row.</summary>
    public event Action<int>? Selected;

    /// <summary>Whether a click may select the row of this index.</summary>
    public Func<int, bool> MayClick { get; init; } = _ => true;

    public static void Click() => SoundFacade.Instance.PlaySound("Thornveil/Audio/UI/UI_Click_1");

    public static void Mark(SceneObject row, bool isSelected)
    {
        row.Find("SelectedImage")!.Active = isSelected;
        row.Find("NameText")!.Get<Label>()!.Color = isSelected ? SelectedNameColor : Color.White;
    }

    public void Rebuild(int count) => list.Rebuild(count, maxRows);

    public void Refresh() => list.RefreshVisibleItems();

    public void JumpTo(int index) => list.SelectIndex(index);

    public void GlideTo(int index) => list.ScrollToIndexOffset(index - list.CenterIndex);

    void Turn(int notches)
    {
        if (list.dataCount == 0) return;
        int before = list.CenterIndex;
        JumpTo(Math.Clamp(before - notches, 0, list.dataCount - 1));
        if (list.CenterIndex != before) Click();
    }

    void Fill(SceneObject row, int index)
    {
        var thing = rowAt(index);
        row.Name = $"item{thing.Id}";
        thing.ShowIcon(row.Find("ItemImage")!.Get<Image>()!);
        row.Find("NameText")!.Get<Label>()!.Text = thing.Name;
        row.Find("Remark")?.Get<Label>()!.Text = thing.Remark;
        Mark(row, index == list.CenterIndex);
    }

    bool OnItemClick(SceneObject row, int index)
    {
        if (!MayClick(index)) return false;
        if (index == list.CenterIndex) Selected?.Invoke(index);
        return true;
    }

    void OnSelectIndexChange(SceneObject? row, int index, bool isSelected)
    {
        if (row is not null) Mark(row, isSelected);
        if (!isSelected) return;
        if (list.IsScroll()) Click();
        Selected?.Invoke(index);
    }
}
