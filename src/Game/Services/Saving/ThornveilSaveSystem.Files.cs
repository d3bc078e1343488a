using Engine.Storage;
using Thornveil.Network;
using ThornveilPlayerSystem;
using static Thornveil.SaveConst;

namespace ThornveilWorldSystem;

// The small files: those of a save's last frame, and those that menus write by themselves.
public sealed partial class ThornveilSaveSystem
{
    const int RoleIdsASecond = 10_000;

    /// <summary>The time in seconds, and four random digits.</summary>
    public static long GetCharactorId() =>
        (long)DateTimeUtils.DateTimeToTimestampReturnInt(DateTime.UtcNow) * RoleIdsASecond + Chance.Shared.NextInt(1000, 9999);

    /// <summary>Makes a new world appear in the world list.</summary>
    public static bool SaveWorldSav(string folderName, WorldInfo info) =>
        (ArchiveFolder.NamesIn(worldFolderPath).Contains(folderName) || ArchiveFolder.CanNameNewWorld(folderName))
        && SaveMessageIntoSav(worldFolderPath, folderName, worldSavName, WorldFiles.EncodeInfo(info));

    /// <summary>Makes a new character appear in the character list.</summary>
    public static bool SavePlayerSav(RoleInfomation role) =>
        SaveMessageIntoSav(playerFolderPath, $"{role.id}", playerSavName, RoleFiles.EncodeRole(role));

    public static bool SaveWeatherSav(string folderName) => NetGameManager.HasAuthority && TryWrite(
        () => Path.Combine(ArchiveFolder.OfWorld(folderName), weatherSavName), WeatherBytes(), "[Weather] 写 weather.sav 失败: ");

    public static bool SavePlayerInventory(long id) => SaveRoleFile(id, inventorySavName, InventoryBytes());

    public static bool SavePlayerMagic(long id) => SaveRoleFile(id, magicSavName, MagicBytes());

    public static bool SavePlayerTask(long id) => SaveRoleFile(id, taskSavName, TaskBytes());

    public static bool SaveMoney(int money, int totalMoney, int moneyMonth) => TryWrite(
        () => Path.Combine(archivePath, moneySavName),
        BytePackage.Encode(file => Array.ForEach([money, totalMoney, moneyMonth], file.WriteInt)));

    /// <summary>False, and logged, when it could not be written; the old file is then still whole.</summary>
    public static bool SaveMessageIntoSav(string folderPath, string folderName, string savName, byte[] bytes) =>
        TryWrite(() => Path.Combine(ArchiveFolder.Below(folderPath, folderName), savName), bytes);

    /// <summary>Only for a character who exists.</summary>
    static bool SaveRoleFile(long id, string savName, byte[] bytes) =>
        Directory.Exists(ArchiveFolder.OfRole($"{id}")) && SaveMessageIntoSav(playerFolderPath, $"{id}", savName, bytes);

    static bool TryWrite(Func<string> path, byte[] bytes, string errorPrefix = "[ThornveilSaveSystem] ")
    {
        try
        {
            // Otherwise what an earlier save has left would later be put over this.
            SaveTransaction.Recover();
            string file = path();
            SafeFile.Write(file, bytes);
            ArchiveFolder.Flush(Path.GetDirectoryName(file)!);
            return true;
        }
        catch (Exception e) when (SafeFile.IsFailure(e))
        {
            Debug.LogError(errorPrefix + e.Message);
            return false;
        }
    }

    void AddCharacter(SaveTransaction save)
    {
        var role = World.GetSystem<PlayerDataSystem>().GetRoleInfomation();
        foreach (var (savName, bytes) in CharacterFiles(role)) save.AddRoleFile(role.id, savName, bytes);
    }

    void AddWorld(SaveTransaction save)
    {
        // A save that is finished between two frames would miss what is only recorded so far, such as a thrown stack.
        World.GetSystem<NextFrameCommands>().PlayNow();
        save.AddCells(cells);
        foreach (var (savName, bytes) in SmallWorldFiles(cells.End())) save.AddWorldFile(savName, bytes);
    }

    static (string, byte[])[] CharacterFiles(RoleInfomation role) =>
    [
        (playerSavName, RoleFiles.EncodeRole(role)),
        (inventorySavName, InventoryBytes()),
        (magicSavName, MagicBytes()),
        (taskSavName, TaskBytes()),
    ];

    static byte[] InventoryBytes() => InventoryFile.Encode(ItemProxy.Instance);

    static byte[] MagicBytes() => RoleFiles.EncodeMagic(MagicProxy.Instance.Capture());

    static byte[] TaskBytes() => Facade.Instance.GetProxy<QuestTaskProxy>().Write();

    static byte[] WeatherBytes() => WeatherSaveCodec.Encode(WeatherApi.CaptureSnapshot());

    (string, byte[])[] SmallWorldFiles(List<Cell> changed)
    {
        var effective = EffectiveCell.AllOf(TileManager.Instance.Grid, changed);
        var world = WorldCtrl.Instance;
        var units = UnitManager.Instance;
        float played = Math.Max(WorldFiles.MinPlayedTime, World.GetSystem<WorldTimeSystem>().PlayWorldTime);
        var creatures = SavedCreature.AllOf(Entities).Concat(SavedCreature.QueuedIn(units)).Concat(SavedCreature.Waiting());
        var items = SavedItem.AllOf(Entities).Concat(SavedItem.QueuedIn(units, Entities));
        return
        [
            (worldSavName, WorldFiles.EncodeInfo(world.WorldInfo with { worldTime = played })),
            (weatherSavName, WeatherBytes()),
            (fixSavName, FixFiles.EncodeCells(effective)),
            (fixExtraSavName, FixFiles.EncodeExtraData(effective)),
            (creatureSavName, ArchiveFile.FromRecords(creatures, CREATURE_EACH_BYTE_COUNT, SavedCreature.Write)),
            (itemSavName, ArchiveFile.FromRecords(items, ITEM_EACH_BYTE_COUNT, SavedItem.Write)),
            (birthPosSavName, WorldFiles.EncodeSpawnPoints(CurrentWorld.Instance.birthPosMap)),
            (resurrectionPosSavName, WorldFiles.EncodeSpawnPoints(CurrentWorld.Instance.resurrectionPosMap)),
            (groundHeightSavName, WorldFiles.EncodeGroundHeights(TileManager.groundHeightArray)),
            (playerMadeSavName, PlayerMadeTiles.Encode(TileManager.Instance.Grid)),
        ];
    }
}
