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
        save.AddRoleFile(role.id, playerSavName, RoleFiles.EncodeRole(role));
        save.AddRoleFile(role.id, inventorySavName, InventoryFile.Encode(ItemProxy.Instance));
        save.AddRoleFile(role.id, magicSavName, RoleFiles.EncodeMagic(MagicProxy.Instance.Capture()));
        save.AddRoleFile(role.id, taskSavName, Facade.Instance.GetProxy<QuestTaskProxy>().Write());
    }

    void AddRestOfWorld(SaveTransaction save, string worldName)
    {
        var world = WorldCtrl.Instance;
        float played = Math.Max(LeastPlayedTime, World.GetSystem<WorldTimeSystem>().PlayWorldTime);
        var changed = fixUp.End();
        var creatures = SavedCreature.AllOf(Entities).Concat(WaitingCreatures());
        foreach (var player in Entities.Query().All<PlayerUnitComponent, Position>())
            world.EnsureSpawnPoint(Entities.Get<PlayerUnitComponent>(player).id, Entities.Get<Position>(player).XY);

        Add(worldSavName, WorldFiles.EncodeInfo(world.WorldInfo with { worldTime = played }));
        Add(weatherSavName, WeatherSaveCodec.Encode(WeatherApi.CaptureSnapshot()));
        Add(fixSavName, FixFiles.EncodeCells(changed));
        Add(fixExtraSavName, FixFiles.EncodeExtraData(changed));
        Add(creatureSavName, SaveFile.FromRecords(creatures, CREATURE_EACH_BYTE_COUNT, SavedCreature.Write));
        Add(itemSavName, SaveFile.FromRecords(SavedItem.AllOf(Entities), ITEM_EACH_BYTE_COUNT, SavedItem.Write));
        Add(birthPosSavName, WorldFiles.EncodeSpawnPoints(world.birthPosMap));
        Add(resurrectionPosSavName, WorldFiles.EncodeSpawnPoints(world.resurrectionPosMap));
        Add(groundHeightSavName, WorldFiles.EncodeGroundHeights(TileManager.groundHeightArray));

        void Add(string savName, byte[] bytes) => save.AddWorldFile(worldName, savName, bytes);
    }

    /// <summary>The dwellers of structures whom nobody has come near yet. After a load they are simply there.</summary>
    static IEnumerable<SavedCreature> WaitingCreatures() =>
        from waiting in WorldBuildingEntitySpawnCoordinator.PendingCreatures
        let health = ConfigManager.Instance.CreatureDataMap[waiting.typeId].Hp
        select new SavedCreature(new(waiting.x, waiting.y), (short)UnitManager.GetUnitKind(waiting.typeId), health, waiting.options.persistent);
}
