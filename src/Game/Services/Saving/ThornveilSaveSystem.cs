using Engine.Hosting;
using Engine.Storage;
using Engine.Time;
using Thornveil.Network;
using Stopwatch = System.Diagnostics.Stopwatch;

namespace ThornveilWorldSystem;

/// <summary>
/// Saves the world and the character while the game goes on. The cells are copied a batch a frame. One more frame takes
/// everything else, and the cells that have changed meanwhile, so the save shows the game as it is in that frame. Then a
/// worker thread writes the files and puts them in place: no frame waits for the disk. A character alone is written at once.
/// </summary>
[In<InitializationGroup>(Place.Last), After<TileInitializationSystemGroup>]
public sealed partial class ThornveilSaveSystem : EntitySystem
{
    public const double SAVE_FRAME_BUDGET_SECONDS = 0.006;
    public const int MIN_SAVE_TILE_BATCH = 8192, MAX_SAVE_TILE_BATCH = 131072;

    readonly CellSnapshot cells = new();

    SaveTransaction? transaction;
    Task? committing;
    int nextBatch;

    public event Action? onGameSaveBegin;

    /// <summary>Every file is closed by now. It comes after a failure too: see <see cref="LastSaveSucceeded"/>.</summary>
    public event Action? onGameSaveEnd;

    /// <summary>The share of the cells that is taken.</summary>
    public event Action<float>? onProgressChange;

    public bool IsSaving => transaction is not null;

    /// <summary>The running save is the last: the world has stood still since it began.</summary>
    public bool IsLastSave { get => IsSaving && field; private set; }

    /// <summary>Not at the title, nor while the units of a world that is being entered are held back.</summary>
    public bool CanSave => !IsSaving && WorldCtrl.Instance.IsWorldReady && WorldEntryWarmupGate.UnitCreationAllowed;

    /// <summary>After a failure the save before it is kept, and the player has been told.</summary>
    public bool LastSaveSucceeded { get; private set; }

    /// <summary>The index of the first cell that the running save has not taken yet.</summary>
    public int Cursor => IsSaving ? cells.Count : 0;

    /// <summary>
    /// False when it is refused, or fails before it has begun. A room's world that is not this device's is left
    /// out: then only the character is saved, and the end comes inside this call.
    /// </summary>
    /// <param name="isLast">
    /// The world is about to be left, and stands still. The save waits for nobody who is joining, and takes all of it in this
    /// call: perhaps no frame follows, and the worker needs none. A last save that is already running is enough.
    /// </param>
    public bool SaveGame(bool isLast = false)
    {
        if (isLast && IsLastSave) return true;
        if (!CanSave) return false;
        if (!isLast && NetGameManager.Instance?.ShouldDeferHostWorldSave() == true)
        {
            Debug.LogWarning("[ThornveilSaveSystem] 联机握手/WorldInit 进行中，跳过本次 SaveGame");
            return false;
        }
        if (isLast && NetGameBootstrap.Room is { } room)
        {
            BuryTheDead();
            room.Subject<Farewells>().Settle();
        }
        bool hasBegun = Attempt(WorldCtrl.Instance.IsLeftOutOfSaves ? SaveCharacterAlone : BeginWorld);
        IsLastSave = isLast;
        while (IsLastSave && committing is null) Attempt(() => Advance(waitForDisk: false));
        return hasBegun;
    }

    /// <summary>The four files of the local character, in this call. False when it is refused or fails.</summary>
    public bool SavePlayer() => CanSave && Attempt(SaveCharacterAlone);

    /// <summary>Does the rest of a running save in this call, because the world is about to go. False if that failed.</summary>
    public bool FinishNow()
    {
        while (IsSaving)
            if (!Attempt(() => Advance(waitForDisk: true))) return false;
        return true;
    }

    /// <summary>
    /// Goes through the work of a save and throws the bytes away. Behind the loading view nobody feels it, and the first
    /// real save then finds its code compiled and its memory at hand.
    /// </summary>
    public void WarmUp()
    {
        var grid = TileManager.Instance.Grid;
        if (IsSaving) return;
        cells.Begin(grid);
        cells.Take(grid.Count);
        SmallWorldFiles([.. cells.End(), grid[0], .. cells.SpecialCells.Take(1).Select(special => grid[special.Index])]);
        CharacterFiles(default);
    }

