using System.Text;
using System.Text.RegularExpressions;
using Engine.Resources;

namespace Engine.Graphics;

/// <summary>
/// The text of a shader file. "#vertex" and "#fragment" begin its two halves; one that has only a fragment half draws
/// quads. "#include name" inserts another file of the folder.
/// </summary>
sealed partial class ShaderSource
{
    const string Folder = "shaders", Extension = ".glsl", Parts = "common/";
    const string QuadVertex = $"{Parts}quad", Include = "#include ";

    sealed class Half
    {
        public readonly StringBuilder Text = new();

        /// <summary>Drivers count the lines they are given; people want those of their files.</summary>
        public readonly List<(string File, int Line)> Origins = [];

        public Half() => Add("#version 330 core", "", 0);

        public void Add(string line, string file, int number)
        {
            Text.Append(line).Append('\n');
            Origins.Add((file, number));
        }
    }

    readonly Half vertex = new(), fragment = new();
    Half current;

    public ShaderSource(string name)
    {
        current = fragment;
        Read(name);
        if (vertex.Origins.Count == 1) Read(QuadVertex);
    }

    /// <summary>All but those that are only parts of others.</summary>
    public static IEnumerable<string> Names =>
        from file in Directory.GetFiles(ContentFolder.PathOf(Folder), $"*{Extension}", SearchOption.AllDirectories)
        let name = Path.GetRelativePath(ContentFolder.PathOf(Folder), file)[..^Extension.Length].Replace('\\', '/')
        where !name.StartsWith(Parts, StringComparison.Ordinal)
        select name;

    public static string FileOf(string name) => ContentFolder.PathOf($"{Folder}/{name}{Extension}");

    public string Text(bool isVertex) => (isVertex ? vertex : fragment).Text.ToString();

    /// <summary>A driver's complaint, with the file and line that it means.</summary>
    public ContentException Explain(bool isVertex, string complaint)
    {
        var origins = (isVertex ? vertex : fragment).Origins;
        int line = LineInComplaint().Match(complaint) is { Success: true } found
            ? int.Parse(found.Groups[1].Value)
            : origins.Count;
        var origin = origins[Math.Clamp(line, 1, origins.Count) - 1];
        return new ContentException(origin.File, origin.Line, complaint.Trim());
    }

    [GeneratedRegex(@"\b0[:(](\d+)")] private static partial Regex LineInComplaint();

    void Read(string name)
    {
        string file = FileOf(name);
        if (!File.Exists(file)) throw new ContentException(file, 0, "There is no such shader file.");
        int number = 0;
        foreach (string line in File.ReadLines(file))
        {
            number++;
            if (line == "#vertex") current = vertex;
            else if (line == "#fragment") current = fragment;
            else if (line.StartsWith(Include, StringComparison.Ordinal)) Read(line[Include.Length..].Trim());
            else current.Add(line, file, number);
        }
    }
}
