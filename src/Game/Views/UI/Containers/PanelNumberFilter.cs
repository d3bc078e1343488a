using Engine.Interface;
using Engine.Scene;
using static Thornveil.ChestGuideStep;

namespace Thornveil;

/// <param name="Confirmed">With the number; it is not called when the picker closes in any other way.</param>
public sealed record NumberFilterArgs(SceneObject Slot, string ItemName, int Most, Action<int> Confirmed, int Least = 1)
    : ViewArgs(nameof(PanelNumberFilter));

/// <summary>Asks beside a slot how many. Its wheel goes round, and begins at all of them.</summary>
public sealed class PanelNumberFilter : ViewBase<NumberFilterArgs>
{
    /// <summary>Held for a few seconds, a button runs through the numbers: it is a long way to half of 250.</summary>
    const float Hurry = 0.12f;

    NumberFilterScrollView wheel = null!;

    public int Number => NumberAt(wheel.CenterIndex);

    protected override void OnInitDone()
    {
        wheel = Find<NumberFilterScrollView>("Box/ScrollView");
        wheel.onItemUpdate = (cell, index) => cell.Get<Label>()!.Text = $"{NumberAt(index)}";
        wheel.onSelectIndexChange = _ =>
            ChestGuideStep.Complete(CHEST_GUIDE_SELECT_INVENTORY_NUMBER, CHEST_GUIDE_SELECT_CHEST_NUMBER);

        CraftMakeButtonUtil.BindHoldRepeat(Find("Box/[CLK]Raise"), wheel.Raise, Hurry);
        CraftMakeButtonUtil.BindHoldRepeat(Find("Box/[CLK]Reduce"), wheel.Reduce, Hurry);

        // Also over the numbers, where the scroll rect would move by a distance and not by a number.
        Find("Box").Add(new WheelListener { onNotches = wheel.Turn });
        wheel.Object.Find("front")!.Add(new WheelListener { onNotches = wheel.Turn });
    }

    protected override void OnAppearStart()
    {
        Find<Label>("Box/TxtItemName").Text = Args.ItemName;
        wheel.Init();
    }

    protected override void OnLateUpdate()
    {
        if (skinActive && Args.Slot.Alive()) ItemDisplay.PlaceBoxBeside(skin, Args.Slot, gap: Vector2.Zero);
    }

    protected override void OnCLK(SceneObject target)
    {
        switch (target.Name)
        {
            case "[CLK]Cancel": HideSelf(); break;
            case "[CLK]OK":
                HideSelf();
                Args.Confirmed(Number);
                ChestGuideStep.Complete(CHEST_GUIDE_SELECT_INVENTORY_NUMBER_OK, CHEST_GUIDE_SELECT_CHEST_NUMBER_OK);
                break;
        }
    }

    /// <summary>The wheel rests at index -1.</summary>
    int NumberAt(int index)
    {
        int choices = Math.Max(1, Args.Most - Args.Least + 1);
        return Args.Least + (int)Scalar.Repeat(index, choices);
    }
}
