using System.Security;
using Engine.Resources;
using Thornveil.MapEditor;
using Thornveil.WorldGeneration;

namespace Worlds;

/// <summary>The drawings of the built-in structures, and their way into the game's content.</summary>
public static class StructureShelf
{
    public static IEnumerable<StructureDrawing> ReadAll() =>
        Directory.GetFiles(ContentFolder.PathOf("../tools/Worlds/structures"), "*.txt")
            .Order(StringComparer.Ordinal).Select(StructureDrawing.Read);

    /// <summary>Whether the game's package holds what the drawing shows.</summary>
    public static bool IsPublished(Structure drawn) =>
        WorldBuildingResourceLoader.TryLoad(drawn.ResourcePath, out var published, out _)
        && MapPackageCodec.HaveSameContent(published, drawn.Document);

    /// <summary>Lets the player loose in each structure whose name holds the word. False if he has a complaint.</summary>
    public static bool Walk(string word) =>
        ReadAll().Where(drawing => drawing.Structure.ResourcePath.Contains(word)).Count(drawing => !Pleases(drawing)) == 0;

    /// <summary>A package carries the time of its writing, so one whose drawing has not changed is left alone.</summary>
    public static void Publish()
    {
        var drawings = ReadAll().ToList();
        foreach (var drawing in drawings.Where(drawing => !IsPublished(drawing.Structure)))
        {
            var structure = drawing.Structure;
            if (!Pleases(drawing)) throw new InvalidDataException($"{structure.ResourcePath} was not written.");
            MapPackageCodec.WriteToZipFile(structure.Document, ContentFolder.PathOf(structure.ResourcePath + ".bytes"));
            Console.WriteLine($"Wrote {structure.ResourcePath}");
        }

        File.WriteAllLines(ContentFolder.PathOf(TableFile.FileOf(nameof(StructureSignData))),
        [
            """<?xml version="1.0" encoding="utf-8"?>""",
            "<!-- Written by tools/Worlds from the drawings of the structures. -->",
            "<table>",
            .. drawings.SelectMany(drawing => drawing.Structure.Signs).Select(RowOf),
            "</table>",
        ]);
        Console.WriteLine($"{drawings.Count} structures are up to date.");
    }

    static bool Pleases(StructureDrawing drawing)
    {
        var visit = new Visit(drawing);
        var complaints = visit.Complaints().ToList();
        Console.WriteLine($"{drawing.Map.Manifest.displayName}: the player has stood on {visit.SpotCount} spots.");
        if (complaints is []) return true;
        foreach (string line in complaints.Concat(visit.Sketch())) Console.WriteLine($"  {line}");
        return false;
    }

    static string RowOf(StructureSignData sign) =>
        $"  <row><structure>{sign.Structure}</structure><i>{sign.I}</i><j>{sign.J}</j>" +
        $"<text>{SecurityElement.Escape(sign.Text.Replace("\n", @"\n"))}</text></row>";
}
