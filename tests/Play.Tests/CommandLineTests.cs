using System.Diagnostics;

namespace Play.Tests;

public sealed class CommandLineTests : IDisposable
{
    readonly DirectoryInfo scratch = Directory.CreateTempSubdirectory("thornveil-");

    public void Dispose() => scratch.Delete(recursive: true);

    [Theory]
    [InlineData("--headless --frames 30", 0, "")]
    [InlineData("--print-order", 0, "InitializationGroup\n  NextFrameCommands")]
    [InlineData("--steps", 0, "wait until")]
    [InlineData("--headless --tables", 0, "CreatureData         50")]
    [InlineData("--headless --tables --id 10000", 0, "泥土")]
    [InlineData("--id 999", 2, "No table has the id 999")]
    [InlineData("--fly", 2, "There is no option --fly")]
    [InlineData("--headless --frames many", 2, "--frames needs a whole number")]
    [InlineData("--headless --frames 1 --new-world w --seed 4294967295", 0, "")]
    [InlineData("--headless --frames 1 --new-world w --seed -1", 2, "from 0 to 4294967295")]
    [InlineData("--headless --record-sound play/heard.wav", 2, "Nothing can be written to \"play/heard.wav\"")]
    public async Task AnswersWithTheRightCodeAndWords(string options, int code, string words)
    {
        var (exitCode, output) = await TheProgram.Run([.. options.Split(' '), "--data", scratch.FullName]);

        Assert.Contains(words, output.ReplaceLineEndings("\n"));
        Assert.Equal(code, exitCode);
    }

    /// <summary>By the real clock, which no scenario uses; ten seconds lead well into the world.</summary>
    [Fact]
    public async Task AnOrdinaryGameEntersItsWorldWithoutAWord() => Assert.Equal((0, ""), await TheProgram.Run(
        "--headless", "--data", scratch.FullName, "--new-world", "w", "--seed", "7", "--frames", "600"));

    [Theory]
    [InlineData("expect frame == 7", "it is 5")]
    [InlineData("wait until frame < 0 within 3 frames", "it is still 8")]
    [InlineData("expect playing > 0", "it is no")]
    [InlineData("level time-scale and frame +- 9 over 6 times wait 5 frames", "frame keeps rising")]
    [InlineData("dance", "no step is written like this")]
    [InlineData("wait 1 frame please", "too many words")]
    public async Task AFailingScenarioNamesItsLine(string step, string reason)
    {
        string file = Path.Combine(scratch.FullName, "broken.txt");
        File.WriteAllLines(file, ["# a comment", "wait 5 frames", step]);

        var (exitCode, output) = await TheProgram.Run("--headless", "--scenario", file);

        Assert.Contains($"broken.txt(3): {step}", output);
        Assert.Contains(reason, output);
        Assert.Equal(1, exitCode);
    }

    [Fact]
    public async Task ADataFolderNeedsAName() =>
        Assert.Equal((2, "The data folder needs a name."), Trimmed(await TheProgram.Run("--headless", "--data", "")));

    [Fact]
    public async Task ASecondCopyIsTurnedAwayAndAClosedTerminalEndsTheFirstInOrder()
    {
        const int WavHeader = 44;
        string[] options = ["--headless", "--data", scratch.FullName];
        var sound = new FileInfo(Path.Combine(scratch.FullName, "sound.wav"));
        using var patience = new CancellationTokenSource(TimeSpan.FromMinutes(2));
        using var first = TheProgram.StartInATerminal([.. options, "--new-world", "w", "--record-sound", sound.FullName]);
        try
        {
            // It heeds signals from its first frame on, and only frames have sound.
            for (; sound is not { Exists: true, Length: > WavHeader }; sound.Refresh()) await Task.Delay(50, patience.Token);
            var (exitCode, output) = await TheProgram.Run([.. options, "--frames", "1"]);
            Assert.Equal((2, true), (exitCode, output.StartsWith("Another copy of the game is using")));
            if (OperatingSystem.IsWindows()) return;

            // The system and the shell both send this signal, and it must not hurt the game while it shuts down.
            Process.Start("sh", ["-c", $"while kill -HUP {first.Id}; do :; done 2> /dev/null"]).Dispose();
            await first.WaitForExitAsync(patience.Token);
            Assert.Equal(0, first.ExitCode);
        }
        finally
        {
            first.Kill();
        }
    }

    /// <summary>A player who started the game with a click reads the reason in a box, but here nobody would close it.</summary>
    [Theory]
    [InlineData("--data /dev/null/here", "log.txt")]
    [InlineData("--fly", "/dev/null")]
    [InlineData("--id 999", "/dev/null")]
    [InlineData("--tables --data /dev/null/here", "/dev/null")]
    [InlineData("--gallery --shots /dev/null/here", "/dev/null")]
    [InlineData("--frames 1 --size large", "/dev/null")]
    public void AStartThatFailsKeepsNoScriptWaiting(string options, string log)
    {
        Assert.SkipUnless(OperatingSystem.IsLinux(), "Only on Linux.");
        string program = Path.Combine(AppContext.BaseDirectory, "thornveil.dll");
        using var script = Process.Start(new ProcessStartInfo("sh", ["-c", $"exec dotnet \"$0\" {options} 2> {log}", program])
        {
            WorkingDirectory = scratch.FullName,
        })!;
        bool hasEnded = script.WaitForExit(TimeSpan.FromMinutes(2));
        script.Kill();
        Assert.True(hasEnded);
        Assert.Equal(2, script.ExitCode);
    }

    static (int, string) Trimmed((int ExitCode, string Output) run) => (run.ExitCode, run.Output.Trim());

    [Fact]
    public async Task ADataFolderThatCannotBeMadeIsNamed()
    {
        string obstacle = Path.Combine(scratch.FullName, "a-file");
        File.WriteAllText(obstacle, "");
        string folder = Path.Combine(obstacle, "data");

        var (exitCode, output) = await TheProgram.Run("--headless", "--frames", "1", "--data", folder);

        Assert.Contains($"The data folder {folder} cannot be", output);
        Assert.Equal(2, exitCode);
    }
}
