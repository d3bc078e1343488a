using Engine.Storage;
using Thornveil.WorldGeneration;
using ThornveilPlayerSystem;
using static Thornveil.SaveConst;

namespace ThornveilWorldSystem;

// The small files: those of a save's last frame, and those that menus write by themselves.
public sealed partial class ThornveilSaveSystem
{
    /// <summary>A world time of 0 says "not generated yet", and the next entry would generate over the save.</summary>
    internal const float LeastPlayedTime = 0.001f;

    const int RoleIdsASecond = 10_000;

    /// <summary>The time in seconds, and four random digits.</summary>
    public static long GetCharactorId() =>
        (long)DateTimeUtils.DateTimeToTimestampReturnInt(DateTime.UtcNow) * RoleIdsASecond + Chance.Shared.NextInt(1000, 9999);

    /// <summary>Makes a new world appear in the world list.</summary>
    public static bool SaveWorldSav(string folderName, WorldInfo info) =>
        SaveMessageIntoSav(worldFolderPath, folderName, worldSavName, WorldFiles.EncodeInfo(info));

    /// <summary>Makes a new character appear in the character list.</summary>
    public static bool SavePlayerSav(RoleInfomation role) =>
        SaveMessageIntoSav(playerFolderPath, $"{role.id}", playerSavName, RoleFiles.EncodeRole(role));

    public static bool SavePlayerInventory(long id) =>
        SaveMessageIntoSav(playerFolderPath, $"{id}", inventorySavName, InventoryFile.Encode(ItemProxy.Instance));

    public static bool SaveMoney(int money, int totalMoney, int moneyMonth) => TryWrite(
        () => Path.Combine(archivePath, moneySavName),
        BytePackage.Encode(file => Array.ForEach([money, totalMoney, moneyMonth], file.WriteInt)));

    /// <summary>False, and logged, when it could not be written; the old file is then still whole.</summary>
    public static bool SaveMessageIntoSav(string folderPath, string folderName, string savName, byte[] bytes) =>
        TryWrite(() => Path.Combine(ArchiveFolder.Below(folderPath, folderName), savName), bytes);

    static bool TryWrite(Func<string> path, byte[] bytes)
    {
        try
        {
            SafeFile.Write(path(), bytes);
            return true;
        }
        catch (Exception e) when (SafeFile.IsFailure(e))
        {
            Debug.LogError($"[ThornveilSaveSystem] {e.Message}");
            return false;
        }
    }

    void AddCharacter(SaveTransaction save)
    {
        var role = World.GetSystem<PlayerDataSystem>().GetRoleInfomation();
        foreach (var (savName, bytes) in CharacterFiles(role)) save.AddRoleFile(role.id, savName, bytes);
    }

    void AddRestOfWorld(SaveTransaction save, string worldName)
    {
        foreach (var player in Entities.Query().All<PlayerUnitComponent, Position>())
            WorldCtrl.Instance.EnsureSpawnPoint(Entities.Get<PlayerUnitComponent>(player).id, Entities.Get<Position>(player).XY);
        foreach (var (savName, bytes) in SmallWorldFiles(fixUp.End())) save.AddWorldFile(worldName, savName, bytes);
    }

    static (string, byte[])[] CharacterFiles(RoleInfomation role) =>
    [
        (playerSavName, RoleFiles.EncodeRole(role)),
        (inventorySavName, InventoryFile.Encode(ItemProxy.Instance)),
        (magicSavName, RoleFiles.EncodeMagic(MagicProxy.Instance.Capture())),
        (taskSavName, Facade.Instance.GetProxy<QuestTaskProxy>().Write()),
    ];

    (string, byte[])[] SmallWorldFiles(List<Cell> changed)
    {
        var world = WorldCtrl.Instance;
        float played = Math.Max(LeastPlayedTime, World.GetSystem<WorldTimeSystem>().PlayWorldTime);
        var creatures = SavedCreature.AllOf(Entities).Concat(WaitingCreatures());
        return
        [
            (worldSavName, WorldFiles.EncodeInfo(world.WorldInfo with { worldTime = played })),
            (weatherSavName, WeatherSaveCodec.Encode(WeatherApi.CaptureSnapshot())),
            (fixSavName, FixFiles.EncodeCells(changed)),
            (fixExtraSavName, FixFiles.EncodeExtraData(changed)),
            (creatureSavName, SaveFile.FromRecords(creatures, CREATURE_EACH_BYTE_COUNT, SavedCreature.Write)),
            (itemSavName, SaveFile.FromRecords(SavedItem.AllOf(Entities), ITEM_EACH_BYTE_COUNT, SavedItem.Write)),
            (birthPosSavName, WorldFiles.EncodeSpawnPoints(world.birthPosMap)),
            (resurrectionPosSavName, WorldFiles.EncodeSpawnPoints(world.resurrectionPosMap)),
            (groundHeightSavName, WorldFiles.EncodeGroundHeights(TileManager.groundHeightArray)),
        ];
    }

    /// <summary>The dwellers of structures whom nobody has come near yet. After a load they are simply there.</summary>
    static IEnumerable<SavedCreature> WaitingCreatures() =>
        from waiting in WorldBuildingEntitySpawnCoordinator.PendingCreatures
        let health = ConfigManager.Instance.CreatureDataMap[waiting.typeId].Hp
        select new SavedCreature(new(waiting.x, waiting.y), (short)UnitManager.GetUnitKind(waiting.typeId),
            health, waiting.options.persistent);
}
