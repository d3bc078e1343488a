using Engine.Entities;
using Engine.Graphics;
using Engine.Input;
using Engine.Interface;
using ThornveilPlayerComponent;
using ThornveilPlayerSystem;
using ThornveilUnitComponent;

namespace Thornveil.Scenarios;

/// <summary>A scenario's hands. All that they do goes through the keys and the mouse, as a player's does.</summary>
static class Hands
{
    public static GameAction Action(this Words words) => Words.Split(words.Text().Replace("-", "")).Choice<GameAction>();

    /// <summary>Holds the control until the goal is reached, and says whether it was.</summary>
    public static bool HoldUntil(this ScenarioPlayer player, GameAction action, Func<bool> isReached, int maxFrames)
    {
        action.Press();
        player.Frames(1);
        bool reached = player.FramesUntil(isReached, maxFrames - 1);
        action.Release();
        player.Frames(1);
        return reached;
    }

    public static void Hold(this ScenarioPlayer player, GameAction action, int frames) =>
        player.HoldUntil(action, () => false, frames);

    public static void PointAt(Cell cell)
    {
        var pixel = Camera.Main!.WorldToScreen(cell.Center);
        if (!new Rect(default, Screen.Size).Contains(pixel)) throw new StepFailure($"the cell {cell} is not on the screen");
        if (Pointers.NodeAt(pixel) is { } node) throw new StepFailure($"the cell {cell} lies under \"{node.Name}\"");
        InputFeed.MoveMouse(pixel);
    }
}

/// <summary>The controls that somebody keeps down from frame to frame.</summary>
public sealed class HeldActions
{
    readonly HashSet<GameAction> held = [];

    public void Set(GameAction action, bool isDown)
    {
        if (isDown && held.Add(action)) action.Press();
        if (!isDown && held.Remove(action)) action.Release();
    }

    public void LetGo()
    {
        foreach (var action in held) action.Release();
        held.Clear();
    }
}

sealed class DoStep() : Step(
    "do ACTION",
    "tap its control: left, right, up, down, dig, use, use-nearby, ride, next-item, previous-item, zoom-in, zoom-out, "
    + "dig-mode, build-mode, bag, settings, crafting, magic, map, quests, chat, slot1 to slot5")
{
    public override void Play(Words words, ScenarioPlayer player) => player.Hold(words.Action(), frames: 1);
}

sealed class HoldStep() : Step("hold ACTION [for N frames]", "keep its control down for that long, or until it is released")
{
    public override void Play(Words words, ScenarioPlayer player)
    {
        var action = words.Action();
        if (words.TryTake("for"))
        {
            player.Hold(action, words.Duration());
            return;
        }
        action.Press();
        player.Frames(1);
    }
}

sealed class ReleaseStep() : Step("release ACTION", "let its control go")
{
    public override void Play(Words words, ScenarioPlayer player)
    {
        words.Action().Release();
        player.Frames(1);
    }
}

sealed class PointAtStep() : Step("point at I J", "move the mouse onto the cell")
{
    public override void Play(Words words, ScenarioPlayer player)
    {
        Hands.PointAt(words.Cell());
        player.Frames(1);
    }
}

sealed class DigAtStep() : Step("dig at I J [to I J]", "hold the left button on each cell, top row first, until it is dug")
{
    const int MaxFrames = 600;

    public override void Play(Words words, ScenarioPlayer player)
    {
        foreach (var cell in words.Cells().OrderByDescending(cell => cell.I).Where(IsThere))
        {
            Hands.PointAt(cell);
            if (!player.HoldUntil(GameAction.Dig, () => IsGone(cell), MaxFrames)) throw new StepFailure($"{cell} is still there");
        }
    }

    static bool IsThere(Cell cell) => InputManager.Instance!.DigTileMode ? !cell.IsEmpty : cell.HasBuiltWall;

    /// <summary>The hand follows the cell while the camera moves.</summary>
    static bool IsGone(Cell cell)
    {
        Hands.PointAt(cell);
        return !IsThere(cell);
    }
}

sealed class UseAtStep() : Step("use at I J [to I J]", "click the right button on each cell, bottom row first")
{
    const int FramesToTakeEffect = 3;

    public override void Play(Words words, ScenarioPlayer player)
    {
        foreach (var cell in words.Cells())
        {
            Hands.PointAt(cell);
            player.Hold(GameAction.Use, frames: 1);
            player.Frames(FramesToTakeEffect);
        }
    }
}

sealed class RunToStep() : Step("run to J", "run to the middle of the column, jumping at what is in the way, and stop there")
{
    const int MaxFrames = 3600, FramesBeforeAJump = 12;

    /// <summary>About the distance covered in one frame.</summary>
    const float NearEnough = 0.1f;

    public override void Play(Words words, ScenarioPlayer player)
    {
        var goal = words.Int() + 0.5f;
        var runner = Actors.Find("player");
        var stuckFor = 0;
        int side = MathF.Sign(goal - X());
        if (!player.HoldUntil(side < 0 ? GameAction.Left : GameAction.Right, HasArrived, MaxFrames))
            throw new StepFailure($"he is stuck at {Actors.Entities.Get<Position>(runner).XY}");
        player.FramesUntil(() => Contacts().Bottom, MaxFrames);

        float X() => Actors.Entities.Get<Position>(runner).XY.X;

        UnitColliderStatusComponent Contacts() => Actors.Entities.Get<UnitColliderStatusComponent>(runner);

        bool HasArrived()
        {
            stuckFor = Contacts() is { Left: true } or { Right: true } ? stuckFor + 1 : 0;
            if (stuckFor % FramesBeforeAJump == FramesBeforeAJump - 1)
            {
                GameAction.Up.Press();
                GameAction.Up.Release();
            }
            return (goal - X()) * side < NearEnough;
        }
    }
}

sealed class PlayerReadings : IReadings
{
    static World World => World.Default!;
    static Ghost Ghost => World.GetSystem<ItemHandleSystem>().Preview;

    public IEnumerable<Reading> All =>
    [
        new("player.hp", "his health", _ => Of<PlayerInfomationComponent>().hp),
        new("player.mp", "his mana", _ => Of<PlayerInfomationComponent>().mp),
        new("player.pose", "Idle, Run, Swim, Interaction_Bed, …", _ => Of<PlayerSpineComponent>().loopAnima.ToString()),
        new("player.progress", "of his dig, 0 to 1", _ => World.GetSystem<DigHandleSystem>().Snapshot.Progress01),
        new("ghost", "of the right button: green, red or none", _ => ColorOf(Ghost)),
        new("piles", "how many items lie about", _ => World.Entities.Store<ItemUnitComponent>().Count),
        new("bullets", "how many are on their way", _ => World.Entities.Store<BulletUnitComponent>().Count),
    ];

    static string ColorOf(Ghost ghost) => ghost switch
    {
        { IsShown: false } => "none",
        { IsAllowed: true } => "green",
        _ => "red",
    };

    static T Of<T>() where T : struct, IComponent => World.Entities.Get<T>(Actors.Find("player"));
}
