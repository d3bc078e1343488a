using Engine.Hosting;
using Engine.Interface;
using Engine.Scene;

namespace Vesk.Framework;

// While a view is on its way in or out it takes no touches and holds the collection pass back; while it is shown it
// may ask for another frame rate. The first two follow from the state, so an interrupted step leaves nothing behind.
public partial class ViewBase
{
    SceneObject? fg;
    int busyCount, cpuBusyCount, fpsAdded;
    bool holdsCollection;

    /// <summary>Blocks all touches until the matching <see cref="BusySub"/>.</summary>
    public void BusyAdd()
    {
        busyCount++;
        RefreshBusy();
    }

    public void BusySub()
    {
        busyCount--;
        RefreshBusy();
    }

    /// <summary>Holds the collection pass back until the matching <see cref="CPUBusySub"/> or the end of the view.</summary>
    public void CPUBusyAdd()
    {
        cpuBusyCount++;
        if (HasFacade) facade.CPUBusyAdd();
    }

    public void CPUBusySub()
    {
        cpuBusyCount--;
        if (HasFacade) facade.CPUBusySub();
    }

    public void CPUBusyClear()
    {
        while (cpuBusyCount > 0) CPUBusySub();
        holdsCollection = false;
    }

    void HoldCollection(bool holds)
    {
        if (holds == holdsCollection) return;
        holdsCollection = holds;
        if (holds) CPUBusyAdd();
        else CPUBusySub();
    }

    void RefreshBusy()
    {
        bool isMoving = state is VState.initing or VState.appearing or VState.disappearing;
        HoldCollection(isMoving);
        fg ??= AddCover("MaskClickImage").Add<TouchArea>().Object;
        fg.Active = isMoving || isPreiniting || isPostiniting || busyCount > 0;
        fg.SiblingIndex = int.MaxValue;
    }

    /// <summary>A child as large as the canvas.</summary>
    internal SceneObject AddCover(string name) =>
        new SceneObject(name, Object) { Layer = Canvas.OrdinaryLayer }.Box().Stretch().Object;

    // The change is relative, so that views which come and go in any order leave the rate as they found it.
    void ApplyFrameRate()
    {
        UndoFrameRate();
        if (attri.fps == 0) return;
        fpsAdded = attri.fps - App.TargetFrameRate;
        App.TargetFrameRate = attri.fps;
    }

    void UndoFrameRate()
    {
        App.TargetFrameRate -= fpsAdded;
        fpsAdded = 0;
    }
}
