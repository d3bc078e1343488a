namespace Play.Tests;

// Every file in the folder Scenarios is a test. Two classes, so that both kinds are played side by side.

public class HeadlessScenarios
{
    public static TheoryData<string> Files => ScenarioFiles.In("");

    [Theory, MemberData(nameof(Files))]
    public Task Plays(string file) => ScenarioFiles.Play(file, "--headless");
}

public class WindowScenarios
{
    public static TheoryData<string> Files => ScenarioFiles.In("Window");

    [Theory, MemberData(nameof(Files))]
    public Task Plays(string file) => ScenarioFiles.Play(file);
}

static class ScenarioFiles
{
    static readonly string Folder = Path.Combine(TheProgram.RepositoryRoot, "tests", "Play.Tests", "Scenarios");

    public static TheoryData<string> In(string subfolder) =>
        [.. Directory.GetFiles(Path.Combine(Folder, subfolder), "*.txt").Order()
            .Select(file => Path.GetRelativePath(Folder, file))];

    public static async Task Play(string file, params string[] options)
    {
        var (exitCode, output) = await TheProgram.Run(["--scenario", Path.Combine(Folder, file), .. options]);
        Assert.True(exitCode == 0, output);
    }
}
