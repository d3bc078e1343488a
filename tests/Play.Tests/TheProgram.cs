using System.Diagnostics;
using Engine.Resources;

namespace Play.Tests;

/// <summary>Runs the real program as a person would, in a process of its own.</summary>
static class TheProgram
{
    /// <summary>Only against a hang. Games that play each frame together are ten times slower on a crowded machine.</summary>
    static readonly TimeSpan Patience = TimeSpan.FromMinutes(15);

    public static string RepositoryRoot => Path.GetDirectoryName(ContentFolder.Root)!;

    public static Process Start(params string[] words) => Process.Start(Command(words))!;

    /// <summary>
    /// Closing its terminal ends it, even where the tests run under "nohup" and hand on that this signal is ignored. No shell
    /// can take that back.
    /// </summary>
    public static Process StartInATerminal(params string[] words)
    {
        var start = Command(words);
        if (!OperatingSystem.IsWindows())
        {
            start.ArgumentList.Insert(0, start.FileName);
            start.ArgumentList.Insert(0, "$SIG{HUP} = 'DEFAULT'; exec @ARGV");
            start.ArgumentList.Insert(0, "-e");
            start.FileName = "perl";
        }
        return Process.Start(start)!;
    }

    /// <summary>As in a shell, words like NAME=value at the beginning go into its environment.</summary>
    static ProcessStartInfo Command(string[] words)
    {
        string[] settings = [.. words.TakeWhile(word => word.Contains('='))], arguments = words[settings.Length..];
        var start = new ProcessStartInfo("dotnet", [Path.Combine(AppContext.BaseDirectory, "thornveil.dll"), .. arguments])
        {
            WorkingDirectory = RepositoryRoot,
            RedirectStandardOutput = true,
            RedirectStandardError = true,
        };
        foreach (string[] setting in settings.Select(word => word.Split('=', 2))) start.Environment[setting[0]] = setting[1];
        return start;
    }

    public static Task<(int ExitCode, string Output)> Run(params string[] arguments) => RunToItsEnd(Start(arguments));

    /// <summary>A scenario that a test has put together.</summary>
    public static async Task PlaysWell(IEnumerable<string> scenario)
    {
        string file = Path.GetTempFileName();
        await File.WriteAllLinesAsync(file, scenario);
        var (exitCode, output) = await Run("--headless", "--scenario", file);
        Assert.True(exitCode == 0, output);
        File.Delete(file);
    }

    public static async Task<(int ExitCode, string Output)> RunToItsEnd(Process started)
    {
        using var process = started;
        using var patience = new CancellationTokenSource(Patience);
        await using var stopper = patience.Token.Register(() => process.Kill(entireProcessTree: true));

        string[] output = await Task.WhenAll(process.StandardOutput.ReadToEndAsync(), process.StandardError.ReadToEndAsync());
        await process.WaitForExitAsync();
        return (process.ExitCode, string.Concat(output));
    }
}
