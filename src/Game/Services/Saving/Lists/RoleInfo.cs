namespace Thornveil;

/// <summary>A character as the list shows him.</summary>
/// <param name="IsDamaged">His record is missing, cut short or unreadable; entering a world mends it.</param>
public sealed record RoleInfo(RoleInfomation Saved, bool IsDamaged = false)
{
    public long id => Saved.id;
    public string name => string.IsNullOrEmpty(Saved.characterName) ? $"{id}" : Saved.characterName;

    /// <summary>Every character of the archive, the oldest first. One who is damaged hides nobody behind him.</summary>
    public static List<RoleInfo> ReadAll() => [.. ReadIds().Select(Read)];

    public static IEnumerable<long> ReadIds() =>
        ArchiveListing.Folders(SaveConst.playerFolderPath, "加载角色数据失败: ").Select(IdOf).Where(id => id != 0).Order();

    /// <summary>The folders of characters whose names are no ids, such as copies that lie beside the original.</summary>
    public static string[] ReadNamesLeftOut() =>
        [.. ArchiveFolder.SavesIn(SaveConst.playerFolderPath).Where(folder => IdOf(folder) == 0)];

    public static RoleInfo Read(long id)
    {
        var saved = RoleFiles.ReadRole(ArchiveFolder.OfRole($"{id}"), id, out bool isDamaged);
        return new(saved, isDamaged);
    }

    public bool TryDelete() => ArchiveListing.TryDelete(ArchiveFolder.OfRole($"{id}"));

    /// <summary>0 for a folder that is no character's.</summary>
    static long IdOf(string folder) => long.TryParse(folder, out long id) && folder == $"{id}" ? id : 0;
}
