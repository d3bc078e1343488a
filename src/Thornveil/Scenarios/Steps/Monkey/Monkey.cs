using Engine.Graphics;
using Engine.Hosting;
using Engine.Input;
using Engine.Interface;
using Engine.Scene;
using Engine.Time;
using Thornveil.Launch;
using Vesk.Framework;

namespace Thornveil.Scenarios;

readonly record struct Antic(int InAThousandFrames, Action Do);

/// <summary>Hands without a plan, at a machine that has its moods. Each <see cref="Haunt"/> adds antics of its own.</summary>
sealed class Monkey
{
    const int MaxFramesToLoad = 20_000, Fingers = 2;

    /// <summary>In tenths of how often an antic usually comes.</summary>
    static readonly int[] Zeal = [0, 1, 10, 40];

    static readonly Key[] Editing = [Key.Enter, Key.Backspace, Key.Delete, Key.Left, Key.Right, Key.Home];
    static readonly (int Width, int Height)[] Sizes = [(1334, 750), (1000, 750), (640, 480), (3440, 1440), (1921, 1079)];

    static readonly string[] Scribbles =
        ["荆棘", "<color=red>", "</b>", "{0}", "\U0001F335", " ", "7", "64", "-1", "../", "CON", ".", new('长', 300)];

    readonly Antic[] everywhere;
    Antic[] mood = [];
    double frameSeconds;
    int stillFrames;
    Action? afterStillness;

    public Monkey(ScenarioPlayer player)
    {
        Player = player;
        Chance = new(player.Line.Number(Option.Seed) ?? 1);
        everywhere =
        [
            new(15, () => InputFeed.MoveMouse(Anywhere())),
            new(2, DragOutOfTheWindow),
            new(15, PointAtInterface),
            new(15, ClickInterface),
            new(50, () => Toggle(new(Button: MouseButton.Left))),
            new(50, () => Toggle(new(Button: MouseButton.Right))),
            new(50, () => InputFeed.TurnWheel(Spread() * 3)),
            new(10, MoveAFinger),
            new(2, () => Tap(new(Key.Escape))),
            new(15, () => Tap(new(Chance.Pick(Editing)))),
            new(30, () => { if (TextInput.IsActive) InputFeed.Type(Chance.Pick(Scribbles)); }),
            new(3, InputFeed.LetGoOfEverything),
            new(2, Resize),
            new(15, () => frameSeconds = Chance.Pick([0.001, 0.007, 0.04, 0.1, 0.5, 3])),
        ];
    }

    public ScenarioPlayer Player { get; }
    public Random Chance { get; set; }
    public MonkeyCoverage Coverage { get; } = new();

    /// <summary>Every way out of a world or the program asks first, so he stays by waving all questions away.</summary>
    public bool Stays { get; set; }

    public bool KeepsStill => stillFrames > 0;

    static ViewCore Views => Facade.Instance.ViewCore;

    public static void Toggle(Control control) => control.Feed(!control.IsDown);

    public static void Tap(Control control)
    {
        control.Feed(isDown: true);
        control.Feed(isDown: false);
    }

    /// <summary>No dig is finished while the pointer flits about, so each mood favours some antics and drops others.</summary>
    public void ChangeMood(Antic[] local, bool nothingElse = false)
    {
        mood = [.. local.Concat(nothingElse ? [] : everywhere).Select(WithSomeZeal)];
        stillFrames = 0;

        Antic WithSomeZeal(Antic antic) => antic with { InAThousandFrames = antic.InAThousandFrames * Chance.Pick(Zeal) / 10 };
    }

    public void KeepStill(int frames, Action then)
    {
        stillFrames = frames;
        afterStillness = then;
    }

    public void PlayFrame()
    {
        frameSeconds = Clock.FixedStep;
        if (stillFrames > 0)
        {
            stillFrames--;
            if (stillFrames == 0) afterStillness!();
        }
        foreach (var (often, antic) in mood)
            if (stillFrames == 0 && Chance.Next(1000) < often) antic();
        Player.Frame(frameSeconds);
        Coverage.Note();
        if (Stays && Views.GetActiveView<PanelAlert>() is { } question) Views.Hide(question);
    }

    public void PlayUntil(Func<bool> isLoaded)
    {
        for (int frame = 0; !isLoaded(); frame++)
        {
            if (frame == MaxFramesToLoad) throw new StepFailure("the loading never ends");
            PlayFrame();
        }
    }

    public Vector2 Spread() => new Vector2(Chance.NextSingle(), Chance.NextSingle()) * 2 - Vector2.One;

    public Vector2 Anywhere() => Screen.Size * (Vector2.One + Spread()) / 2;

    public void ClickInterface() => ClickWithin(Views.UIRoot);

    public void ClickWithin(SceneObject part)
    {
        if (SpotWithin(part) is not { } spot) return;
        InputFeed.MoveMouse(spot);
        Tap(new(Button: MouseButton.Left));
    }

    /// <summary>Somewhere on anything that takes the pointer and is not covered.</summary>
    public Vector2? SpotWithin(SceneObject part)
    {
        SceneObject[] nodes = [.. part.Walk().Where(node => node.ActiveInHierarchy && node.Get<IPointerHandler>() is not null)];
        Chance.Shuffle(nodes);
        foreach (var node in nodes)
        {
            var box = node.Box();
            if (box.LocalToScreen(box.Rect.Center + Spread() * box.Rect.Size / 2) is not { } spot) continue;
            bool isOnScreen = spot == Vector2.Clamp(spot, Vector2.Zero, Screen.Size);
            if (isOnScreen && Pointers.NodeAt(spot)?.IsWithin(node) == true) return spot;
        }
        return null;
    }

    void PointAtInterface()
    {
        if (SpotWithin(Views.UIRoot) is { } spot) InputFeed.MoveMouse(spot);
    }

    /// <summary>Only during a drag does a window hear of a pointer outside it.</summary>
    void DragOutOfTheWindow()
    {
        InputFeed.Press(MouseButton.Left);
        InputFeed.MoveMouse(Anywhere() + Spread() * Screen.Size);
        InputFeed.Release(MouseButton.Left);
        InputFeed.MoveMouse(Anywhere());
    }

    void MoveAFinger()
    {
        int finger = Chance.Next(1, Fingers + 1);
        if (Touches.Find(finger) is not { } touch)
            InputFeed.Finger(finger, SpotWithin(Views.UIRoot) ?? Anywhere(), TouchStage.Began);
        else if (Chance.Next(2) == 0) InputFeed.Finger(finger, Vector2.Lerp(touch.Position, Anywhere(), 0.3f), TouchStage.Moved);
        else InputFeed.Finger(finger, touch.Position, TouchStage.Ended);
    }

    void Resize()
    {
        var (width, height) = Chance.Pick(Sizes);
        if (App.IsHeadless) Screen.Resize(width, height);
    }
}
