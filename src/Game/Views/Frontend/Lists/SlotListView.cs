using Engine.Interface;
using Engine.Scene;
using Vesk.Utils.Components;

namespace Thornveil;

/// <summary>
/// Six windows on what was played last, with the details of the chosen one beside them. An empty window makes a new one.
/// </summary>
public abstract class SlotListView<T, TArgs> : ViewBase<TArgs> where T : class where TArgs : ViewArgs
{
    protected const string Nothing = "无";

    const int SlotCount = 6;

    ScrollView scrollView = null!;
    List<T> entries = [];

    protected T? Chosen { get; private set; }

    protected abstract List<T> ReadAll();
    protected abstract string NameOf(T entry);
    protected abstract bool IsDamaged(T entry);
    protected abstract bool TryDelete(T entry);

    /// <summary>In Unix seconds.</summary>
    protected abstract int SaveTimeOf(T entry);

    /// <summary>Shows in the window what stands there, if anything does.</summary>
    protected abstract void ShowInSlot(SceneObject slot, T? entry);
    protected abstract void ShowDetails(T? entry);
    protected abstract void OpenForm();
    protected abstract void GoBack();

    protected static void Tell(string tip) => TipsManager.GetInstance().AddTips(tip);

    protected string DateOf(T? entry) => entry is null || SaveTimeOf(entry) == 0
        ? Nothing
        : $"{DateTimeUtils.TimestampToLocalDateTime(SaveTimeOf(entry)):yyyy-MM-dd HH:mm:ss}";

    protected override void OnInitDone()
    {
        scrollView = Find<ScrollView>("ScrollView");
        scrollView.onItemUpdate = FillSlot;
        scrollView.onItemSelectedUpdate = (slot, _, isSelected) => slot.Find("Selected")!.Active = isSelected;
        scrollView.onSelectChange = (index, isSelected) => Choose(isSelected ? entries[index] : null);
        scrollView.clickSelectEnable = OnSlotClicked;
    }

    protected override void OnAppearStart()
    {
        Reload();
        AddObserver(ArchiveTransfer.NOTI_ARCHIVE_REPLACED, Reload);
    }

    protected internal override void OnEscape() => GoBack();

    protected void Append(T entry)
    {
        entries.Add(entry);
        Refresh(entries.Count - 1);
    }

    protected void AskToDelete(T entry, string question) =>
        TipsManager.GetInstance().Confirm(question, () => Delete(entry), yes: "删除");

    void Delete(T entry)
    {
        if (state != VState.appeared) return;
        if (!TryDelete(entry)) Tell("删除失败，请稍后重试");
        entries = ReadLatest();
        Refresh(ScrollView.None);
    }

    /// <summary>Whoever comes back mostly wants what he played last; of two from the same second, the newer.</summary>
    void Reload(params object?[] args)
    {
        entries = ReadLatest();
        var chosen = entries.Contains(Chosen!) ? Chosen : entries.OrderBy(SaveTimeOf).LastOrDefault();
        Refresh(entries.IndexOf(chosen!));
    }

    /// <summary>Each keeps its place among the others, however often they are played.</summary>
    List<T> ReadLatest()
    {
        var all = ReadAll();
        var latest = all.OrderBy(SaveTimeOf).TakeLast(SlotCount).ToHashSet();
        return all.FindAll(latest.Contains);
    }

    void Refresh(int chosenIndex)
    {
        scrollView.New(SlotCount, resetContentPos: false);
        if (entries.ElementAtOrDefault(chosenIndex) is not null) scrollView.SelectSet(chosenIndex, true);
    }

    void FillSlot(SceneObject slot, int index)
    {
        if (index == ScrollView.None) return;
        var entry = entries.ElementAtOrDefault(index);
        slot.Name = $"Slot{index + 1}";
        slot.Find("AddImage")!.Active = entry is null;
        slot.Find("Damaged")!.Active = entry is not null && IsDamaged(entry);
        slot.Find("Caption")!.Get<Label>()!.Text = entry is null ? "" : NameOf(entry);
        ShowInSlot(slot, entry);
    }

    /// <summary>An empty window cannot be chosen, so the choice stays where it was.</summary>
    bool OnSlotClicked(int index)
    {
        if (index >= entries.Count) OpenForm();
        return index < entries.Count;
    }

    void Choose(T? entry)
    {
        Chosen = entry;
        ShowDetails(entry);
        GraphicGray.Gray(Find("[CLK]BtnPlay"), entry is null);
    }
}
