using Engine.Interface;
using Engine.Scene;
using Vesk.Utils.Components;

namespace Thornveil;

/// <summary>
/// A tile that makes one thing out of two. The player chooses which of its two places he fills, and then clicks something in the
/// bag; or he drags it there.
/// </summary>
public abstract class WorkplacePanel<TContainer> : ContainerPanel<TContainer> where TContainer : OpenContainer
{
    static readonly string[] Places = ["PivotR/srcItem", "PivotR/storeFuelItem"];

    /// <summary>The place that the player is about to fill.</summary>
    protected int? ChosenPlace { get; set; }

    protected abstract void TakeBack(int place);

    protected abstract void TakeProduct();

    protected override void OnInitDone() =>
        EventTriggerListener.Get(Find("PivotR/outputItem/BgImage")).onClick = _ => TakeProduct();

    protected override void OnCLK(SceneObject target)
    {
        HidePopups();
        switch (target.Name)
        {
            case "[CLK]input": Choose(0); break;
            case "[CLK]burn": Choose(1); break;
            case "[CLK]getInput": TakeBack(0); break;
            case "[CLK]getFuel": TakeBack(1); break;
        }
    }

    protected override void OnInventoryItemDropped(InventoryUIItem slot, Vector2 screenPoint)
    {
        int place = Array.FindIndex(Places, node => Find(node).Box().ContainsScreenPoint(screenPoint));
        if (place < 0) return;
        ChosenPlace = place;
        OnClickInventorySlot(slot);
    }

    protected void Choose(int place)
    {
        ChosenPlace = place;
        Hud?.ShowInventory();
    }
}