    /// <summary>Aims at the frame budget, by at most a factor of two at a time.</summary>
    internal static int CalcNextSaveTileBatch(int current, double tookSeconds) =>
        Math.Clamp((int)(current * Math.Clamp(SAVE_FRAME_BUDGET_SECONDS / tookSeconds, 0.5, 2)),
            MIN_SAVE_TILE_BATCH, MAX_SAVE_TILE_BATCH);

    protected override void OnCreate()
    {
        Enabled = false;
        App.Quitting += OnQuitting;
    }

    protected override void OnUpdate() => Attempt(() => Advance(waitForDisk: Clock.IsScripted));

    protected override void OnDestroy() => App.Quitting -= OnQuitting;

    void OnQuitting() => FinishNow();

    void BeginWorld()
    {
        transaction = new(WorldCtrl.Instance.WorldInfo.worldName);
        cells.Begin(TileManager.Instance.Grid);
        nextBatch = MIN_SAVE_TILE_BATCH;
        Enabled = true;
        NetGameManager.Instance?.NoteSaveHasBegun();
        onGameSaveBegin?.Invoke();
    }

    void SaveCharacterAlone()
    {
        BuryTheDead();
        transaction = new(worldName: null);
        AddCharacter(transaction);
        transaction.Commit();
        End(succeeded: true);
    }

    void Advance(bool waitForDisk)
    {
        if (committing is not null)
        {
            if (!waitForDisk && !committing.IsCompleted) return;
            committing.GetAwaiter().GetResult();
            End(succeeded: true);
        }
        else if (cells.Grid != TileManager.Current?.Grid) throw new IOException("世界在存档写完之前已关闭");
        else if (cells.Remaining > 0) TakeBatch();
        else
        {
            BuryTheDead();
            AddWorld(transaction!);
            AddCharacter(transaction!);
            committing = Task.Run(transaction!.Commit);
        }
    }

    /// <summary>
    /// A character who is saved dead comes back alive, so his death must have been paid for by then. But in a host's world
    /// nobody would find a grave of which the host cannot hear: there he keeps his things.
    /// </summary>
    internal void BuryTheDead()
    {
        bool isHostDeaf = NetGameManager.HasAuthority || ThornveilNetworkSession.Instance.IsReconnectWaitActive;
        if (WorldCtrl.Instance.IsLeftOutOfSaves && isHostDeaf) return;
        PlayerDeathTombstoneUtil.CreateDeathTombstoneNow(Entities, UnitManager.Instance.GetLocalPlayer());
    }

    void TakeBatch()
    {
        long start = Stopwatch.GetTimestamp();
        cells.Take(nextBatch);
        nextBatch = CalcNextSaveTileBatch(nextBatch, Clock.IsScripted ? 0 : Stopwatch.GetElapsedTime(start).TotalSeconds);
        onProgressChange?.Invoke((float)cells.Count / cells.Grid.Count);
    }

    /// <summary>Whatever goes wrong ends the save: one that stayed stuck would keep all later ones from starting.</summary>
    bool Attempt(Action step)
    {
        try
        {
            step();
            return true;
        }
        catch (Exception e) when (SafeFile.IsFailure(e) || Log.Survives(e, this))
        {
            Debug.LogError($"[ThornveilSaveSystem] 存档失败: {e.Message}");
            string reason = e switch
            {
                _ when !DataFolder.IsInPlace => "：找不到数据文件夹",
                _ when SafeFile.IsDiskFull(e) => "：磁盘已满",
                UnauthorizedAccessException => "：存档文件夹无法写入",
                _ => "",
            };
            TipsManager.GetInstance().AddTips($"存档失败{reason}，上一次的存档仍然保留", TipsManager.TipsType.Warning);
            End(succeeded: false);
            return false;
        }
    }

    void End(bool succeeded)
    {
        transaction?.Dispose();
        transaction = null;
        committing = null;
        Enabled = false;
        LastSaveSucceeded = succeeded;
        onGameSaveEnd?.Invoke();
    }
}
