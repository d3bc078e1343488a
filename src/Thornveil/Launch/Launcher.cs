using System.Collections;
using Engine.Audio;
using Engine.Entities;
using Engine.Graphics;
using Engine.Hosting;
using Engine.Interface;
using Engine.Resources;
using Engine.Scene;
using Engine.Storage;
using Engine.Text;
using Engine.Time;
using Thornveil.Gallery;
using Thornveil.MapEditor;
using Thornveil.Network;
using Thornveil.Scenarios;
using ThornveilCreatureSystem;
using Vesk.Framework;
using Vesk.Utils;

namespace Thornveil.Launch;

/// <summary>Joins engine and game the way the command line asks.</summary>
public static class Launcher
{
    public const int Success = 0, Failure = 1, CouldNotStart = 2;

    public const string Title = "Thornveil";
    const uint ScenarioSeed = 1;

    /// <summary>Returns the exit code.</summary>
    public static int Run(string[] words)
    {
        try
        {
            var line = CommandLine.Parse(words);
            if (line.Text(Option.Shots) is { } folder) Writing(folder, Directory.CreateDirectory);
            if (line.Text(Option.Scenario) is { } file) return new ScenarioPlayer(line).Play(file) ? Success : Failure;
            if (line.Has(Option.Follow)) return new Follower(line).Run() ? Success : Failure;

            if (line.Has(Option.ShowHelp)) Listing.Print(Option.All.Select(option => (option.Usage, option.Help)));
            else if (line.Has(Option.Steps)) Vocabulary.Print();
            else if (line.Has(Option.PrintOrder)) PrintOrder(line);
            else if (line.Has(Option.Tables) || line.Has(Option.Record)) PrintTables(line);
            else if (line.Has(Option.ShowGallery)) GalleryHost.Run(line);
            else PlayOrTellWhyNot(line);
            return Success;
        }
        catch (Exception e) when (IsReason(e))
        {
            Console.Error.WriteLine(e.Message);
            return CouldNotStart;
        }
        finally
        {
            App.Stop();
            Window.Close();
        }
    }

    /// <summary>Afterwards the game is ready for its first frame.</summary>
    public static void Start(CommandLine line)
    {
        Font.Require();
        if (line.Has(Option.Headless)) Build(line, window: null);
        else if (Window.Current is { } window) Build(line, window);
        else BuildWhileTheWindowOpens(line);

        if (line.Text(Option.NewWorld) is { } name)
            QuickStart.NewWorld(name, line.Number<uint>(Option.Seed) ?? 0, withKit: line.Has(Option.Kit));
        else if (line.Text(Option.SavedWorld) is { } saved) QuickStart.EnterWorld(saved);
        else if (line.Has(Option.Editor)) MapEditorSceneLoader.Enter();
    }

    /// <summary>For frames in real time only; a scenario does not feel a wait, and would pay for code it never runs.</summary>
    public static Task Precompile()
    {
        return new Precompiler(typeof(Main).Assembly, typeof(App).Assembly).Begin(isUrgent: MakesWorlds);

        static bool MakesWorlds(Type type) =>
            type.Namespace is "Thornveil.WorldGeneration" or "Thornveil.MapEditor" || type == typeof(TileGrid);
    }

    public static Window OpenWindow(CommandLine line)
    {
        var (width, height) = WindowSize(line);
        return Window.Open(Title, width, height, SuitsDisplay(line));
    }

    static void BuildWhileTheWindowOpens(CommandLine line)
    {
        var (width, height) = WindowSize(line);
        var firstFrame = new FirstFrameAssets(nameof(ScenePortal));
        Window.OpenBeside(Title, width, height, SuitsDisplay(line), window => Build(line, window), onceOpen: () =>
        {
            if (!IsScenario(line) && !line.Has(Option.RecordSound)) Mixer.PlayThrough(new Speakers());
            firstFrame.Upload();
            Window.Current!.Icon = ContentFolder.PathOf("interface/island.png");
        });
    }

