using System.Text.RegularExpressions;
using Engine.Resources;

namespace Engine.Tests;

/// <summary>The order of the engine's folders and its other conventions, checked against its source.</summary>
public class HouseTests
{
    /// <summary>A folder may use those before it.</summary>
    static readonly List<string> Folders =
    [
        "Maths", "Diagnostics", "Time", "Storage", "Resources", "Input", "Audio", "Entities", "Physics", "Scene",
        "Graphics", "Text", "Interface", "Animation", "Hosting",
    ];

    static readonly string Source = Path.GetFullPath(ContentFolder.PathOf("../src/Engine"));

    static IEnumerable<(string Folder, string File, string Text)> Files =>
        from folder in Directory.GetDirectories(Source)
        from file in Directory.GetFiles(folder, "*.cs", SearchOption.AllDirectories)
        select (Path.GetFileName(folder), Path.GetRelativePath(Source, file), File.ReadAllText(file));

    [Fact]
    public void FoldersUseEachOtherInOneDirection()
    {
        var names = typeof(Assets).Assembly.GetTypes()
            .Where(type => type is { IsNested: false, Namespace: not null } && type.Namespace.StartsWith("Engine."))
            .Select(type => (Folder: type.Namespace!["Engine.".Length..], type.Name)).ToList();

        Assert.Empty(
            from file in Files
            from name in names
            where Folders.IndexOf(name.Folder) > Folders.IndexOf(file.Folder)
            where file.Text.Contains($"using Engine.{name.Folder};") || file.Text.Contains($"{name.Folder}.{name.Name}")
            group name by $"{file.File} uses {name.Folder}" into offence
            select offence.Key);
    }

    /// <summary>The formatter does not enforce the limit that .editorconfig sets.</summary>
    [Fact]
    public void NoLineOfAnyProgramIsLongerThan130Columns() => Assert.Empty(
        from file in Directory.GetFiles(Path.GetDirectoryName(Source)!, "*.cs", SearchOption.AllDirectories)
        from line in File.ReadLines(file).Index()
        where line.Item.Length > 130
        select $"{Path.GetFileName(file)}:{line.Index + 1}");

    [Fact]
    public void TheEngineKnowsNoWordOfTheGame() => Assert.Empty(
        from file in Files
        from word in Regex.Matches(file.Text, @"(?i)thornveil|vesk|\btiles?\b|creature|inventory|weapon|biome|lava|items/")
        select $"{file.File}: {word}");
}
