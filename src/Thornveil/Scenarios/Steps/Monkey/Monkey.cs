using Engine.Entities;
using Engine.Graphics;
using Engine.Hosting;
using Engine.Input;
using Engine.Interface;
using Engine.Time;
using ThornveilUnitComponent;
using ThornveilWorldSystem;
using Vesk.Framework;

namespace Thornveil.Scenarios;

/// <summary>Hands without a plan, at a machine that has its moods.</summary>
sealed class Monkey
{
    /// <summary>A little more than the player's reach.</summary>
    const float Near = 4.5f;

    const int MostFramesToLoad = 20_000;

    /// <summary>In tenths of how often an antic usually comes.</summary>
    static readonly int[] Zeal = [0, 1, 10, 40];

    static readonly Key[] Steering = [Key.A, Key.D, Key.W, Key.S, Key.Space, Key.LeftControl];
    static readonly Key[] PanelKeys = [Key.C, Key.V, Key.M, Key.J];
    static readonly Key[] Editing = [Key.Enter, Key.Backspace, Key.Delete, Key.Left, Key.Right, Key.Home];
    static readonly string[] Scribbles = ["荆棘", "<color=red>", "</b>", "{0}", "\U0001F335", " ", new('长', 300)];
    static readonly (int Width, int Height)[] Sizes = [(1334, 750), (1000, 750), (640, 480), (3440, 1440), (1921, 1079)];

    readonly ScenarioPlayer player;
    readonly Random chance;
    readonly (int InAThousandFrames, Action Do)[] antics;
    (int InAThousandFrames, Action Do)[] mood = [];
    double frameSeconds;
    int stillFrames;

    public Monkey(ScenarioPlayer player, Random chance)
    {
        this.player = player;
        this.chance = chance;
        antics =
        [
            (80, () => Toggle(new(chance.Pick(Steering)))),
            (120, () => PointAt(Camera.Main!.WorldToScreen(MonkeyGround.Feet + Spread() * Near))),
            (15, () => PointAt(Screen.Size * (Vector2.One + Spread() * 1.1f) / 2)),
            (30, PointAtFurniture),
            (15, () => PointAtInterface()),
            (15, () => { if (PointAtInterface()) Tap(new(Button: MouseButton.Left)); }),
            (50, () => Toggle(new(Button: MouseButton.Left))),
            (50, () => Toggle(new(Button: MouseButton.Right))),
            (60, () => Tap(new(Button: MouseButton.Right))),
            (50, () => InputFeed.TurnWheel(Spread() * 3)),
            (10, () => Tap(new(Key.Tab))),
            (6, () => Tap(new(Key.B))),
            (4, () => Tap(new(Key.Q))),
            (10, () => Tap(new(Key.E))),
            (10, () => Tap(new(Key.R))),
            (4, () => Tap(new(chance.Pick(PanelKeys)))),
            (15, () => Tap(chance.Pick(Controls.Table).Control)),
            (60, () => { if (MonkeyChecks.OpenPanels().Any() && PointAtInterface()) Tap(new(Button: MouseButton.Left)); }),
            (2, () => Tap(new(Key.Escape))),
            (20, () => { if (MonkeyChecks.OpenPanels().Any()) Tap(new(Key.Escape)); }),
            (15, () => Tap(new(chance.Pick(Editing)))),
            (30, () => { if (TextInput.IsActive) InputFeed.Type(chance.Pick(Scribbles)); }),
            (3, InputFeed.LetGoOfEverything),
            (2, Resize),
            (15, () => frameSeconds = chance.Pick([0.001, 0.007, 0.04, 0.1, 0.5, 3])),
            (1, () => World.Default!.GetSystem<ThornveilSaveSystem>().SaveGame()),
            (2, Hurt),
            (4, CastASpell),
        ];
    }

    /// <summary>No dig is finished while the pointer flits about, so each mood favours some antics and drops others.</summary>
    public void ChangeMood() =>
        mood = [.. antics.Select(antic => (antic.InAThousandFrames * chance.Pick(Zeal) / 10, antic.Do))];

    public void PlayFrame()
    {
        frameSeconds = Clock.FixedStep;
        if (stillFrames > 0 && --stillFrames == 0) GameAction.Use.Release();
        foreach (var (often, antic) in mood)
            if (stillFrames == 0 && chance.Next(1000) < often) antic();
        player.Frame(frameSeconds);
    }

    public void PlayUntil(Func<bool> isLoaded)
    {
        for (int frame = 0; !isLoaded(); frame++)
        {
            if (frame == MostFramesToLoad) throw new StepFailure("the loading never ends");
            PlayFrame();
        }
    }

    static void PointAt(Vector2 pixel) => InputFeed.MoveMouse(pixel);

    static void Toggle(Control control) => control.Feed(!control.IsDown);

    static void Tap(Control control)
    {
        control.Feed(isDown: true);
        control.Feed(isDown: false);
    }

    Vector2 Spread() => new Vector2(chance.NextSingle(), chance.NextSingle()) * 2 - Vector2.One;

    void PointAtFurniture()
    {
        var corner = TileManager.Instance.Grid.At(MonkeyGround.Feet - new Vector2(Near));
        int side = (int)(2 * Near);
        Cell[] usable = [.. corner.Grid.Box(corner.I, corner.J, side, side).Where(cell => cell.Data.CanInteractive)];
        if (usable.Length > 0) PointAt(Camera.Main!.WorldToScreen(chance.Pick(usable).Center));
    }

    /// <summary>Somewhere on anything that takes the pointer and is not covered.</summary>
    bool PointAtInterface()
    {
        Vector2[] spots =
        [
            .. from node in Facade.Instance.ViewCore.UIRoot.Walk()
            where node.ActiveInHierarchy && Pointers.HandlerOf<IPointerHandler>(node) == node
            let spot = node.Rect().LocalToScreen(node.Rect().Rect.Center + Spread() * node.Rect().Rect.Size / 2)!.Value
            where Pointers.NodeAt(spot)?.IsWithin(node) == true
            select spot,
        ];
        if (spots.Length > 0) PointAt(chance.Pick(spots));
        return spots.Length > 0;
    }

    /// <summary>No spell would be finished among the other antics, so he keeps still for a while.</summary>
    void CastASpell()
    {
        if (!QuickStart.IsPlaying || MonkeyChecks.OpenPanels().Any()) return;
        InputFeed.LetGoOfEverything();
        InputManager.Instance!.BuildMode = false;
        MonkeyLife.HandASpell(chance);
        PointAt(Camera.Main!.WorldToScreen(MonkeyGround.Feet + Spread() * Near));
        GameAction.Use.Press();
        stillFrames = chance.Pick([10, 40, 110]);
    }

    void Resize()
    {
        var (width, height) = chance.Pick(Sizes);
        if (App.IsHeadless) Screen.Resize(width, height);
    }

    void Hurt() => Cast.Entities.Create(new UnitAttackRectComponent
    {
        attackRect = new(MonkeyGround.Feet, Vector2.One),
        damage = chance.Pick([1, 10, 30, 1000]),
        destoryEntityAfterAttack = true,
    });
}
