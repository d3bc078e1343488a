namespace Play.Tests;

/// <summary>The real program deletes one character after another, and is killed each time while his files are going.</summary>
public sealed class KilledWhileDeletingTests : IDisposable
{
    const int Characters = 6, FilesOfEach = 4000, Milliseconds = 20;
    const string List = "PanelRoleListMain", ChosenName = $"{List}/RoleInfo/InfoGroup/Name/ValueText";

    const string OpenTheList = $"""
        start
        click PanelLogin/[CLK]mark
        click PanelLogin/[CLK]BtnLogin
        wait until view PanelGamePortal == appeared
        click PanelGamePortal/[CLK]singlePlayer
        wait until view {List} == appeared

        """;

    readonly DirectoryInfo data = Directory.CreateTempSubdirectory("thornveil-");

    string Archive => Path.Combine(data.FullName, "Archives");

    public void Dispose() => data.Delete(recursive: true);

    [Fact]
    public async Task NobodyIsLeftInTheListAsHalfACharacter()
    {
        await Play($"""
            click {List}/Slot1
            wait until view PanelCreateRole == appeared
            click PanelCreateRole/[CLK]BtnOk
            wait 1 second
            """);
        string name = await NameOfTheChosen();
        Multiply(Folders().Single());

        var random = new Random(1);
        for (int left = Characters; left > 0; left--)
        {
            Assert.Equal(name, await NameOfTheChosen());
            KillWhileDeleting(random.Next(Milliseconds));
        }
        Assert.Equal("无", await NameOfTheChosen());
        Assert.Empty(Folders());
    }

    /// <summary>So many files that a kill finds some of them gone and others not.</summary>
    static void Multiply(DirectoryInfo character)
    {
        for (int number = 0; number < FilesOfEach; number++)
            File.WriteAllText(Path.Combine(character.FullName, $"{number}.txt"), "");
        for (int copy = 1; copy < Characters; copy++)
        {
            var folder = character.Parent!.CreateSubdirectory($"{long.Parse(character.Name) + copy}");
            foreach (var file in character.GetFiles()) file.CopyTo(Path.Combine(folder.FullName, file.Name));
        }
    }

    void KillWhileDeleting(int delay)
    {
        string steps = Write($"""
            click {List}/[CLK]BtnDelRole
            wait until view PanelAlert == appeared
            click PanelAlert/[CLK]BtnRight
            wait 3600 seconds
            """);
        string before = Look();
        using var program = TheProgram.Start("--headless", "--data", data.FullName, "--scenario", steps);
        while (!program.HasExited && Look() == before) Thread.Yield();
        Assert.False(program.HasExited, "It was to be killed.");
        Thread.Sleep(delay);
        program.Kill();
        program.WaitForExit();
    }

    /// <summary>Changes as soon as a folder or the first file in one has gone.</summary>
    string Look() => string.Join(' ', Folders().Select(folder => $"{folder.Name}:{folder.LastWriteTimeUtc.Ticks}"));

    DirectoryInfo[] Folders() => new DirectoryInfo(Path.Combine(Archive, "Player")).GetDirectories();

    async Task<string> NameOfTheChosen()
    {
        string output = await Play($"print text {ChosenName}");
        return output.Split(": ")[^1].Trim();
    }

    async Task<string> Play(string steps)
    {
        var (exitCode, output) = await TheProgram.Run("--headless", "--data", data.FullName, "--scenario", Write(steps));
        Assert.True(exitCode == 0, output);
        return output;
    }

    string Write(string steps)
    {
        string scenario = Path.Combine(data.FullName, "steps.txt");
        File.WriteAllText(scenario, OpenTheList + steps);
        return scenario;
    }
}
