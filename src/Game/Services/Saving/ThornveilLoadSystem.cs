using Engine.Storage;
using ThornveilTileSystem;
using static Thornveil.SaveConst;

namespace ThornveilWorldSystem;

/// <summary>Reads a saved world into the freshly built grid, a batch of cells a frame, and announces it.</summary>
[In<InitializationGroup>(Place.Last), After<TileInitializationSystemGroup>]
public sealed partial class ThornveilLoadSystem : EntitySystem
{
    public static readonly IReadOnlyList<string> RequiredWorldSaveFilesForLoad =
    [
        worldSavName, blockSavName, extraSavName, miniMapSavName, rootSavName, shapeSavName, extraILSavName, fixSavName,
        fixExtraSavName, birthPosSavName, resurrectionPosSavName, groundHeightSavName, creatureSavName, itemSavName,
    ];

    const int Batches = 30;
    const float SlowFrameSeconds = 0.04f;

    CellReader? cells;

    public event Action<float>? onProgressChange;

    /// <summary>The load has finished, or was refused because there is no save.</summary>
    public event Action? onCompleted;

    /// <summary>The world cannot be entered, for a reason in words for the player. Its save is untouched.</summary>
    public event Action<string>? onFailed;

    public static string GetWorldSaveDirectory(string folderName) => ArchiveFolder.OfWorld(folderName);

    /// <summary>All files are there, whatever their lengths.</summary>
    public static bool IsWorldSaveComplete(string? folderName) =>
        ArchiveFolder.IsValidName(folderName) && !SaveTransaction.IsBroken(folderName)
        && !MissingFilesIn(GetWorldSaveDirectory(folderName)).Any();

    /// <summary>It belongs in the list of worlds, even if its record is lost.</summary>
    public static bool WorldExists(string? folderName) => FilesOf(folderName).Any();

    /// <summary>
    /// The folder holds something that only a save writes. Nothing may be generated over that, even if it is the record alone:
    /// the rest may still be on its way from another device.
    /// </summary>
    public static bool HasBeenPlayed(string? folderName) =>
        FilesOf(folderName).Any(name => name != worldSavName || WorldFiles.IsOfSave(GetWorldSaveDirectory(folderName!)));

    /// <summary>It has a name and a seed so far, and is generated when it is first entered.</summary>
    public static bool IsNew(string? folderName) =>
        WorldExists(folderName) && !HasBeenPlayed(folderName) && LoadWorldSav(folderName!).worldTime == 0;

    /// <summary>Nobody should invite friends into a world of which a part is lost.</summary>
    public static bool CanBeHosted(string? folderName) => IsWorldSaveComplete(folderName) || IsNew(folderName);

    public static void LogMissingWorldSaveFiles(string folderName)
    {
        string folder = Path.Combine(worldFolderPath, folderName);
        if (!ArchiveFolder.IsValidName(folderName) || !Directory.Exists(folder))
            Debug.LogError($"[ThornveilLoadSystem] 世界目录不存在: {folder}");
        else foreach (string file in MissingFilesIn(folder)) Debug.LogError($"[ThornveilLoadSystem] 缺失存档文件: {file}");
    }

    /// <summary>False as long as this one world cannot be trusted.</summary>
    public static bool TryRecover(string worldName) => TryRecoverArchive() && !SaveTransaction.IsBroken(worldName);

    /// <summary>Finishes or undoes a save that was interrupted. While that fails, no world may be trusted.</summary>
    public static bool TryRecoverArchive()
    {
        try
        {
            ArchiveTransfer.Recover();
            SaveTransaction.Recover();
            Directory.CreateDirectory(archivePath);
            return true;
        }
        catch (Exception e) when (SafeFile.IsFailure(e))
        {
            Debug.LogError($"[ThornveilLoadSystem] {SaveTransaction.Broken}: {e.Message}");
            return false;
        }
    }

    public void LoadWorld(string worldName)
    {
        if (HasBeenPlayed(worldName))
        {
            Attempt(() => Begin(worldName));
            return;
        }
        Debug.LogError($"[ThornveilLoadSystem] LoadWorld 中止：世界「{worldName}」分块存档不完整，无法读条");
        LogMissingWorldSaveFiles(worldName);
        onFailed?.Invoke("存档不完整");
        onCompleted?.Invoke();
    }

    internal static IEnumerable<string> MissingFilesIn(string folder) =>
        RequiredWorldSaveFilesForLoad.Select(name => Path.Combine(folder, name)).Where(file => !File.Exists(file));

