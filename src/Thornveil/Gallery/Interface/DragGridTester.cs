using Engine.Interface;
using Engine.Scene;
using Vesk.Utils.Components;

namespace Thornveil.Gallery;

/// <summary>A grid with buttons that add and remove numbered items. What it tells its owner goes to the log.</summary>
sealed class DragGridTester : Behaviour
{
    const float CellSize = 200, Speed = 800;

    int addCounter;

    DragGrid Grid => field ??= Object.GetInChildren<DragGrid>()!;
    SceneObject OriginalItem => Object.Find("Item")!;

    public void Add()
    {
        var item = OriginalItem.Instantiate(Object);
        item.Name = item.Find("Text")!.Get<Label>()!.Text = $"{addCounter}";
        item.Active = true;
        if (Grid.Add(addCounter, item, item.Name, tweenSpeed: Speed)) addCounter++;
        else item.Destroy();
    }

    protected override void OnCreate()
    {
        Grid.onSwapItem = (one, other) => Tell($"交换,{one} {other}");
        Grid.onAddItem = index => Tell($"添加,{index}");
        Grid.onRemoveItem = (_, index) => Tell($"移除,{index}");
        Grid.onItemClick = index => Log.Info($"第{index}位置被点击,该位置的数据为{Grid.GetItemData(index)}");
        Grid.Init(CellSize, CellSize);
        Object.Find("Add")!.Add<Button>().Clicked += Add;
        Object.Find("Remove")!.Add<Button>().Clicked += Remove;
    }

    void Remove()
    {
        if (Grid.RemoveByData($"{addCounter - 1}", destroyItem: true, evt: true, OriginalItem.Position.AsVector2(), Speed))
            addCounter--;
    }

    void Tell(string what) => Log.Info($"{what}\n{string.Join(',', Grid.GetItemDatas())}");
}
