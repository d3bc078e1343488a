using Engine.Graphics;
using Engine.Hosting;
using Engine.Input;
using Thornveil.Launch;

namespace Thornveil.Scenarios;

sealed class ShotStep() : Step("shot NAME", "draw the frame if there is a window; with --shots, save it as NAME.png")
{
    public override void Play(Words words, ScenarioPlayer player)
    {
        string name = words.Text();
        string? folder = player.Line.Text(Option.Shots);
        if (folder is null && !Device.IsReady) return;
        var picture = PictureReadings.Capture();
        if (folder is not null) picture.Save(Path.Combine(folder, $"{name}.png"));
    }
}

sealed class DrawEveryStep() : Step("draw every N frames", "skip drawing the frames in between: a long run is much faster")
{
    public override void Play(Words words, ScenarioPlayer player)
    {
        int interval = Math.Max(1, words.Duration());
        if (App.Front is Window window) window.DrawInterval = interval;
    }
}

sealed class InterfaceShownStep() : Step("draw interface YES|NO", "without it, shots and brightness see the world alone")
{
    public override void Play(Words words, ScenarioPlayer player) => Screen.HidesOverlay = !words.YesOrNo();
}

sealed class CloseWindowStep()
    : Step("close window", "as a player does, and wait until the game would end; \"quit copy\" or \"start\" then ends it")
{
    public override void Play(Words words, ScenarioPlayer player)
    {
        App.AskToClose();
        player.Until(() => App.WantsToQuit, "the game stays open");
    }
}

sealed class KeyStep() : Step("key KEY [down|up]", "press a key, let it go, or both")
{
    public override void Play(Words words, ScenarioPlayer player)
    {
        var key = words.Choice<Key>();
        bool onlyDown = words.TryTake("down"), onlyUp = words.TryTake("up");
        if (!onlyUp) InputFeed.Press(key);
        if (!onlyDown) InputFeed.Release(key);
        player.Frames(onlyDown || onlyUp ? 1 : 2);
    }
}

sealed class MouseStep()
    : Step("mouse X Y [down|up|click]", "move the mouse to these pixels from the lower left, and work its left button")
{
    public override void Play(Words words, ScenarioPlayer player)
    {
        InputFeed.MoveMouse(new(words.Float(), words.Float()));
        bool clicks = words.TryTake("click");
        if (clicks || words.TryTake("down")) InputFeed.Press(MouseButton.Left);
        if (clicks || words.TryTake("up")) InputFeed.Release(MouseButton.Left);
        player.Frames(clicks ? 2 : 1);
    }
}

sealed class PictureReadings : IReadings
{
    public IEnumerable<Reading> All =>
    [
        new("brightness X Y", "of the pixel there, from the lower left: 0 to 255", words =>
        {
            var x = words.Int();
            var y = words.Int();
            var picture = Capture();
            var (red, green, blue, _) = picture[x, picture.Height - 1 - y];
            return (red + green + blue) / 3;
        }),
        new("draw-calls", "how many a frame takes", _ => Screen.Draw().Calls),
        new("card-objects", "textures, meshes and shaders on the graphics card", _ => Device.LiveObjects),
    ];

    public static Pixels Capture() => Device.IsReady ? Screen.Capture() : throw new StepFailure("a picture needs a window");
}