    static IEnumerable<string> FilesOf(string? folderName)
    {
        if (!ArchiveFolder.IsValidName(folderName)) return [];
        return RequiredWorldSaveFilesForLoad.Where(name => File.Exists(Path.Combine(GetWorldSaveDirectory(folderName), name)));
    }

    protected override void OnCreate()
    {
        Enabled = false;
        ArchiveFolder.CheckReadable();
        ArchiveFolder.MakeWritable();
        TryRecoverArchive();
    }

    protected override void OnUpdate()
    {
        // The world may have been left while it was being read.
        if (cells is null || cells.Grid != TileManager.Current?.Grid) Close();
        else Attempt(cells.Remaining > 0 ? ReadBatch : Finish);
    }

    protected override void OnDestroy() => Close();

    void Begin(string worldName)
    {
        Close();
        cells = new(TileManager.Instance.Grid, GetWorldSaveDirectory(worldName));
        Facade.Instance.SendCommand(CtrlName.WorldCtrl, WorldCtrl.SET_WORLD, LoadWorldSav(worldName));
        MiniMapSystem.ClearColors();
        onProgressChange?.Invoke(0);
        Enabled = true;
    }

    void ReadBatch()
    {
        int total = cells!.Grid.Count;
        cells.Read(Math.Min(cells.Remaining, GetAdaptiveTileBatch(total / Batches, SlowFrameSeconds, minBatch: 1)));
        onProgressChange?.Invoke(1 - (float)cells.Remaining / total);
    }

    void Finish()
    {
        var grid = cells!.Grid;
        string folder = cells.Folder;
        cells.Finish();
        Close();

        // From here on the entry is certain, and files may be moved aside.
        LoadWeatherSav(Path.GetFileName(folder));
        LoadGround(folder, grid);
        PlayerMadeTiles.Restore(Path.Combine(folder, playerMadeSavName), grid);
        World.GetSystem<TileUpdateSystem>().ResumeAt(CurrentWorld.Instance.WorldInfo.worldTime);
        var creatures = ArchiveFile.ReadRecords(
            Path.Combine(folder, creatureSavName), CREATURE_EACH_BYTE_COUNT, SavedCreature.Read,
            isSound: creature => creature.Kind >= 0 && WorldFiles.IsNear(grid, creature.Position));
        var items = ArchiveFile.ReadRecords(Path.Combine(folder, itemSavName), ITEM_EACH_BYTE_COUNT, SavedItem.Read,
            isSound: item => WorldFiles.IsNear(grid, item.Position));

        // Completing the world clears away all units, so the saved ones come after it.
        Facade.Instance.SendCommand(CtrlName.WorldCtrl, WorldCtrl.INIT_WORLD_COMPLETE);
        foreach (var creature in creatures) creature.Restore(UnitManager.Instance);
        foreach (var item in items) item.Restore(UnitManager.Instance);
        onCompleted?.Invoke();
    }

    /// <summary>The ground line and the spawn points. The two files of points stand in for each other.</summary>
    static void LoadGround(string folder, TileGrid grid)
    {
        var world = CurrentWorld.Instance;
        ushort[] ground = TileManager.groundHeightArray;
        WorldFiles.ReadGroundHeights(Path.Combine(folder, groundHeightSavName), grid, ground);
        if (world.WorldGroundI <= 0) world.SetGroudI((short)ground[0]);

        string birthFile = Path.Combine(folder, birthPosSavName), revivalFile = Path.Combine(folder, resurrectionPosSavName);
        world.birthPosMap = WorldFiles.ReadSpawnPoints(birthFile, grid);
        world.resurrectionPosMap = WorldFiles.ReadSpawnPoints(revivalFile, grid);
        foreach (var (player, tile) in world.resurrectionPosMap)
            if (world.birthPosMap.TryAdd(player, tile)) SaveDamage.Note(birthFile);
        if (world.birthPosMap.TryAdd(CurrentWorld.DefaultSpawnKey, Mending.BirthTile(ground))) SaveDamage.Note(birthFile);
        foreach (var (player, tile) in world.birthPosMap)
            if (world.resurrectionPosMap.TryAdd(player, tile)) SaveDamage.Note(revivalFile);
    }

    void Attempt(Action step)
    {
        try
        {
            step();
        }
        catch (Exception e) when (SafeFile.IsFailure(e))
        {
            Close();
            Debug.LogError($"[ThornveilLoadSystem] 读档失败: {e.Message}");
            onFailed?.Invoke(e.Message);
        }
    }

    void Close()
    {
        cells?.Dispose();
        cells = null;
        Enabled = false;
    }
}