    static void Build(CommandLine line, Window? window)
    {
        bool isScenario = IsScenario(line);
        window?.IgnoresPeople = isScenario;
        App.Start(new(line.Text(Option.Data) ?? DataFolder.DefaultFor("Thornveil"))
        {
            Front = window,
            Seed = isScenario ? ScenarioSeed : null,
            FaultsAreFatal = isScenario,
        });

        Developer.IsOn = line.Has(Option.DeveloperAids);
        if (line.Text(Option.Server) is { } server) RelayAddress.Current = RelayAddress.Parse(server)
            ?? throw new StartException($"A server is written like {RelayAddress.DefaultServerUrl}, not \"{server}\".");
        if (line.Text(Option.RecordSound) is { } file) Mixer.PlayThrough(Writing(file, path => new WavRecorder(path)));
        PanelGamePortal.ShowMapEditorEntry = line.Has(Option.Editor);
        Startup.Launch();

        // A scenario meets only the creatures that it asks for.
        World.Default!.GetSystem<NatureCreateAnalysisSystem>().Enabled = !isScenario;
    }

    static (int Width, int Height) WindowSize(CommandLine line)
    {
        if (line.Text(Option.Size) is not { } size) return (Screen.DesignWidth, Screen.DesignHeight);
        return size.Split('x') is [var across, var down]
            && short.TryParse(across, out short width) && short.TryParse(down, out short height) && width > 0 && height > 0
            ? (width, height)
            : throw new StartException($"A size is written like 1334x750, not \"{size}\".");
    }

    /// <summary>A scenario looks the same on every machine.</summary>
    static bool SuitsDisplay(CommandLine line) => !line.Has(Option.Size) && !IsScenario(line);

    static bool IsScenario(CommandLine line) => line.Has(Option.Scenario) || line.Has(Option.Follow);

    /// <summary>Nobody may be there to answer a box.</summary>
    static bool RunsAlone(CommandLine line) => line.Has(Option.Frames) || line.Has(Option.Headless);

    static bool IsReason(Exception e) => e is StartException or ContentException;

    /// <summary>Makes a file or folder that the command line names.</summary>
    static T Writing<T>(string path, Func<string, T> make)
    {
        try
        {
            return make(path);
        }
        catch (Exception e) when (SafeFile.IsFailure(e) || e is ArgumentException)
        {
            throw new StartException($"Nothing can be written to \"{path}\": {e.Message}", e);
        }
    }

    /// <summary>A box waits for a click, so only those who start the game to play get one. All else may be a script's.</summary>
    static void PlayOrTellWhyNot(CommandLine line)
    {
        try
        {
            Play(line);
        }
        catch (Exception e) when (!RunsAlone(line))
        {
            // Left uncaught, a fault would end the process without a word and without its log.
            if (!IsReason(e)) Log.Error("[Launcher] A fault has ended the game", e);

            // The box may stay open for long. Neither the log nor friends in the room must wait for it.
            App.Stop();
            Notice.Show(InPlainWords(e));
            throw IsReason(e) ? e : new StartException("A fault has ended the game.", e);
        }
    }

    /// <summary>For the box. The plain one of X11 has no Chinese letters.</summary>
    static string InPlainWords(Exception e) => (e, OperatingSystem.IsLinux()) switch
    {
        (DataFolderInUseException, true) => "The game is running already; close it first.",
        (DataFolderInUseException, false) => "游戏已经在运行了，请先关闭它。",
        _ when IsReason(e) => e.Message,
        (_, true) => $"A fault has ended the game. {LogMono.FileName} in the folder of your saves tells more.",
        (_, false) => $"游戏出错，只能退出。\n详情见存档文件夹里的 {LogMono.FileName}。",
    };

    static void Play(CommandLine line)
    {
        int frames = line.Number(Option.Frames) ?? int.MaxValue;
        Start(line);
        if (!RunsAlone(line) && !Font.IsChinese) Notice.Show(Font.NoChinese);
        MonoLinker.Instance.StartRoutine(PrecompileAfterTheFirstPicture());
        try
        {
            App.Run(frames);
        }
        catch
        {
            // It cannot go on, but what has been played is still saved.
            App.SaveAtOnce();
            throw;
        }
    }

    /// <summary>Any earlier, its threads would compete with the start for the compiler and for fresh memory.</summary>
    static IEnumerator PrecompileAfterTheFirstPicture()
    {
        long start = Clock.Frame;
        yield return Wait.Until(() => Clock.Frame > start + 1);
        Precompile();
    }

    static void PrintOrder(CommandLine line)
    {
        Start(line.With(Option.Headless.Name));
        Console.Write(World.Default!.DescribeOrder());
    }

    static void PrintTables(CommandLine line)
    {
        Start(line.With(Option.Headless.Name));
        if (line.Has(Option.Tables)) TableListing.PrintCounts();
        if (line.Number(Option.Record) is { } id) TableListing.PrintRecords(id);
    }
}
