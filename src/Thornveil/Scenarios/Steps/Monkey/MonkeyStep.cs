using Engine.Entities;
using Engine.Hosting;
using Engine.Input;
using ThornveilWorldSystem;
using Vesk.Framework;

namespace Thornveil.Scenarios;

/// <summary>
/// Abuses the whole game. Each bout takes the player somewhere else with another bag, lets the <see cref="Monkey"/> loose, and
/// then looks whether he could play on. Now and then he leaves in the midst of it, and fidgets while the world loads.
/// </summary>
sealed class MonkeyStep() : Step(
    "monkey N bouts seed N", "random keys, clicks and mishaps, all over the world and with every item; fails if anything sticks")
{
    const int FramesABout = 480, BoutsAVisit = 5;

    enum Exit { Window, Title, Gate }

    static ThornveilSaveSystem Saves => World.Default!.GetSystem<ThornveilSaveSystem>();

    static ViewCore Views => Facade.Instance.ViewCore;

    /// <summary>He has found the way back to the main menu, where he might delete what he is to come back to.</summary>
    static bool IsBoundForTheTitle => !Facade.Instance.HasProxies || Views.GetActiveView<PanelGamePortal>() is not null;

    public override void Play(Words words, ScenarioPlayer player)
    {
        int bouts = words.Int();
        if (!words.TryTake("bouts", "seed")) throw new StepFailure($"it is written \"{Usage}\"");
        var chance = new Random(words.Int());
        var monkey = new Monkey(player, chance);
        var diary = new MonkeyDiary();

        for (int bout = 1; bout <= bouts; bout++)
        {
            MonkeyGround.FillBag(chance);
            MonkeyGround.Travel(chance);
            MonkeyLife.Arrange(chance);
            MonkeyGround.Furnish(chance);
            monkey.ChangeMood();
            for (int frame = 0; frame < FramesABout && !App.WantsToQuit && !IsBoundForTheTitle; frame++)
            {
                monkey.PlayFrame();
                if (!QuickStart.IsPlaying) continue;
                MonkeyChecks.NothingIsAstray();
                diary.Note();
            }
            if (bout % BoutsAVisit == 0 && QuickStart.IsPlaying && !App.WantsToQuit)
                LeaveAndReturn(chance.Pick(Enum.GetValues<Exit>()), monkey, player);
            Settle(player);

            // He has found the button that ends the game.
            while (App.WantsToQuit)
            {
                LeaveAndReturn(Exit.Window, monkey, player);
                Settle(player);
            }
            MonkeyChecks.HeCanPlayOn(player);
        }
        Console.WriteLine(diary);
    }

    static void Settle(ScenarioPlayer player)
    {
        InputFeed.LetGoOfEverything();
        player.Until(() => Views.GetActiveView<PanelGameSettings>() is not { IsLeaving: true }
            || App.WantsToQuit, "he cannot leave");
        if (IsBoundForTheTitle)
        {
            player.Until(() => Facade.Instance.HasProxies, "the title did not come");
            QuickStart.EnterWorld(WorldCtrl.Instance.WorldInfo.worldName);
        }

        player.UntilPlaying();
        MonkeyChecks.EscapeFromPanels(player);
        player.UntilPlaying();
    }

    static void LeaveAndReturn(Exit exit, Monkey monkey, ScenarioPlayer player)
    {
        if (exit == Exit.Gate)
        {
            Facade.Instance.SendCommand(CtrlName.WorldCtrl, WorldCtrl.CHANGE_WORLD);
            monkey.PlayUntil(() => QuickStart.IsPlaying);
            return;
        }

        if (exit == Exit.Window) App.AskToClose();
        else SaveAtOnce();
        if (!Saves.LastSaveSucceeded) throw new StepFailure("the last save failed");
        var world = WorldCtrl.Instance.WorldInfo.worldName;
        var owned = MonkeyChecks.Belongings();

        player.Take(Words.Split(exit == Exit.Window ? "start" : "leave world"));
        QuickStart.EnterWorld(world);
        monkey.PlayUntil(() => WorldCtrl.Instance.IsWorldReady);
        MonkeyChecks.StillHas(owned);
        monkey.PlayUntil(() => QuickStart.IsPlaying);
    }

    static void SaveAtOnce()
    {
        Saves.FinishNow();
        Saves.SaveGame();
        Saves.FinishNow();
    }
}
