using Engine.Storage;
using static Thornveil.SaveConst;

namespace ThornveilWorldSystem;

// The small files. A missing or damaged one is noted and gives defaults.
public sealed partial class ThornveilLoadSystem
{
    /// <summary>All zero, and without a name, when there is no such world.</summary>
    public static WorldInfo LoadWorldSav(string folderName)
    {
        if (WorldExists(folderName))
            return WorldFiles.ReadInfo(GetWorldSaveDirectory(folderName), HasBeenPlayed(folderName), out _);
        Debug.LogError($"[ThornveilLoadSystem] NoExists: {Path.Combine(worldFolderPath, folderName, worldSavName)}");
        return default;
    }

    public static void LoadWeatherSav(string folderName)
    {
        var weather = WeatherSimulationCore.CreateDefaultClear();
        string path = Path.Combine(GetWorldSaveDirectory(folderName), weatherSavName);
        try
        {
            if (ArchiveFile.Read(path) is { } bytes && !WeatherSaveCodec.TryDecode(bytes, out weather, out string? error))
            {
                Debug.LogError($"[Weather] weather.sav 损坏，降级 Clear: {error}");
                SaveDamage.Note(path);
                SafeFile.Replace(path, path + ".bad");
            }
        }
        catch (Exception e) when (SafeFile.IsFailure(e))
        {
            Debug.LogError($"[Weather] 读 weather.sav 异常，降级 Clear: {e.Message}");
            SaveDamage.Note(path);
        }
        WeatherApi.ApplySaveSnapshot(weather);
    }

    /// <summary>Fills the proxies of magic, bag and quests, and returns the record.</summary>
    public static RoleInfomation LoadPlayer(string charactorId)
    {
        LoadPlayerMagic(charactorId);
        LoadPlayerInventory(charactorId);
        var role = LoadPlayerSav(charactorId);
        LoadPlayerTask(charactorId);

        return HasRolePlayed(charactorId) && role is { hpMax: > 0, mpMax: > 0 } ? role : role.AsNewborn();
    }

    /// <summary>All zero when there is no such character.</summary>
    public static RoleInfomation LoadPlayerSav(string charactorId)
    {
        if (long.TryParse(charactorId, out long id) && RoleHasAny(charactorId, playerSavName, inventorySavName, magicSavName))
            return RoleFiles.ReadRole(ArchiveFolder.OfRole(charactorId), id, out _);
        Debug.LogError($"NoExists : {Path.Combine(playerFolderPath, charactorId, playerSavName)}");
        return default;
    }

    public static bool LoadPlayerMagic(string charactorId)
    {
        bool exists = ReadRoleFile(charactorId, magicSavName, file => RoleFiles.DecodeMagic(file).ToList(), out var learned);
        MagicProxy.Instance.Restore(learned ?? []);
        return exists;
    }

    public static bool LoadPlayerInventory(string charactorId)
    {
        bool exists = ReadRoleFile(charactorId, inventorySavName, AllOf, out var bytes);
        if (!exists) return false;

        bool isLoaded = InventoryFile.TryDecode(bytes!, ItemProxy.Instance, out int lost);
        if (!isLoaded || lost > 0) SaveDamage.Note(Path.Combine(playerFolderPath, charactorId, inventorySavName));
        return isLoaded;

        static byte[] AllOf(BytePackage file) => [.. file.ReadBytes(file.Remaining)];
    }

    public static bool LoadPlayerTask(string charactorId)
    {
        bool exists = ReadRoleFile(charactorId, taskSavName, RoleFiles.WholeQuests, out var bytes);
        Facade.Instance.GetProxy<QuestTaskProxy>().Read(bytes);
        return exists;
    }

    public static (int Money, int TotalMoney, int MoneyMonth) LoadMoney()
    {
        string path = Path.Combine(archivePath, moneySavName);
        if (ArchiveFile.TryRead(path) is not { } bytes) return default;

        var file = new BytePackage(bytes);
        var money = (file.ReadInt(), file.ReadInt(), file.ReadInt());
        if (!file.Failed) return money;

        // No entry follows that would keep the original.
        Debug.LogError($"[ThornveilLoadSystem] 存档文件损坏，缺失的部分使用默认值: {path}");
        ThornveilSaveSystem.SaveMessageIntoSav(DataFolder.Root, Path.GetFileName(SaveDamage.Folder), moneySavName, bytes);
        return money;
    }

    /// <summary>Null when there is no such file.</summary>
    public static byte[]? LoadMessageBySav(string folderPath, string folderName, string savName) =>
        ArchiveFolder.IsValidName(folderName) ? ArchiveFile.Read(Path.Combine(folderPath, folderName, savName)) : null;

    /// <summary>Only a save in a world writes these two, so one of them is enough to tell.</summary>
    static bool HasRolePlayed(string charactorId) => RoleHasAny(charactorId, magicSavName, taskSavName);

    static bool RoleHasAny(string charactorId, params string[] savNames) => ArchiveFolder.IsValidName(charactorId)
        && savNames.Any(savName => File.Exists(Path.Combine(playerFolderPath, charactorId, savName)));

    /// <summary>False when it is missing, which is how a new character begins, and damage for any other.</summary>
    static bool ReadRoleFile<T>(string charactorId, string savName, Func<BytePackage, T> decode, out T? content)
    {
        string path = Path.Combine(playerFolderPath, charactorId, savName);
        content = default;
        if (!RoleHasAny(charactorId, savName))
        {
            if (!HasRolePlayed(charactorId)) return false;
            Debug.LogWarning($"NoExists : {path}");
            SaveDamage.Note(path);
            return false;
        }

        var file = new BytePackage(ArchiveFile.ReadRequired(path));
        content = decode(file);
        if (file.Failed || file.Remaining > 0) SaveDamage.Note(path);
        return true;
    }
}
