using Engine.Animation;
using Engine.Audio;
using Engine.Entities;
using Engine.Graphics;
using Engine.Input;
using Engine.Interface;
using Engine.Resources;
using Engine.Scene;
using Engine.Storage;
using Engine.Text;
using Engine.Time;

namespace Engine.Hosting;

/// <summary>The running program: its start, its frame and its end. After <see cref="Stop"/> it can start afresh.</summary>
public static class App
{
    public const int FullFrameRate = 60;

    static AppOptions? options;

    /// <summary>The end has come, and everything still stands. Like <see cref="Stopped"/>, it is for one run.</summary>
    public static event Action? Quitting;

    /// <summary>The player wants to close the window; a listener that returns false keeps it open. For one run.</summary>
    public static event Func<bool>? Closing;

    /// <summary>World and scene are gone: whoever keeps static state drops it now.</summary>
    public static event Action? Stopped;

    /// <summary>The window has gained or lost the keyboard. For one run.</summary>
    public static event Action<bool>? FocusChanged;

    /// <summary>The window was hidden or shown again; frames go on meanwhile. For one run.</summary>
    public static event Action<bool>? PauseChanged;

    public static bool HasFocus { get; internal set => Announce(ref field, value, FocusChanged); } = true;
    public static bool IsPaused { get; internal set => Announce(ref field, value, PauseChanged); }

    public static bool IsRunning => options is not null;
    public static IFront? Front => options?.Front;
    public static bool IsHeadless => Front is null;
    public static bool WantsToQuit { get; private set; }

    /// <summary>For those who listen to <see cref="Closing"/>: nothing can be put off any more.</summary>
    public static bool IsLastFrame { get; private set; }

    public static int TargetFrameRate { get; set; }

    public static void Start(AppOptions wanted)
    {
        if (IsRunning) throw new InvalidOperationException("The application is running already.");
        DataFolder.Open(wanted.DataFolder);
        Preferences.Load();
        options = wanted;
        WantsToQuit = false;
        TargetFrameRate = FullFrameRate;

        Log.Reset();
        Log.FaultsAreFatal = wanted.FaultsAreFatal;
        Clock.Restart(scripted: wanted.Seed is not null);
        Chance.Restart(wanted.Seed);
        Assets.Reset();
        RegisterFormats();
    }

    /// <summary>Makes the world that the frame runs.</summary>
    public static World CreateDefaultWorld(IEnumerable<Type> systems) => World.Default = new World(systems);

    /// <summary>One frame that counts as the given time.</summary>
    public static void Step(double seconds = Clock.FixedStep)
    {
        Clock.Advance(seconds);
        Front?.ReadInput();
        InputFeed.BeginFrame();
        Pointers.Update();
        MainThread.RunPosted();

        World.Default?.Simulate(Clock.Delta);

        SceneTree.Update();
        Tweens.Update();
        SceneTree.LateUpdate();

        World.Default?.Present();
        SceneTree.EndFrame();
        Mixer.Update(Clock.UnscaledDelta);
        Glyphs.Tidy();
        Front?.Draw();
        if (!Clock.IsScripted && !Screen.IsCovered) SteadyCollector.EndFrame();
    }

    /// <summary>Frames in real time, until somebody quits.</summary>
    public static void Run(int maxFrames = int.MaxValue)
    {
        EndSignals.Heed();
        var limiter = new FrameLimiter();
        for (int frame = 0; frame < maxFrames && !WantsToQuit; frame++)
            Step(limiter.NextFrame(FrameRateFor(TargetFrameRate, Front?.IsOnBattery == true), isExact: !IsPaused));
    }

    /// <summary>
    /// A limit below the full rate is there to save power, so it applies on battery only. Each frame then has the same number
    /// of physics steps, or all that moves would judder: 45 becomes 60.
    /// </summary>
    internal static int FrameRateFor(int asked, bool onBattery)
    {
        if (asked > FullFrameRate) return asked;
        if (asked <= 0 || !onBattery) return FullFrameRate;
        int stepsAFrame = (int)MathF.Round((float)FullFrameRate / asked);
        return FullFrameRate / stepsAFrame;
    }

    /// <summary>The run ends after this frame.</summary>
    public static void Quit() => WantsToQuit = true;

    /// <summary>What the window's close button does.</summary>
    public static void AskToClose()
    {
        if (MayClose()) Quit();
    }

    /// <summary>
    /// Saves what closing the window would, when perhaps no frame follows. If one does, the game simply goes on. False when
    /// something could not be saved.
    /// </summary>
    public static bool SaveAtOnce()
    {
        IsLastFrame = true;
        bool isSaved = MayClose();
        IsLastFrame = false;
        return isSaved;
    }

    public static void Stop()
    {
        if (!IsRunning) return;
        // Whatever fails on the way out, the rest must still be cleaned up.
        Log.FaultsAreFatal = false;
        RaiseOnce(ref Quitting);
        World.Default?.Dispose();
        SceneTree.Clear();
        Tweens.KillAll();
        EffectStage.Shared = new();
        RaiseOnce(ref Stopped);
        InputFeed.Reset();
        Pointers.Reset();
        Screen.Reset();
        Closing = null;
        FocusChanged = null;
        PauseChanged = null;
        HasFocus = true;
        IsPaused = false;
        Mixer.Reset();
        MainThread.Clear();
        Preferences.FlushNow();
        DataFolder.Close();
        options = null;
    }

    /// <summary>Lets the lower folders of the engine load the kinds of file that only the higher ones know.</summary>
    static void RegisterFormats()
    {
        Assets.AddReader(".xml", TemplateFile.Load);
        Assets.AddReader(".png", Sprite.FromFile);
        Assets.AddReader(".png", LoadedTexture.FromFile);
        Assets.AddReader(".opus", SoundFile.Read);
        SettingValues.AddParser(Sprite.Load);
        AnimationParsers.Register();
        SkinFile.Register();
    }

    static bool MayClose()
    {
        foreach (var mayClose in Delegate.EnumerateInvocationList(Closing))
            if (!mayClose()) return false;
        return true;
    }

    static void Announce(ref bool state, bool value, Action<bool>? listeners)
    {
        if (state == value) return;
        state = value;
        listeners?.Invoke(value);
    }

    static void RaiseOnce(ref Action? listeners)
    {
        var due = listeners;
        listeners = null;
        foreach (var listener in Delegate.EnumerateInvocationList(due))
        {
            try { listener(); }
            catch (Exception e) when (Log.Survives(e, typeof(App))) { }
        }
    }
}
