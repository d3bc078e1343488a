using Engine.Interface;
using Engine.Scene;
using Vesk.Utils.Components;
using static Vesk.Utils.Components.ScrollView;

namespace Thornveil.Gallery;

/// <summary>A list with a button for everything that it can do. What it tells its owner goes to the log.</summary>
sealed class ScrollViewTester : Behaviour
{
    const float BreakSpace = 40, GlideSeconds = 1.5f;

    List<string> dataList = Rows("");
    int insertCounter;

    ScrollView List => field ??= Object.GetInChildren<ScrollView>()!;
    int Count => dataList.Count;

    (string Name, Action Act)[] Buttons =>
    [
        ("New", Renew),
        ("Insert_0", () => Insert(0, 1)),
        ("Insert_1", () => Insert(Count / 2, 2)),
        ("Insert_2", () => Insert(Count, 1)),
        ("Remove_0", () => Remove(0, 1)),
        ("Remove_1", () => Remove(Count / 2, 2)),
        ("Remove_2", () => Remove(Count - 1, 1)),
        ("Swap_0", () => SwapFirstWith(1)),
        ("Swap_1", () => SwapFirstWith(Count - 1)),
        ("Move", () => List.MoveToIndex(0)),
        ("TweenMove", () => List.MoveToIndex(Count - 1, GlideSeconds)),
        ("Move2", () => List.scrollRect.NormalizedPosition = Vector2.UnitY),
        ("TweenMove2", () => List.MoveToScrollValue(0, GlideSeconds)),
        ("SelectionMode_Disable", () => List.SetSelectionMode(SelectionMode.Disable)),
        ("SelectionMode_Single", () => List.SetSelectionMode(SelectionMode.Single)),
        ("SelectionMode_Multi", () => AllowMany(limit: 5)),
        ("SelectionOne", () => List.SelectSet(0, !List.SelectGet(0))),
        ("SelectionNull", List.SelectClear),
        ("SelectionAll", SelectAll),
        ("SelectionInvert", () => List.selectionInvert = !List.selectionInvert),
        ("UpdateData", RewriteFirst),
    ];

    protected override void OnStart()
    {
        List.onItemUpdate = Fill;
        List.onItemIndexChange = (cell, index) =>
        {
            ShowIndex(cell, index);
            Log.Info($"OnItemIndexChange:index={index},data={dataList[index]}");
        };
        List.onItemClick = (child, index) => Log.Info($"OnItemClick:index={index},data={dataList[index]} go={child.Name}");
        List.onItemSelectedUpdate = (cell, index, selected) =>
        {
            cell.Find("ImageSelected")!.Active = selected;
            Log.Info($"OnItemSelectedChange:index={index} selected={selected}");
        };
        List.onSelectChange = (_, _) => Log.Info($"OnSelectChange:{string.Concat(List.SelectedIndexs)}");
        List.SetOnContentExceed(ShowEither("Text_Top", "Text_Bottom"));
        List.SetOnContentBreak(ShowEither("Text_Refresh_0", "Text_Refresh_1"), BreakSpace);
        List.New(Count);

        var template = Object.Find("Buttons/Button")!;
        foreach (var (name, act) in Buttons)
        {
            var button = template.Instantiate(template.Parent);
            button.Name = $"Button_{name}";
            button.GetInChildren<Label>()!.Text = name;
            button.Add<Button>().Clicked += act;
        }
        template.Active = false;
    }

    static List<string> Rows(string prefix) => [.. Enumerable.Range(0, 20).Select(row => $"{prefix}{row}")];

    static void ShowIndex(SceneObject cell, int index)
    {
        cell.Name = $"{index}";
        cell.Find("TextIndex")!.Get<Label>()!.Text = $"id:{index}";
    }

    void Fill(SceneObject cell, int index)
    {
        ShowIndex(cell, index);
        cell.Find("TextValue")!.Get<Label>()!.Text = dataList.ElementAtOrDefault(index);
    }

    Vesk.Utils.Delegates.D_BoolBool ShowEither(string first, string second) => (showsFirst, showsSecond) =>
    {
        Object.Find(first)!.Active = showsFirst;
        Object.Find(second)!.Active = showsSecond;
    };

    void Renew()
    {
        dataList = Rows("n");
        List.New(Count, resetContentPos: false);
    }

    void Insert(int index, int count)
    {
        for (int i = 0; i < count; i++) dataList.Insert(index + i, $"Insert{insertCounter++}");
        List.Insert(index, count);
    }

    void Remove(int index, int count)
    {
        if (index < 0 || index + count > Count)
        {
            Log.Info("元素数量不足，Remove无效！");
            return;
        }
        dataList.RemoveRange(index, count);
        List.Remove(index, count);
    }

    void SwapFirstWith(int other)
    {
        if (Count < 2) return;
        (dataList[0], dataList[other]) = (dataList[other], dataList[0]);
        List.Swap(0, other);
    }

    void AllowMany(int limit)
    {
        List.SetSelectionMode(SelectionMode.Multi);
        List.selectionMultiMax = limit;
    }

    void SelectAll()
    {
        AllowMany(NoLimit);
        List.SelectAll();
    }

    void RewriteFirst()
    {
        if (Count == 0) return;
        dataList[0] = "n_d_0";
        List.UpdateData(0);
    }
}
