using Engine.Resources;

namespace Vesk.Framework;

// The collection pass lets go of what is only cached. It waits for a moment in which no view moves, since it may take a while.
public sealed partial class Facade
{
    const int gcTimerInterval = 10_000;

    /// <summary>After this many ticks without a pass one is forced, even while a view moves.</summary>
    const int MaxSkippedTicks = 30;

    System.Threading.Timer? gcTimer;

    // Shared with the timer's thread without a lock: a stale read only moves a pass by one tick.
    volatile int gcJumpCount, dirty, cpuBusy;
    volatile bool doGCNextFrame;

    /// <summary>Runs the pass now, or asks for one at the next calm tick.</summary>
    public void GC(bool immediate = false)
    {
        if (immediate) DoGC();
        else dirty++;
    }

    /// <summary>A view begins to move.</summary>
    public void CPUBusyAdd() => cpuBusy++;

    public void CPUBusySub() => cpuBusy--;

    internal void OnThreadingTimer()
    {
        bool isDue = dirty > 0 && cpuBusy == 0;
        if (!isDue) gcJumpCount++;
        if (isDue || gcJumpCount == MaxSkippedTicks) doGCNextFrame = true;
    }

    void InitGC()
    {
        gcTimer = new(_ => OnThreadingTimer(), null, gcTimerInterval, gcTimerInterval);
        MonoLinker.Instance.AddUpdate(GCUpdate);
    }

    void FinalizeGC()
    {
        if (MonoLinker.HasInstance) MonoLinker.Instance.RemoveUpdate(GCUpdate);
        gcTimer?.Dispose();
    }

    void GCUpdate()
    {
        if (!doGCNextFrame) return;
        DoGC();
        doGCNextFrame = false;
    }

    void DoGC()
    {
        gcJumpCount = 0;
        dirty = 0;
        ViewCore.OnGC();
        foreach (var manager in managers.Values) manager.OnGC();
        Assets.UnloadUnused();
    }
}
