using Engine.Diagnostics;
using Engine.Resources;

namespace CheckContent;

/// <summary>Panels, lessons and loading tips call things by the names of the tables.</summary>
sealed class WordingRules : IFileRules
{
    public void Check(Inspection content)
    {
        string[] files =
        [
            "interface/timelines.xml",
            .. Inspection.NamesIn("interface/lists", ".txt").Select(name => $"interface/lists/{name}.txt"),
            .. Inspection.NamesIn("interface/skins", ".xml").Select(name => $"interface/skins/{name}.xml"),
        ];
        foreach (string file in files)
            foreach (var (index, line) in File.ReadLines(ContentFolder.PathOf(file)).Index())
                if (Wording.FaultIn(line) is { } fault)
                    content.Load(file, () => throw new ContentException(file, index + 1, fault));
    }
}
