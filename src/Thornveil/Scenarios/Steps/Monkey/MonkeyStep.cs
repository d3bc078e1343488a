using Engine.Entities;
using Engine.Hosting;
using Engine.Input;
using ThornveilWorldSystem;

namespace Thornveil.Scenarios;

/// <summary>
/// Abuses the whole game. Each bout takes the player somewhere else with another bag, lets the <see cref="Monkey"/> loose, and
/// then looks whether he could play on.
/// </summary>
sealed class MonkeyStep() : Step(
    "monkey N bouts seed N", "random keys, clicks and mishaps, all over the world and with every item; fails if anything sticks")
{
    const int FramesABout = 480, BoutsAVisit = 5;

    public override void Play(Words words, ScenarioPlayer player)
    {
        int bouts = words.Int();
        if (!words.TryTake("bouts", "seed")) throw new StepFailure($"it is written \"{Usage}\"");
        var chance = new Random(words.Int());
        var monkey = new Monkey(chance);

        for (int bout = 1; bout <= bouts; bout++)
        {
            MonkeyGround.FillBag(chance);
            MonkeyGround.Travel(chance);
            MonkeyGround.Furnish(chance);
            monkey.ChangeMood();
            for (int frame = 0; frame < FramesABout && !App.WantsToQuit; frame++)
            {
                monkey.PlayFrame();
                MonkeyChecks.NothingIsAstray();
            }
            InputFeed.LetGoOfEverything();
            if (bout % BoutsAVisit == 0) ComeBack(player, byClosing: App.WantsToQuit || chance.Next(2) == 0);
            MonkeyChecks.EscapeFromPanels(player);

            // He has found the way out.
            if (App.WantsToQuit) ComeBack(player, byClosing: true);
            MonkeyChecks.HeCanPlayOn(player);
        }
    }

    /// <summary>From the midst of whatever he was doing.</summary>
    static void ComeBack(ScenarioPlayer player, bool byClosing)
    {
        string world = WorldCtrl.Instance.WorldInfo.worldName;
        var saves = World.Default!.GetSystem<ThornveilSaveSystem>();
        if (byClosing) App.AskToClose();
        else SaveNow(saves);
        if (!saves.LastSaveSucceeded) throw new StepFailure("the last save failed");
        var (owned, layAbout) = (MonkeyChecks.Belongings(), MonkeyChecks.WhatLiesAbout());

        player.Take(Words.Split(byClosing ? "start" : "leave world"));
        QuickStart.EnterWorld(world);
        player.UntilPlaying();
        MonkeyChecks.StillHas(owned, layAbout);
    }

    static void SaveNow(ThornveilSaveSystem saves)
    {
        saves.FinishNow();
        saves.SaveGame();
        saves.FinishNow();
    }
}
