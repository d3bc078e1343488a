using Engine.Entities;
using ThornveilWorldSystem;
using Vesk.Framework;

namespace Thornveil.Scenarios;

static class WorldWaits
{
    /// <summary>Generating takes as many frames as the machine needs; this only ends a run that hangs.</summary>
    const int MaxFrames = 20_000;

    static ThornveilSaveSystem Saves => World.Default!.GetSystem<ThornveilSaveSystem>();

    public static void UntilPlaying(this ScenarioPlayer player) => player.Until(
        () => QuickStart.IsPlaying && !IsShown<PanelLoading>() && !IsShown<PanelChangeWorldLoading>(),
        "the world was not entered");

    public static void UntilSaved(this ScenarioPlayer player) => player.Until(() => !Saves.IsSaving, "the save did not end");

    public static void StartSave(this ScenarioPlayer player)
    {
        player.UntilSaved();
        if (!Saves.SaveGame()) throw new StepFailure("the save was refused");
    }

    public static void Until(this ScenarioPlayer player, Func<bool> condition, string failure)
    {
        if (!player.FramesUntil(condition, MaxFrames)) throw new StepFailure(failure);
    }

    /// <summary>Also while it slides away.</summary>
    static bool IsShown<T>() where T : ViewBase => Facade.Instance.ViewCore.UIRoot.GetInChildren<T>() is not null;
}

sealed class UseKitStep() : Step("use starting kit", "new characters get it from here on, those of other copies too")
{
    public override void Play(Words words, ScenarioPlayer player) => player.UseKit();
}

sealed class NewWorldStep() : Step("new world NAME [seed N]", "generate a world and wait until it can be played")
{
    public override void Play(Words words, ScenarioPlayer player)
    {
        string name = words.Text();
        uint seed = words.TryTake("seed") ? (uint)words.Int() : 1;
        QuickStart.NewWorld(name, seed, withKit: player.UsesKit);
        player.UntilPlaying();
    }
}

sealed class EnterWorldStep() : Step("enter world [NAME]",
    "enter a saved world, or the one the options name, and wait until it can be played")
{
    public override void Play(Words words, ScenarioPlayer player)
    {
        if (!words.AreUsedUp) QuickStart.EnterWorld(words.Text());
        player.UntilPlaying();
    }
}

sealed class BeginSaveStep() : Step("begin save", "start a save and go on while it runs")
{
    public override void Play(Words words, ScenarioPlayer player) => player.StartSave();
}

sealed class SaveWorldStep() : Step("save world", "save the world and the character, and wait until it is done")
{
    public override void Play(Words words, ScenarioPlayer player)
    {
        player.StartSave();
        player.UntilSaved();
    }
}

sealed class LeaveWorldStep() : Step("leave world", "go back to the title without saving")
{
    public override void Play(Words words, ScenarioPlayer player)
    {
        Facade.Instance.SendCommand(CtrlName.WorldCtrl, WorldCtrl.DESTROY_WORLD);
        player.Until(() => Facade.Instance.HasProxies, "the title did not come");
    }
}

sealed class NextWorldStep() : Step("next world", "save, generate the world anew, and wait until it can be played")
{
    public override void Play(Words words, ScenarioPlayer player)
    {
        Facade.Instance.SendCommand(CtrlName.WorldCtrl, WorldCtrl.CHANGE_WORLD);
        player.UntilPlaying();
    }
}

sealed class SetHourStep() : Step("set hour N", "turn the world's clock to this hour of the same day")
{
    public override void Play(Words words, ScenarioPlayer player)
    {
        var clock = World.Default!.GetSystem<WorldTimeSystem>();
        clock.WorldTime = clock.WorldDay * WorldTimeSystem.SecondsADay + words.Float() * WorldTimeSystem.SecondsAnHour;
    }
}

sealed class WorldReadings : IReadings
{
    public IEnumerable<Reading> All =>
    [
        new("playing", "a world has been entered and the loading is over", _ => QuickStart.IsPlaying),
        new("saving", "a save is running", _ => World.Default!.GetSystem<ThornveilSaveSystem>().IsSaving),
        new("can-save", "a save would begin now", _ => World.Default!.GetSystem<ThornveilSaveSystem>().CanSave),
        new("saved-cells", "how many the running save has taken", _ => World.Default!.GetSystem<ThornveilSaveSystem>().Cursor),
        new("hour", "of the world's day, 0 to 24", _ => World.Default!.GetSystem<WorldTimeSystem>().WorldTime24H),
        new("day", "of the world, from 0", _ => World.Default!.GetSystem<WorldTimeSystem>().WorldDay),
    ];
}
