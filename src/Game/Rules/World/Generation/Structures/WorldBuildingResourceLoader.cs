using System.Diagnostics.CodeAnalysis;
using System.IO.Compression;
using Engine.Resources;
using Thornveil.MapEditor;

namespace Thornveil.WorldGeneration;

/// <summary>Reads the built-in structures: map packages of the section kind among the game's resources.</summary>
public static class WorldBuildingResourceLoader
{
    public const string Folder = "Thornveil/MapStructures/";

    public static MapDocument Load(string resourcePath) => Unpack(resourcePath, ReadResource(resourcePath));

    /// <summary>Unpacks on another thread, because the first use of zip, JSON and digests would hold a frame.</summary>
    public static Task<MapDocument> BeginLoad(string resourcePath)
    {
        byte[]? zip = ReadResource(resourcePath);
        return Task.Run(() => Unpack(resourcePath, zip));
    }

    public static bool TryLoad(string resourcePath, [NotNullWhen(true)] out MapDocument? document, out string error) =>
        Attempt.TryRead(() => Load(resourcePath), out document, out error);

    /// <summary>A work of the map editor in the place of a built-in structure, if it is there and sound.</summary>
    public static MapDocument LoadPreferLocalWork(string resourcePath, string? workGuid)
    {
        if (string.IsNullOrEmpty(workGuid)) return Load(resourcePath);
        try
        {
            var works = new MapEditorRepository();
            if (works.TryGetPackagePath(workGuid, out _))
            {
                var work = works.Load(workGuid);
                ValidateSection(work, $"地图编辑器发布包 {workGuid}");
                Debug.Log($"[WorldBuilding] 使用地图编辑器发布包: {work.Manifest.displayName} / {workGuid}");
                return work;
            }
        }
        catch (Exception failure)
        {
            Debug.LogWarning($"[WorldBuilding] 发布包加载失败，回退内置资源: {workGuid} / {failure.Message}");
        }
        return Load(resourcePath);
    }

    public static void ValidateSection(MapDocument? document, string sourceName)
    {
        if (document is null) throw new InvalidDataException($"{sourceName} 内容为空");
        if (document.Manifest.workType != MapWorkType.Section) throw new InvalidDataException($"{sourceName} 必须是“地图片段”类型");
        if (MapDocumentValidator.Validate(document) is { IsValid: false } verdict)
            throw new InvalidDataException($"{sourceName} 校验失败: {verdict.Summary}");
    }

    static byte[]? ReadResource(string resourcePath)
    {
        if (string.IsNullOrEmpty(resourcePath)) throw new ArgumentException("建筑资源路径不能为空", nameof(resourcePath));
        byte[]? zip = Assets.Find<byte[]>(resourcePath);
        Assets.Unload<byte[]>(resourcePath);
        return zip;
    }

    static MapDocument Unpack(string resourcePath, byte[]? zip)
    {
        if (zip is null) throw new FileNotFoundException($"未找到建筑资源: Resources/{resourcePath}.bytes");
        using var archive = new ZipArchive(new MemoryStream(zip));
        var document = MapPackageCodec.ReadFromZip(archive, missingEntry: "建筑压缩包缺少 ");
        ValidateSection(document, $"建筑资源 {resourcePath}");
        return document;
    }
}
