using Engine.Hosting;
using Thornveil.Network;
using ThornveilPlayerSystem;
using ThornveilWorldSystem;

namespace Thornveil;

/// <summary>The life of a world from entry to exit. Senders reach it by its commands; it lasts for the whole run.</summary>
public sealed partial class WorldCtrl : ControllerBase
{
    /// <summary>Builds the grid, then loads or generates the world that was set.</summary>
    public const int INIT_WORLD_BEGIN = 0;

    /// <summary>Sent by whoever has filled the grid.</summary>
    public const int INIT_WORLD_COMPLETE = 1;

    /// <summary>Takes a <see cref="Thornveil.WorldInfo"/>.</summary>
    public const int SET_WORLD = 2;

    public const int SAVE_WORLD = 4;

    /// <summary>Saves, then generates the next world under the same name.</summary>
    public const int CHANGE_WORLD = 6;

    /// <summary>Back to the title. It waits for a running save, but starts none.</summary>
    public const int DESTROY_WORLD = 8;

    /// <summary>A fault in any of them would keep the loading view up for ever.</summary>
    static readonly string[] worldMakers =
    [
        nameof(WorldCtrl), nameof(WorldInitTileSystem), nameof(WorldGenerateTileSystem), nameof(ThornveilLoadSystem),
        ViewName.PanelLoading,
    ];

    OnlineMapBootstrapMode enteredAs;

    /// <summary>What fills the grid that is being built.</summary>
    Action? fillGrid;

    public static WorldCtrl Instance => Facade.Instance.GetOrCreateController<WorldCtrl>();

    public WorldInfo WorldInfo { get => CurrentWorld.Instance.WorldInfo; set => CurrentWorld.Instance.WorldInfo = value; }

    /// <summary>The grid holds the whole world, so that it can be played and saved.</summary>
    public bool IsWorldReady { get => field && TileManager.Current is { IsGridReady: true }; private set; }

    /// <summary>It may be written into this device's archive. A host's world never may, even after the room is lost.</summary>
    public bool IsOwnWorld => WorldInfo.worldName != "" && !IsLeftOutOfSaves;

    /// <summary>Only a room's world ever is. Any other that cannot be written makes the save fail.</summary>
    public bool IsLeftOutOfSaves => !NetGameManager.HasAuthority || enteredAs == OnlineMapBootstrapMode.ClientLoad
        || (enteredAs == OnlineMapBootstrapMode.HostLoad && WorldInfo.worldName == "");

    /// <summary>Nobody has entered it yet.</summary>
    bool IsNewWorld => WorldInfo.worldTime <= 0 && !ThornveilLoadSystem.HasBeenPlayed(WorldInfo.worldName);

    static ThornveilSaveSystem SaveSystem => System<ThornveilSaveSystem>();
    static WorldGenerateTileSystem Generator => System<WorldGenerateTileSystem>();

    /// <summary>A guest takes over the host's description; unlike <see cref="SET_WORLD"/> it leaves the clock alone.</summary>
    public void ApplyWorldInfoPatch(WorldInfo info) => WorldInfo = info;

    public override object? ExecuteCommand(int cmdId, object?[] cmdArgs)
    {
        switch (cmdId)
        {
            case INIT_WORLD_BEGIN: BuildGrid(then: FillByMode); break;
            case INIT_WORLD_COMPLETE: StartPlaying(); break;
            case SET_WORLD: SetWorld((WorldInfo)cmdArgs[0]!); break;
            case SAVE_WORLD: SaveSystem.SaveGame(); break;
            case CHANGE_WORLD: ChangeWorld(); break;
            case DESTROY_WORLD: Leave(); break;
        }
        return null;
    }

    protected override void OnCreate()
    {
        cache = true;
        World.Default?.FindSystem<WorldInitTileSystem>()?.onCompleted += OnWorldTileInitComplete;
        World.Default?.FindSystem<ThornveilLoadSystem>()?.onFailed += FailEntry;
        World.Default?.FindSystem<ThornveilSaveSystem>()?.onGameSaveEnd += OnGameSaveEnd;
        Log.Survived += OnFault;
    }

    protected override void OnDestroy()
    {
        Log.Survived -= OnFault;
        WorldEntryWarmupGate.End();
        NetGameBootstrap.StopGameNetworkLayer();
        base.OnDestroy();
    }

    static T System<T>() where T : EntitySystem => World.Default!.GetSystem<T>();

