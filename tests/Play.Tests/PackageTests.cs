using System.Diagnostics;
using System.Runtime.InteropServices;

namespace Play.Tests;

/// <summary>The folder that is handed to players.</summary>
public sealed class PackageTests : IDisposable
{
    readonly DirectoryInfo scratch = Directory.CreateTempSubdirectory("thornveil-package-");

    /// <summary>What the game plays to the speakers.</summary>
    string Sound => Path.Combine(scratch.FullName, "sound.raw");

    public void Dispose() => scratch.Delete(recursive: true);

    [Fact]
    public async Task ItPlaysFromAnywhereAndAnOrdinaryGamePrintsNothing()
    {
        string folder = Path.Combine(scratch.FullName, "荆棘 game"), script = Path.Combine(scratch.FullName, "visit.txt");
        var (exitCode, output) = await Run(TheProgram.RepositoryRoot, "dotnet",
            "publish", "src/Thornveil", "-r", RuntimeInformation.RuntimeIdentifier, "--self-contained", "-o", folder,
            "--disable-build-servers", "-m:1");
        Assert.True(exitCode == 0, output);
        Assert.Empty(Directory.GetFiles(folder, "*.pdb"));
        Assert.DoesNotContain(TheProgram.RepositoryRoot, File.ReadAllText(Path.Combine(folder, "thornveil.dll")));
        Assert.Contains("Sam Lantinga", File.ReadAllText(Path.Combine(folder, "licences", "ppy.SDL3-CS.txt")));

        await File.WriteAllLinesAsync(script,
            ["draw every 1000 frames", "new world w seed 7", "wildlife yes", "wait 5 seconds", "shot it", "save world"]);
        string game = Path.Combine(folder, "thornveil");
        Assert.Equal((0, ""), await Run(scratch.FullName, game, "--scenario", script));

        await Run(scratch.FullName, game, "--data", scratch.FullName, "--frames", "180");
        Assert.Contains(File.ReadAllBytes(Sound), sample => sample != 0);

        if (!OperatingSystem.IsLinux()) return;
        File.Delete(Path.Combine(folder, "libSDL3-sound.so"));
        (exitCode, output) = await Run(scratch.FullName, game, "--data", scratch.FullName, "--frames", "400");
        Assert.Equal((0, 1), (exitCode, output.Split("There is no sound").Length - 1));
    }

    Task<(int ExitCode, string Output)> Run(string workingFolder, string program, params string[] arguments) =>
        TheProgram.RunToItsEnd(Process.Start(new ProcessStartInfo(program, arguments)
        {
            WorkingDirectory = workingFolder,
            Environment = { ["SDL_AUDIO_DRIVER"] = "disk", ["SDL_AUDIO_DISK_OUTPUT_FILE"] = Sound },
            RedirectStandardOutput = true,
            RedirectStandardError = true,
        })!);
}
