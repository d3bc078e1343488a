using Engine.Entities;
using Engine.Graphics;
using Engine.Hosting;
using Engine.Input;
using Engine.Time;
using Thornveil.Network;
using ThornveilCreatureSystem;
using ThornveilUnitComponent;
using Vesk.Framework;

namespace Thornveil.Scenarios;

/// <summary>
/// Each bout takes the player somewhere else with another bag. Now and then he leaves in the midst of it, and fidgets while the
/// world loads.
/// </summary>
sealed class WorldHaunt(Monkey monkey) : Haunt(monkey)
{
    const int BoutsAVisit = 5;

    /// <summary>A little more than the player's reach.</summary>
    const float Near = 4.5f;

    const float SecondsToRest = 75, LongFrame = 0.1f;

    /// <summary>Beyond a spell's own times: his arm has to rise, and the dead take a second.</summary>
    const float SecondsToSpare = 1.5f;

    /// <summary>High above the coast there is nothing but air.</summary>
    static readonly Vector2 Sky = new(100, 490);

    static readonly Key[] Steering = [Key.A, Key.D, Key.W, Key.S, Key.Space, Key.LeftControl];
    static readonly Key[] PanelKeys = [Key.C, Key.V, Key.M, Key.J];

    int bouts;

    enum Exit { Window, Title, Gate }

    /// <summary>He has found the way back to the main menu, where he might delete what he is to come back to.</summary>
    static bool IsBoundForTheTitle => !Facade.Instance.HasProxies || Views.GetActiveView<PanelGamePortal>() is not null;

    static bool IsAPanelOpen => MonkeyChecks.OpenPanels().Any();

    Antic[] Antics =>
    [
        new(80, () => Monkey.Toggle(new(Chance.Pick(Steering)))),
        new(120, PointNearby),
        new(30, PointAtFurniture),
        new(60, () => Monkey.Tap(new(Button: MouseButton.Right))),
        new(10, () => Monkey.Tap(new(Key.Tab))),
        new(6, () => Monkey.Tap(new(Key.B))),
        new(4, () => Monkey.Tap(new(Key.Q))),
        new(10, () => Monkey.Tap(new(Key.E))),
        new(10, () => Monkey.Tap(new(Key.R))),
        new(4, () => Monkey.Tap(new(Chance.Pick(PanelKeys)))),
        new(15, () => Monkey.Tap(Chance.Pick(Controls.Table).Control)),
        new(60, () => { if (IsAPanelOpen) Monkey.ClickInterface(); }),
        new(20, () => { if (IsAPanelOpen) Monkey.Tap(new(Key.Escape)); }),
        new(1, () => Saves.SaveGame()),
        new(2, Hurt),
        new(4, CastASpell),
    ];

    public override void PlayBout()
    {
        GoIntoAWorld();
        MonkeyGround.FillBag(Chance);
        MonkeyGround.Travel(Chance);
        MonkeyEncounters.Arrange(Chance);
        MonkeyGround.Furnish(Chance);
        Monkey.ChangeMood(Antics);
        for (int frame = 0; (frame < FramesABout || Monkey.KeepsStill) && !App.WantsToQuit && !IsBoundForTheTitle; frame++)
        {
            Monkey.PlayFrame();
            if (QuickStart.IsPlaying) MonkeyChecks.NothingIsAstray();
        }
        bouts++;
        if (bouts % BoutsAVisit == 0 && !Monkey.Stays && QuickStart.IsPlaying && !App.WantsToQuit)
            LeaveAndReturn(Chance.Pick(Enum.GetValues<Exit>()));
        Settle();

        // He has found the button that ends the game.
        while (App.WantsToQuit)
        {
            LeaveAndReturn(Exit.Window);
            Settle();
        }
        MonkeyChecks.HeCanPlayOn(Player);
    }

