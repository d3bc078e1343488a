using System.Diagnostics;

namespace Play.Tests;

public sealed class SoundServerTests : IDisposable
{
    readonly DirectoryInfo scratch = Directory.CreateTempSubdirectory("thornveil-");

    string Socket => $"unix:{scratch.FullName}/socket";

    public void Dispose() => scratch.Delete(recursive: true);

    [Fact]
    public void TheGamePlaysOnThroughASoundServerThatWasRestarted()
    {
        Assert.SkipUnless(File.Exists("/usr/bin/pulseaudio"), "PulseAudio is not installed.");
        Process? game = null;
        try
        {
            for (int start = 1; start <= 2; start++)
            {
                using var server = Process.Start("pulseaudio",
                [
                    "-n", "--daemonize=no", "--use-pid-file=no", "--exit-idle-time=-1", "--log-target=null",
                    "-L", "module-null-sink", "-L", $"module-native-protocol-unix socket={scratch.FullName}/socket auth-anonymous=1",
                ]);
                SpinWait.SpinUntil(() => Ask("sinks") != "", TimeSpan.FromSeconds(20));
                game ??= TheProgram.Start($"PULSE_SERVER={Socket}", "SDL_AUDIO_DRIVER=pulseaudio", "--data", scratch.FullName);
                bool isHeard = SpinWait.SpinUntil(() => Ask("sink-inputs") != "", TimeSpan.FromMinutes(1));
                server.Kill();
                server.WaitForExit();
                Assert.True(isHeard, $"after start {start} of the server");
            }
        }
        finally
        {
            game?.Kill();
            game?.WaitForExit();
        }
    }

    /// <summary>Nobody reads the file to which this device writes, so opening it never ends.</summary>
    [Fact]
    public async Task WhileTheDeviceDoesNotAnswerThePlayerIsHeard()
    {
        Assert.SkipUnless(OperatingSystem.IsLinux(), "Only on Linux.");
        string path = Path.Combine(scratch.FullName, "mute");
        await Process.Start("mkfifo", [path]).WaitForExitAsync();
        using var display = new VirtualDisplay();
        var game = TheProgram.Start(
            display.Setting, "SDL_AUDIO_DRIVER=disk", $"SDL_AUDIO_DISK_OUTPUT_FILE={path}", "--data", scratch.FullName);
        var ending = TheProgram.RunToItsEnd(game);

        // It may not have a window yet.
        for (int attempt = 0; attempt < 300 && !ending.IsCompleted; attempt++, await Task.Delay(200)) display.AskWindowsToClose();
        if (!ending.IsCompleted) game.Kill();
        var (exitCode, output) = await ending;
        Assert.True(exitCode == 0, output);
    }

    string Ask(string list)
    {
        using var question = Process.Start(new ProcessStartInfo("pactl", ["--server", Socket, "list", "short", list])
        {
            RedirectStandardOutput = true,
            RedirectStandardError = true,
        })!;
        return question.StandardOutput.ReadToEnd();
    }
}
