using System.Text.Json.Serialization;

namespace Thornveil;

/// <summary>The files of the achievements and the encyclopedia, one of each for the whole installation.</summary>
public static class AccountFiles
{
    public static string Folder => Path.Combine(SaveConst.archivePath, "Account");

    /// <summary>At the start, and again when the archive has been replaced: what was not saved yet is dropped.</summary>
    public static void Read()
    {
        AchievementService.Instance.Open(new AchievementFile(Path.Combine(Folder, "Achievement.json")));
        CollectionService.Instance.Open(new CollectionFile(Path.Combine(Folder, "Collection.json")));
    }

    /// <summary>Before the archive is copied or replaced.</summary>
    public static void Flush()
    {
        AchievementService.Instance.FlushSave();
        CollectionService.Instance.FlushSave();
    }
}

[JsonSourceGenerationOptions(PropertyNamingPolicy = JsonKnownNamingPolicy.CamelCase)]
[JsonSerializable(typeof(AchievementSaveData)), JsonSerializable(typeof(CollectionSaveData))]
sealed partial class AccountJson : JsonSerializerContext;
