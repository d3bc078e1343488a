using System.Diagnostics;
using System.Text.Json;

namespace Thornveil.Scenarios;

/// <summary>A further copy of the game in a process of its own, where a <see cref="Follower"/> does as it is told.</summary>
public sealed class GameCopy
{
    readonly Process process;
    Answer last = new(IsBusy: false, null, null);

    public GameCopy(string name, IEnumerable<string> options)
    {
        Name = name;
        process = Process.Start(new ProcessStartInfo("dotnet", [typeof(GameCopy).Assembly.Location, .. options])
        {
            RedirectStandardInput = true,
            RedirectStandardOutput = true,
            RedirectStandardError = true,
        })!;
        process.ErrorDataReceived += (_, line) =>
        {
            if (line.Data is not null) Console.Error.WriteLine($"{name}: {line.Data}");
        };
        process.BeginErrorReadLine();
    }

    public string Name { get; }

    /// <summary>A step is under way; it goes on with the scenario's frames.</summary>
    public bool IsBusy => last.IsBusy;

    public void BeginStep(params string[] words)
    {
        if (IsBusy) throw new StepFailure($"{Name} is still busy with another step");
        Send(OrderKind.PlayStep, words);
        Receive();
    }

    /// <summary>Any reading, as the text that "expect" would compare.</summary>
    public string Read(params string[] words)
    {
        Send(OrderKind.Read, words);
        return Receive().Value!;
    }

    public void BeginFrame() => Send(OrderKind.PlayFrame, []);

    public void EndFrame() => Receive();

    internal void Quit()
    {
        process.StandardInput.Close();
        process.WaitForExit();
        if (process.ExitCode != 0) throw new StepFailure($"{Name} ended with a failure");
    }

    public void Kill()
    {
        process.Kill();
        process.WaitForExit();
    }

    void Send(OrderKind kind, string[] words) =>
        process.StandardInput.WriteLine(JsonSerializer.Serialize(new Order(kind, words)));

    Answer Receive()
    {
        string line = process.StandardOutput.ReadLine() ?? throw new StepFailure($"{Name} has ended");
        last = JsonSerializer.Deserialize<Answer>(line)!;
        return last.Failure is null ? last : throw new StepFailure($"on {Name}: {last.Failure}");
    }
}
