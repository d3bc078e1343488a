using Engine.Hosting;
using Engine.Time;

namespace Thornveil;

/// <summary>Where a service keeps its data between runs. No call throws; failures are logged.</summary>
public interface IAccountFile<TData>
{
    /// <summary>Null when there is nothing to read.</summary>
    TData? Read();

    /// <summary>Takes the data as it is now, and writes it on another thread, after all earlier writes.</summary>
    void Write(TData data);

    void WaitForDisk();
}

/// <summary>
/// Progress that all characters and worlds share. A run of changes is written once, a moment after the first of them, and at
/// the latest when the program pauses or ends.
/// </summary>
public abstract class AccountService<TSelf, TData> : MonoSingle<TSelf>
    where TSelf : AccountService<TSelf, TData>, new()
    where TData : class, new()
{
    public const float SaveDebounceSeconds = 1.5f;

    IAccountFile<TData>? file;

    /// <summary>Null while nothing waits to be written.</summary>
    double? nextSaveTime;

    protected static long UnixSeconds => DateTimeOffset.UtcNow.ToUnixTimeSeconds();

    /// <summary>Replaces its progress, saved or not, with the file's, and writes there from now on.</summary>
    public void Open(IAccountFile<TData> accountFile)
    {
        file?.WaitForDisk();
        file = accountFile;
        nextSaveTime = null;
        Restore(accountFile.Read() ?? new());
    }

    public void RequestSave() => nextSaveTime ??= Clock.Real + SaveDebounceSeconds;

    public void FlushSave()
    {
        if (nextSaveTime is not null) BeginSave();
        file?.WaitForDisk();
    }

    /// <summary>The frame does not wait for the disk, unless the run must repeat exactly.</summary>
    protected void BeginSave()
    {
        nextSaveTime = null;
        file?.Write(Capture());
        if (Clock.IsScripted) file?.WaitForDisk();
    }

    protected void WriteSave()
    {
        BeginSave();
        file?.WaitForDisk();
    }

    /// <summary>The claim is written here, but the reward lies in the bag, which only a save of the world keeps.</summary>
    protected void WriteClaim()
    {
        WriteSave();
        Requests.SaveSoon?.Invoke();
    }

    protected abstract TData Capture();

    protected abstract void Restore(TData saved);

    protected override void OnCreate() => App.PauseChanged += OnPauseChanged;

    protected override void OnUpdate()
    {
        if (Clock.Real >= nextSaveTime) BeginSave();
    }

    protected override void OnDestroy()
    {
        App.PauseChanged -= OnPauseChanged;
        FlushSave();
    }

    void OnPauseChanged(bool isPaused)
    {
        if (isPaused) FlushSave();
    }
}
