using Engine.Resources;
using Microsoft.CodeAnalysis;
using Microsoft.CodeAnalysis.CSharp;

namespace Thornveil.Tests;

/// <summary>The game's source as the compiler sees it. Paths begin below the game's folder.</summary>
static class GameSource
{
    /// <summary>As the project file has them.</summary>
    const string ImplicitUsings = """
        global using System; global using System.Collections.Generic; global using System.IO; global using System.Linq;
        global using System.Net.Http; global using System.Threading; global using System.Threading.Tasks;
        global using System.Numerics; global using Engine.Diagnostics; global using Engine.Maths;
        """;

    static readonly string Folder = Path.GetFullPath(ContentFolder.PathOf("../src/Game"));

    static readonly MetadataReference[] Libraries =
    [
        .. from path in ((string)AppContext.GetData("TRUSTED_PLATFORM_ASSEMBLIES")!).Split(Path.PathSeparator)
           let name = Path.GetFileName(path)
           where name.StartsWith("System.") || name == "Engine.dll"
           select MetadataReference.CreateFromFile(path),
    ];

    public static Compilation Whole { get; } = Of(
    [
        .. from file in Directory.GetFiles(Folder, "*.cs", SearchOption.AllDirectories)
           select (Path.GetRelativePath(Folder, file).Replace('\\', '/'), File.ReadAllText(file)),
    ]);

    public static Compilation Of(params (string Path, string Text)[] files) => CSharpCompilation.Create(
        "Game",
        files.Append((Path: "", Text: ImplicitUsings)).Select(file => CSharpSyntaxTree.ParseText(file.Text, path: file.Path)),
        Libraries);

    /// <summary>Fails with all the lines, where <c>Assert.Empty</c> would show the beginnings of a few.</summary>
    public static void AssertNone(IEnumerable<string> offences, string advice)
    {
        string lines = string.Join('\n', offences);
        Assert.True(lines == "", $"{advice}\n{lines}");
    }
}
