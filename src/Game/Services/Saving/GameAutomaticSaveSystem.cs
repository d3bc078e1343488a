using Thornveil.Network;

namespace ThornveilWorldSystem;

/// <summary>Saves at the interval of the settings. It counts played time only, and every save begins a new interval.</summary>
[In<BookkeepingGroup>]
public sealed class GameAutomaticSaveSystem : EntitySystem
{
    const float RetrySeconds = 5;

    float interval;
    bool isUrgent;

    /// <summary>Seconds until the next save.</summary>
    public float SaveInterval { get; private set; }

    ThornveilSaveSystem SaveSystem => World.GetSystem<ThornveilSaveSystem>();

    /// <summary>
    /// 0 or less switches it off. What was played since the last save still counts, because the settings set this whenever they
    /// close, and many players open them for every pause.
    /// </summary>
    public void SetAutomaticTime(float seconds)
    {
        SaveInterval += seconds - interval;
        interval = seconds;
        Enabled = seconds > 0 || isUrgent;
    }

    /// <summary>As soon as a new save can begin, even with the interval off: a running one may be too far along.</summary>
    public void SaveSoon()
    {
        isUrgent = true;
        Enabled = true;
    }

    protected override void OnCreate()
    {
        Enabled = false;
        SaveSystem.onGameSaveBegin += () => Debug.Log("开始存档");
        SaveSystem.onGameSaveEnd += OnGameSaveEnd;
    }

    protected override void OnUpdate()
    {
        if (isUrgent)
        {
            TrySaveUrgently();
            return;
        }

        SaveInterval -= Time.Delta;
        if (SaveInterval > 0) return;

        // Holds only if no save comes of it: the end of a save sets the full interval.
        SaveInterval = RetrySeconds;
        if (NetGameManager.Instance?.ShouldDeferHostWorldSave() == true)
            Debug.Log("[GameAutomaticSaveSystem] 联机握手/WorldInit 进行中，推迟自动存档");
        else Facade.Instance.SendCommand(CtrlName.WorldCtrl, WorldCtrl.SAVE_WORLD);
    }

    void TrySaveUrgently()
    {
        if (!SaveSystem.CanSave || NetGameManager.Instance?.ShouldDeferHostWorldSave() == true) return;
        isUrgent = false;
        Enabled = interval > 0;
        Facade.Instance.SendCommand(CtrlName.WorldCtrl, WorldCtrl.SAVE_WORLD);
    }

    void OnGameSaveEnd()
    {
        Debug.Log("存档结束");
        SaveInterval = interval;
    }
}