    void SetWorld(WorldInfo info)
    {
        // The current cells are not those of the world named here, and must not be saved under its name.
        EndWorld();
        WorldInfo = info;
        System<WorldTimeSystem>().SetWorldTimeByWorldInfo(info.worldTime);
        NetGameBootstrap.GoOfflineUnlessInARoom();
    }

    void BuildGrid(Action then)
    {
        try
        {
            EndWorld();
            fillGrid = then;
            System<WorldInitTileSystem>().InitWorld();
        }
        catch (Exception e) when (Log.Survives(e, this)) { }
    }

    void OnWorldTileInitComplete()
    {
        var fill = fillGrid;
        fillGrid = null;
        fill?.Invoke();
    }

    void FillByMode()
    {
        SaveDamage.BeginEntry();
        enteredAs = MultiplayerWorldEnterHelper.CurrentMapBootstrapMode;
        switch (enteredAs)
        {
            case OnlineMapBootstrapMode.ClientLoad:
                Debug.Log("[WorldCtrl] 联机非房主：不执行程序化 GenWorld；全空占位地形，权威地图仅由房主 H2P_WorldInit 写入");
                Generator.PrepareNetworkClientEmptyWorldFromHostRelay();
                break;
            case var _ when !ThornveilLoadSystem.TryRecover(WorldInfo.worldName):
                FailEntry(SaveTransaction.Broken);
                break;
            case OnlineMapBootstrapMode.HostLoad:
                Debug.Log($"[WorldCtrl] 当前是联机房主：读取本地世界存档 worldName={WorldInfo.worldName}");
                if (IsNewWorld) Generate();
                else LoadOrGenerate(WorldInfo.worldName);
                break;
            case OnlineMapBootstrapMode.None when !IsNewWorld:
                Debug.Log("[WorldCtrl] 当前是单机：读取自己的地图存档");
                LoadOrGenerate(WorldInfo.worldName);
                break;
            default:
                Debug.Log("[WorldCtrl] 当前是单机：地图生成");
                Generate();
                break;
        }
        MultiplayerWorldEnterHelper.ClearMapBootstrapMode();
    }

    void Generate()
    {
        // Read once more only to note it if the record, and with it the seed, was damaged.
        if (ThornveilLoadSystem.WorldExists(WorldInfo.worldName)) ThornveilLoadSystem.LoadWorldSav(WorldInfo.worldName);
        Generator.GenWorld();
    }

    void LoadOrGenerate(string worldName)
    {
        if (ThornveilLoadSystem.HasBeenPlayed(worldName)) System<ThornveilLoadSystem>().LoadWorld(worldName);
        else
        {
            Debug.LogWarning($"[WorldCtrl] 世界「{worldName}」存档不完整，改用 GenWorld（seed={WorldInfo.seed}）；联机房主请在创建房间前选择完整存档");
            ThornveilLoadSystem.LogMissingWorldSaveFiles(worldName);
            Generator.GenWorld();
        }
    }

    void StartPlaying()
    {
        WeatherApi.SeedFromWorld(WorldInfo.seed);
        Ambience.Resume();
        System<SimulationGroup>().Enabled = true;
        var player = System<PlayerDataSystem>();
        player.InitLocalPlayerData(ThornveilLoadSystem.LoadPlayer($"{player.GetCurCharactorId()}"));
        SaveDamage.KeepOriginals();
        TileManager.Instance.Reset();
        UnitManager.Instance.Reset();
        IsWorldReady = true;
        NetGameBootstrap.NotifyWorldPlayReady();
    }

    void OnFault(object culprit, Exception fault)
    {
        if (!worldMakers.Contains(culprit.GetType().Name)) return;
        MainThread.Post(() => FailEntry(fault is OutOfMemoryException ? "内存不足，关掉些别的程序再来吧" : "程序出错，再试一次吧"));
    }

    void FailEntry(string reason)
    {
        TipsManager.GetInstance().AddTips($"无法进入世界：{reason}", TipsManager.TipsType.Warning);
        Leave();
    }

    void Leave()
    {
        EndWorld();
        InputManager.Instance?.BuildMode = false;
        HideView(ViewName.PanelLoading);
        HideView(ViewName.PanelChangeWorldLoading);
        Ambience.Silence();
        NetGameBootstrap.NotifyWorldLeft();
        ConsoleCtrl.Instance.Clear();
        Main.Instance!.ResetGame();
    }

    /// <summary>The last moment at which the current world can be saved.</summary>
    void EndWorld()
    {
        if (change != ChangeStep.None) AbandonChange();
        SaveSystem.FinishNow();
        IsWorldReady = false;
        fillGrid = null;
    }
}
