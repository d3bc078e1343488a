using System.Diagnostics;
using Thornveil.Launch;
using Thornveil.Network;

namespace Thornveil.Scenarios;

/// <summary>
/// The relay and the further copies of the game in a scenario. All games play each frame together, so their clocks agree and
/// a countdown need not be sat out. They wait for the network: see <see cref="LockstepSocket"/>.
/// </summary>
public sealed class Company : IDisposable
{
    /// <summary>The name of the game that plays the scenario itself.</summary>
    public const string Me = "me";

    /// <summary>Leaves some time to the threads that load and save.</summary>
    static readonly TimeSpan ShortestFrame = TimeSpan.FromMilliseconds(2);

    readonly Dictionary<string, GameCopy> copies = [];
    readonly Dictionary<string, Proxy> proxies = [];
    readonly Stopwatch frameWatch = new();
    DirectoryInfo? dataFolders;
    RelayProcess? relay;

    /// <summary>Null until a step has needed one.</summary>
    public static Company? Current { get; private set; }

    public IEnumerable<GameCopy> Copies => copies.Values;

    public static Company Gather() => Current ??= new();

    public GameCopy Copy(string name) => copies.GetValueOrDefault(name) ?? throw new StepFailure($"there is no copy \"{name}\"");

    public void Dispose()
    {
        foreach (var copy in Copies) copy.Kill();
        foreach (var proxy in proxies.Values) proxy.Dispose();
        KillRelay();
        dataFolders?.Delete(recursive: true);
        Current = null;
    }

    internal void StartRelay(string[] options)
    {
        KillRelay();

        // The relay's clock is real, and a copy may take long to start again.
        relay = new(["--grace", "3600", .. options]);
        LockstepSocket.Install();
        RelayAddress.Current = OpenProxy(Me).Url;
    }

    internal void KillRelay()
    {
        relay?.Dispose();
        relay = null;
    }

    /// <summary>A name that has run before gets its data folder again.</summary>
    internal void StartCopy(string name, CommandLine own, string[] options)
    {
        if (name == Me || copies.ContainsKey(name)) throw new StepFailure($"\"{name}\" is already running");
        dataFolders ??= Directory.CreateTempSubdirectory("thornveil-copies-");
        List<string> line =
        [
            Option.Follow.Name,
            Option.Data.Name, dataFolders.CreateSubdirectory(name).FullName,
            Option.Server.Name, OpenProxy(name).Url.AbsoluteUri,
        ];
        foreach (var option in new[] { Option.Headless, Option.Size, Option.Shots, Option.Kit }.Where(own.Has))
            line.AddRange(option.TakesValue ? [option.Name, own.Text(option)!] : [option.Name]);
        copies[name] = new(name, [.. line, .. options]);
    }

    internal GameCopy Dismiss(string name)
    {
        var copy = Copy(name);
        copies.Remove(name);
        return copy;
    }

    internal Proxy ProxyOf(string name) => proxies.GetValueOrDefault(name) ?? throw new StepFailure($"\"{name}\" has no line");

    internal void BeginFrame()
    {
        frameWatch.Restart();
        foreach (var proxy in proxies.Values) proxy.Tick();
        foreach (var copy in Copies) copy.BeginFrame();
    }

    internal void EndFrame()
    {
        foreach (var copy in Copies) copy.EndFrame();
        while (frameWatch.Elapsed < ShortestFrame) Thread.Sleep(1);
    }

    Proxy OpenProxy(string name) => proxies.GetValueOrDefault(name) ?? (proxies[name] = new(() => relay?.Url));
}
