using Engine.Graphics;
using Engine.Input;

namespace Thornveil.Scenarios;

sealed class HoverStep() : Step("hover VIEW/NODE", "move the mouse onto the middle of a node")
{
    public override void Play(Words words, ScenarioPlayer player)
    {
        InputFeed.MoveMouse(InterfaceReadings.UncoveredMiddle(words));
        player.Frames(1);
    }
}

sealed class ButtonStep() : Step("left button down|up", "press the mouse's left button where it is, or let it go")
{
    public override void Play(Words words, ScenarioPlayer player)
    {
        if (words.TryTake("down")) InputFeed.Press(MouseButton.Left);
        else if (words.TryTake("up")) InputFeed.Release(MouseButton.Left);
        player.Frames(1);
    }
}

sealed class WheelStep() : Step("wheel N", "turn the wheel by that many notches, away from the player")
{
    public override void Play(Words words, ScenarioPlayer player)
    {
        InputFeed.TurnWheel(new(0, words.Float()));
        player.Frames(1);
    }
}

sealed class FingerStep() : Step(
    "finger N on VIEW/NODE | at I J | by DX DY | up | taps VIEW/NODE",
    "put finger 1, 2, … on a node or a cell, move it by units of the canvas, or lift it")
{
    const int FramesOfAMove = 6;

    enum Verb { On, At, By, Up, Taps }

    public override void Play(Words words, ScenarioPlayer player)
    {
        int finger = words.Int();
        var verb = words.Choice<Verb>();
        if (verb is Verb.On or Verb.Taps) Feed(InterfaceReadings.UncoveredMiddle(words), TouchStage.Began);
        if (verb is Verb.At) Feed(Camera.Main!.WorldToScreen(words.Cell().Center), TouchStage.Began);
        if (verb is Verb.Up or Verb.Taps) Feed(Place(), TouchStage.Ended);
        if (verb is not Verb.By) return;

        var stride = new Vector2(words.Float(), words.Float()) * Screen.Height / Screen.DesignHeight / FramesOfAMove;
        for (int frame = 0; frame < FramesOfAMove; frame++) Feed(Place() + stride, TouchStage.Moved);

        Vector2 Place() => Touches.Find(finger)?.Position ?? throw new StepFailure($"finger {finger} is not down");

        void Feed(Vector2 place, TouchStage stage)
        {
            InputFeed.Finger(finger, place, stage);
            player.Frames(1);
        }
    }
}