    /// <summary>He hangs where nothing happens until bullets and buffs have ended and the piles are swept up.</summary>
    public override void Rest()
    {
        // The finer the picture that he has chosen, the larger are the textures for it.
        SettingProxy.Instance.ApplyQualityPreset(SettingModel.DefaultQualityLevelIndex);
        World.Default!.GetSystem<NatureCreateAnalysisSystem>().Enabled = false;
        for (float rested = 0; rested < SecondsToRest; rested += LongFrame)
        {
            Actors.Entities.PlaceUnit(Actors.Find("player"), Sky);
            Player.Frame(LongFrame);
        }
        MonkeyEncounters.RemoveWhatStaysForGood();
        MonkeyGround.RemoveLandmarks();
        base.Rest();
    }

    void Settle()
    {
        // Letting go is a click too, and it may be the one that leaves the world. That goes on when Esc has closed the panel:
        // an earlier save ends first, and then the world stands still for the last one.
        TakeHandsOff();
        Player.Until(() => App.WantsToQuit || !(Saves.IsSaving || NetGameBootstrap.IsRoomSimulationPaused
            || Views.GetActiveView<PanelGameSettings>() is { IsLeaving: true }), "he cannot leave");
        if (IsBoundForTheTitle)
        {
            Player.Until(() => Facade.Instance.HasProxies, "the title did not come");
            QuickStart.EnterWorld(WorldCtrl.Instance.WorldInfo.worldName);
        }

        Player.UntilPlaying();
        MonkeyChecks.EscapeFromPanels(Player);
        Player.UntilPlaying();
    }

    void LeaveAndReturn(Exit exit)
    {
        if (exit == Exit.Gate)
        {
            Facade.Instance.SendCommand(CtrlName.WorldCtrl, WorldCtrl.CHANGE_WORLD);
            Monkey.PlayUntil(() => Views.GetActiveView<PanelChangeWorldLoading>() is null);
            return;
        }

        if (exit == Exit.Window) Player.PlayStep(Words.Split("close window"));
        else SaveAtOnce();
        if (!Saves.LastSaveSucceeded) throw new StepFailure("the last save failed");
        var world = WorldCtrl.Instance.WorldInfo.worldName;
        var owned = MonkeyChecks.Belongings();
        var land = new Landscape();

        Player.PlayStep(Words.Split(exit == Exit.Window ? "start" : "leave world"));
        QuickStart.EnterWorld(world);
        Monkey.PlayUntil(() => WorldCtrl.Instance.IsWorldReady);
        MonkeyChecks.MustBeTheSame(owned, MonkeyChecks.Belongings());
        land.MustStillBeSo();
        Monkey.PlayUntil(() => QuickStart.IsPlaying);
    }

    void PointNearby() => InputFeed.MoveMouse(Camera.Main!.WorldToScreen(MonkeyGround.Feet + Monkey.Spread() * Near));

    void PointAtFurniture()
    {
        var corner = TileManager.Instance.Grid.At(MonkeyGround.Feet - new Vector2(Near));
        int side = (int)(2 * Near);
        Cell[] usable = [.. corner.Grid.Box(corner.I, corner.J, side, side).Where(cell => cell.Data.CanInteractive)];
        if (usable.Length > 0) InputFeed.MoveMouse(Camera.Main!.WorldToScreen(Chance.Pick(usable).Center));
    }

    /// <summary>No spell would be finished among the other antics, so he keeps still, every other time for long enough.</summary>
    void CastASpell()
    {
        if (!QuickStart.IsPlaying || IsAPanelOpen) return;
        InputFeed.LetGoOfEverything();
        InputManager.Instance!.BuildMode = false;
        var spell = Chance.Next(2) == 0 && Monkey.Coverage.SpellsNotCast is [_, ..] untried ? Chance.Pick(untried)
            : Chance.Pick([.. ConfigManager.Instance.MagicDataMap]);
        MonkeyEncounters.HandASpell(spell, Chance);
        PointNearby();
        GameAction.Use.Press();
        int enough = (int)((spell.CastTime + Math.Max(0, spell.GatherTime) + SecondsToSpare) / Clock.FixedStep);
        Monkey.KeepStill(Chance.Pick([10, 40, enough, enough]), then: () => GameAction.Use.Release());
    }

    void Hurt() => Actors.Entities.Create(new UnitAttackRectComponent
    {
        attackRect = new(MonkeyGround.Feet, Vector2.One),
        damage = Chance.Pick([1, 10, 30, 1000]),
        destoryEntityAfterAttack = true,
    });
}
