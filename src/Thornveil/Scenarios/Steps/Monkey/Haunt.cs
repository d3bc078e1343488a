using Engine.Entities;
using Engine.Hosting;
using Engine.Input;
using Thornveil.MapEditor;
using ThornveilWorldSystem;
using Vesk.Framework;

namespace Thornveil.Scenarios;

/// <summary>A part of the game in which the monkey is let loose. A bout finds its way there from anywhere.</summary>
abstract class Haunt(Monkey monkey)
{
    protected const int FramesABout = 480, FramesToCalmDown = 30;

    const string HomeWorld = "猴山";

    protected Monkey Monkey => monkey;
    protected Random Chance => monkey.Chance;
    protected ScenarioPlayer Player => monkey.Player;

    protected static ViewCore Views => Facade.Instance.ViewCore;
    protected static ThornveilSaveSystem Saves => World.Default!.GetSystem<ThornveilSaveSystem>();

    /// <summary>Sets the scene, lets him loose, and then checks whether a player could go on.</summary>
    public abstract void PlayBout();

    /// <summary>Lets go of what is only cached, so that what remains can be compared with the last rest.</summary>
    public virtual void Rest()
    {
        TakeHandsOff();
        Facade.Instance.GC(immediate: true);
        Player.Frames(1);
    }

    protected static void SaveAtOnce()
    {
        Saves.FinishNow();
        Saves.SaveGame();
        Saves.FinishNow();
    }

    protected void TakeHandsOff()
    {
        InputFeed.LetGoOfEverything();
        Player.Frames(FramesToCalmDown);
    }

    protected void GoIntoAWorld()
    {
        if (QuickStart.IsPlaying) return;
        GoToTheTitle();
        if (ThornveilLoadSystem.WorldExists(HomeWorld)) QuickStart.EnterWorld(HomeWorld, withKit: true);
        else QuickStart.NewWorld(HomeWorld, (uint)Chance.Next(), withKit: true);
        Player.UntilPlaying();
    }

    protected void GoToTheTitle()
    {
        if (App.WantsToQuit) Player.PlayStep(Words.Split("start"));

        // His last click at the title may have set out for a world.
        Player.Until(() => Views.GetActiveView<PanelLoading>() is null, "the loading never ends");
        MapEditorSceneLoader.ExitToPortal();
        if (!QuickStart.IsPlaying) return;
        SaveAtOnce();
        Player.PlayStep(Words.Split("leave world"));
    }
}
