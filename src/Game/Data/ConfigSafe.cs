using System.Diagnostics.CodeAnalysis;

namespace Thornveil;

/// <summary>
/// Look-ups for menus, sounds and services, which also run while the managers are being rebuilt. Without tables, or
/// without the row, they return false with a record of zeros, or an empty text.
/// </summary>
public static class ConfigSafe
{
    const string StatueSuffix = " Statue";

    [Cache] static readonly ConfigManager NoTables = new();

    static ConfigManager Tables => ConfigManager.Current ?? NoTables;

    public static bool TryGetManager([NotNullWhen(true)] out ConfigManager? manager)
    {
        manager = ConfigManager.Current;
        return manager is not null;
    }

    public static bool TryGetValidItem(int itemId, out ItemData item) => TryGet(Tables.ItemDataMap, itemId, out item);

    public static bool TryGetCreature(int creatureId, out CreatureData creature) =>
        TryGet(Tables.CreatureDataMap, creatureId, out creature);

    public static bool TryGetAudio(int audioId, out AudioData audio) => TryGet(Tables.AudioDataMap, audioId, out audio);

    /// <summary>A row of the audio table, and one of its clips at random.</summary>
    public static bool TryPickClip(int audioId, out AudioData audio, out string path)
    {
        path = "";
        return TryGetAudio(audioId, out audio) && audio.TryPickAudioResourcePath(out path);
    }

    public static string GetItemDisplayName(int itemId) => Tables.ItemDataMap[itemId].NameKey;

    public static string GetCreatureDisplayName(int creatureId) => Tables.CreatureDataMap[creatureId].Name;

    /// <summary>The living creature's picture is named like its statue's, without the suffix.</summary>
    public static string GetCreatureColorfulIconName(int creatureId)
    {
        string icon = Tables.CreatureDataMap[creatureId].PetrifyIcon;
        return icon != StatueSuffix && icon.EndsWith(StatueSuffix, StringComparison.Ordinal)
            ? icon[..^StatueSuffix.Length]
            : icon;
    }

    /// <summary>A biome without a row borrows that of the underground or of the savanna, whichever is more like it.</summary>
    public static bool TryGetBiome(BiomeType type, out BiomeData biome)
    {
        var biomes = Tables.BiomeDataMap;
        biome = biomes[(int)type];
        if (biomes.ContainsKey((int)type)) return true;

        int fallback = (int)(type is BiomeType.UnderGround or BiomeType.InSideSnowMountain or BiomeType.Hell
            ? BiomeType.UnderGround
            : BiomeType.Savanna);
        if (!biomes.ContainsKey(fallback)) return false;
        Log.WarningOnce($"ConfigSafe: BiomeData 缺失 id={(int)type}({type})，已 fallback 到 id={fallback}");
        biome = biomes[fallback];
        return true;
    }

    public static bool TryGetBiomeBgmResourcePath(BiomeType type, out string path, out AudioData music)
    {
        path = "";
        music = Table<AudioData>.None;
        if (!TryGetBiome(type, out var biome)) return false;
        if (TryGetAudio(biome.Bgm, out music)) return music.AudioUrl.TryPickAudioResourcePath(out path);
        Debug.LogWarning($"ConfigSafe: 生态 {type} 的 bgm={biome.Bgm} 无效或 AudioUrl 未构建");
        return false;
    }

    static bool TryGet<T>(Table<T> table, int id, out T record) where T : class, ITableRecord<T>, new()
    {
        record = id > 0 ? table[id] : Table<T>.None;
        return record.Id > 0;
    }
}
