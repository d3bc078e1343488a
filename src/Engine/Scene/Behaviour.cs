using System.Collections;

namespace Engine.Scene;

/// <summary>
/// Something an object does. All hooks but the last two come in the order listed here, the first once the object is active.
/// Its <em>settings</em> are its public fields and properties that can be written: templates set them, and a copy gets them,
/// with references into the copied tree leading to the copies.
/// </summary>
public abstract class Behaviour : SceneThing
{
    bool isCreated, isEnded;

    public SceneObject Object { get; internal set; } = null!;

    public bool Enabled
    {
        get;
        set
        {
            if (field == value) return;
            field = value;
            Object?.MarkChanged();
            Refresh();
        }
    } = true;

    /// <summary>Enabled, and on an object that is active in the hierarchy.</summary>
    public bool IsRunning { get; private set; }

    /// <summary>The schedule's note of the lists it is in.</summary>
    internal Turns Enlisted { get; set; }

    /// <summary>Counts the times its routines were all stopped; a routine of an earlier count is over.</summary>
    internal int RoutineEra { get; private set; }

    /// <summary>
    /// The first step runs inside this call. It ends at the latest when its object is deactivated or destroyed.
    /// </summary>
    public Routine StartRoutine(IEnumerator steps) => Routine.Start(this, steps);

    public void StopAllRoutines() => RoutineEra++;

    protected virtual void OnCreate() { }
    protected virtual void OnEnable() { }

    /// <summary>Once, before its first update.</summary>
    protected internal virtual void OnStart() { }
    protected internal virtual void OnUpdate() { }
    protected internal virtual void OnLateUpdate() { }
    protected virtual void OnDisable() { }
    protected virtual void OnDestroy() { }

    /// <summary>The object's local position, rotation, scale or parent has changed; called on inactive objects too.</summary>
    protected internal virtual void OnMoved() { }

    /// <summary>On a fresh copy, once all settings of its tree are copied: the place to take over anything else.</summary>
    protected internal virtual void OnCopied(Behaviour original) { }

    /// <summary>Runs the hooks that bring it in line with its switches.</summary>
    internal void Refresh()
    {
        if (Object is null) return;
        if (!Object.ActiveInHierarchy) StopAllRoutines();
        else if (!isCreated && !isEnded)
        {
            isCreated = true;
            Guarded(static self => self.OnCreate());
        }

        bool shouldRun = Enabled && Object.ActiveInHierarchy && !isEnded;
        if (IsRunning == shouldRun) return;
        IsRunning = shouldRun;
        if (shouldRun) SceneTree.Schedule.Enlist(this);
        Guarded(shouldRun ? static self => self.OnEnable() : static self => self.OnDisable());
    }

    /// <summary>The last hooks; the tree around it still stands.</summary>
    internal void End()
    {
        if (isEnded) return;
        isEnded = true;
        Refresh();
        if (isCreated) Guarded(static self => self.OnDestroy());
        StopAllRoutines();
    }

    internal void Guarded(Action<Behaviour> hook)
    {
        try { hook(this); }
        catch (Exception e) when (Log.Survives(e, this)) { }
    }

    private protected override void TearDown()
    {
        End();
        Object.Forget(this);
    }
}

/// <summary>A setting of a behaviour that copies leave out, because it only restates others.</summary>
[AttributeUsage(AttributeTargets.Property | AttributeTargets.Field)]
public sealed class NotCopiedAttribute : Attribute;
