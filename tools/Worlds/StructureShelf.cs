using System.Security;
using Engine.Resources;
using Thornveil.MapEditor;
using Thornveil.WorldGeneration;

namespace Worlds;

/// <summary>The drawings of the built-in structures, and their way into the game's content.</summary>
public static class StructureShelf
{
    public static IEnumerable<Structure> ReadAll() =>
        Directory.GetFiles(ContentFolder.PathOf("../tools/Worlds/structures"), "*.txt")
            .Order(StringComparer.Ordinal).Select(StructureDrawing.Read);

    /// <summary>Whether the game's package holds what the drawing shows.</summary>
    public static bool IsPublished(Structure drawn) =>
        WorldBuildingResourceLoader.TryLoad(drawn.ResourcePath, out var published, out _)
        && MapPackageCodec.HaveSameContent(published, drawn.Document);

    /// <summary>A package carries the time of its writing, so one whose drawing has not changed is left alone.</summary>
    public static void Publish()
    {
        var structures = ReadAll().ToList();
        foreach (var structure in structures.Where(structure => !IsPublished(structure)))
        {
            MapPackageCodec.WriteToZipFile(structure.Document, ContentFolder.PathOf(structure.ResourcePath + ".bytes"));
            Console.WriteLine($"Wrote {structure.ResourcePath}");
        }

        File.WriteAllLines(ContentFolder.PathOf(TableFile.FileOf(nameof(StructureSignData))),
        [
            """<?xml version="1.0" encoding="utf-8"?>""",
            "<!-- Written by tools/Worlds from the drawings of the structures. -->",
            "<table>",
            .. structures.SelectMany(structure => structure.Signs).Select(RowOf),
            "</table>",
        ]);
        Console.WriteLine($"{structures.Count} structures are up to date.");
    }

    static string RowOf(StructureSignData sign) =>
        $"  <row><structure>{sign.Structure}</structure><i>{sign.I}</i><j>{sign.J}</j>" +
        $"<text>{SecurityElement.Escape(sign.Text.Replace("\n", @"\n"))}</text></row>";
}
