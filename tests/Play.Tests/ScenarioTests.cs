namespace Play.Tests;

// Every file in the folder Scenarios is a test. The tests of one class take turns, so the files are dealt out to a few classes.

public sealed class Scenarios1 : ScenarioLane<Scenarios1>;

public sealed class Scenarios2 : ScenarioLane<Scenarios2>;

public sealed class Scenarios3 : ScenarioLane<Scenarios3>;

public sealed class Scenarios4 : ScenarioLane<Scenarios4>;

public abstract class ScenarioLane<TLane>
{
    const string NeedsAWindow = "Window";

    static readonly Type[] Lanes = [typeof(Scenarios1), typeof(Scenarios2), typeof(Scenarios3), typeof(Scenarios4)];
    static readonly string Folder = Path.Combine(TheProgram.RepositoryRoot, "tests", "Play.Tests", "Scenarios");

    public static TheoryData<string> Files =>
    [
        .. Directory.GetFiles(Folder, "*.txt", SearchOption.AllDirectories).Order(StringComparer.Ordinal)
            .Where((_, index) => Lanes[index % Lanes.Length] == typeof(TLane))
            .Select(file => Path.GetRelativePath(Folder, file)),
    ];

    [Theory, MemberData(nameof(Files))]
    public async Task Plays(string file)
    {
        string[] options = Path.GetDirectoryName(file) == NeedsAWindow ? [] : ["--headless"];
        var (exitCode, output) = await TheProgram.Run(["--scenario", Path.Combine(Folder, file), .. options]);
        Assert.True(exitCode == 0, output);
    }
}
