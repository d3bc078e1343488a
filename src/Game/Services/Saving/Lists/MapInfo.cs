using ThornveilWorldSystem;

namespace Thornveil;

/// <summary>A world as the lists show it. Its name is that of its folder; the time of its last save is in Unix seconds.</summary>
public sealed record MapInfo(string name, uint seed = 0, int level = 0, int time = 0)
{
    /// <summary>For the difficulties 1 to 4.</summary>
    public static readonly IReadOnlyList<string> levelStrings = ["简单", "普通", "困难", "硬核"];

    /// <summary>Its header is missing, cut short or unreadable, or a save has broken it.</summary>
    public bool IsDamaged { get; private init; }

    public string levelString => GetLevelString(level);

    public static string GetLevelString(int level) => levelStrings.ElementAtOrDefault(level - 1) ?? "无";

    /// <summary>Every world of the archive, by name.</summary>
    public static List<MapInfo> ReadAll() =>
        [.. ArchiveListing.Folders(SaveConst.worldFolderPath, "加载地图数据失败: ").Order(StringComparer.Ordinal).Select(Read)];

    public static MapInfo Read(string name)
    {
        bool hasBeenPlayed = ThornveilLoadSystem.HasBeenPlayed(name);
        var header = WorldFiles.ReadInfo(ArchiveFolder.OfWorld(name), hasBeenPlayed, out bool isDamaged);
        isDamaged |= SaveTransaction.IsBroken(name);
        return new(name, header.seed, header.difficult, header.saveTime) { IsDamaged = isDamaged };
    }

    /// <summary>Makes the folder of a world that has yet to be generated. False when it could not be written.</summary>
    public bool TryCreate() => ThornveilSaveSystem.SaveWorldSav(name, new() { seed = seed, difficult = (byte)level });

    public bool TryDelete() => ArchiveListing.TryDelete(ArchiveFolder.OfWorld(name), WorldBackUp.Of(name));

    /// <summary>What entering needs; null when the folder holds no world.</summary>
    public WorldInfo? LoadHeader() => ThornveilLoadSystem.LoadWorldSav(name) is { worldName: not "" } header ? header : null;
}
