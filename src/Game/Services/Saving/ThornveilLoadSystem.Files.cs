using Engine.Storage;
using static Thornveil.SaveConst;

namespace ThornveilWorldSystem;

// The small files. A missing or short one is logged and gives defaults.
public sealed partial class ThornveilLoadSystem
{
    /// <summary>All zero, and without a name, when there is no such world.</summary>
    public static WorldInfo LoadWorldSav(string folderName)
    {
        string path = Path.Combine(worldFolderPath, folderName, worldSavName);
        if (LoadMessageBySav(worldFolderPath, folderName, worldSavName) is not { } bytes)
        {
            Debug.LogError($"[ThornveilLoadSystem] NoExists: {path}");
            return default;
        }

        var file = new BytePackage(bytes);
        var info = WorldFiles.DecodeInfo(file, folderName);
        if (!file.Failed) return info;

        // Its cells may be sound; without a time it would count as new and be generated over them.
        SaveFile.ReportDamaged(path);
        if (IsWorldSaveComplete(folderName)) info.worldTime = Math.Max(info.worldTime, ThornveilSaveSystem.LeastPlayedTime);
        return info;
    }

    public static void LoadWeatherSav(string folderName)
    {
        var weather = WeatherSimulationCore.CreateDefaultClear();
        try
        {
            string path = Path.Combine(GetWorldSaveDirectory(folderName), weatherSavName);
            if (SaveFile.Read(path) is { } bytes && !WeatherSaveCodec.TryDecode(bytes, out weather, out string? error))
            {
                Debug.LogError($"[Weather] weather.sav 损坏，降级 Clear: {error}");
                File.Move(path, path + ".bad", overwrite: true);
            }
        }
        catch (Exception e) when (SafeFile.IsFailure(e))
        {
            Debug.LogError($"[Weather] 读 weather.sav 异常，降级 Clear: {e.Message}");
        }
        WeatherApi.ApplySaveSnapshot(weather);
    }

    /// <summary>Fills the proxies of magic, bag and quests, and answers the record.</summary>
    public static RoleInfomation LoadPlayer(string charactorId)
    {
        bool hasPlayedBefore = LoadPlayerMagic(charactorId);
        LoadPlayerInventory(charactorId);
        var role = LoadPlayerSav(charactorId);
        LoadPlayerTask(charactorId);

        var newborn = ConfigManager.Instance.PlayerData;
        return hasPlayedBefore && role is { hpMax: > 0, mpMax: > 0 }
            ? role
            : role with { hp = newborn.Hp, hpMax = newborn.Hp, mp = newborn.Mp, mpMax = newborn.Mp };
    }

    /// <summary>All zero when there is no such character.</summary>
    public static RoleInfomation LoadPlayerSav(string charactorId) =>
        long.TryParse(charactorId, out long id)
            && ReadRoleFile(charactorId, playerSavName, file => RoleFiles.DecodeRole(file, id), out var role)
            ? role
            : default;

    public static bool LoadPlayerMagic(string charactorId)
    {
        bool exists = ReadRoleFile(charactorId, magicSavName, file => RoleFiles.DecodeMagic(file).ToList(), out var learned);
        MagicProxy.Instance.Restore(learned ?? []);
        return exists;
    }

    public static bool LoadPlayerInventory(string charactorId) => ArchiveFolder.IsValidName(charactorId)
        && InventoryFile.TryLoad(Path.Combine(ArchiveFolder.OfRole(charactorId), inventorySavName), ItemProxy.Instance);

    public static bool LoadPlayerTask(string charactorId)
    {
        bool exists = ReadRoleFile(charactorId, taskSavName, file => file.ToNativeArray(), out var bytes);
        Facade.Instance.GetProxy<QuestTaskProxy>().Read(bytes);
        return exists;
    }

    public static (int Money, int TotalMoney, int MoneyMonth) LoadMoney()
    {
        string path = Path.Combine(archivePath, moneySavName);
        if (SaveFile.Read(path) is not { } bytes) return default;

        var file = new BytePackage(bytes);
        var money = (file.ReadInt(), file.ReadInt(), file.ReadInt());
        if (file.Failed) SaveFile.ReportDamaged(path);
        return money;
    }

    /// <summary>Null when there is no such file.</summary>
    public static byte[]? LoadMessageBySav(string folderPath, string folderName, string savName)
    {
        if (!ArchiveFolder.IsValidName(folderName)) return null;
        TryRecoverArchive();
        return SaveFile.Read(Path.Combine(folderPath, folderName, savName));
    }

    /// <summary>False when it is missing, which for all but the record itself is how a new character begins.</summary>
    static bool ReadRoleFile<T>(string charactorId, string savName, Func<BytePackage, T> decode, out T? content)
    {
        string path = Path.Combine(playerFolderPath, charactorId, savName);
        if (LoadMessageBySav(playerFolderPath, charactorId, savName) is not { } bytes)
        {
            if (savName == playerSavName) Debug.LogError($"NoExists : {path}");
            else Debug.LogWarning($"NoExists : {path}");
            content = default;
            return false;
        }

        var file = new BytePackage(bytes);
        content = decode(file);
        if (file.Failed) SaveFile.ReportDamaged(path);
        return true;
    }
}
