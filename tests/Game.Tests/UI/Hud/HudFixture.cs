using Engine.Input;
using Engine.Interface;
using Engine.Scene;

namespace Thornveil.Tests;

/// <summary>A new world with the starting kit, worked through its interface with keys and mouse.</summary>
public abstract class HudFixture : WorldFixture
{
    protected const int WoodSlot = 3;

    /// <summary>Longer than any view takes to come or go.</summary>
    const float Transition = 0.7f;

    protected HudFixture() => Seconds(Transition);

    protected static SceneMain Hud => Views.GetActiveView<SceneMain>()!;

    protected static SceneObject Node<TView>(string name) where TView : ViewBase =>
        Views.GetActiveView<TView>()!.skin.FindDeep(name)!;

    public static Vector2 Middle(SceneObject node) => node.Box().LocalToScreen(node.Box().Rect.Center)!.Value;

    public static void Strike(Key key)
    {
        InputFeed.Press(key);
        InputFeed.Release(key);
        Seconds(Transition);
    }

    public static void Click(SceneObject node)
    {
        Hold(Middle(node));
        LetGo();
        Seconds(Transition);
    }

    /// <summary>Presses at the first point and moves through the others.</summary>
    public static void Hold(params Vector2[] way)
    {
        foreach (var (step, point) in way.Index())
        {
            InputFeed.MoveMouse(point);
            if (step == 0) InputFeed.Press(MouseButton.Left);
            Frames();
        }
    }

    /// <summary>A finger goes down, waits, moves in a few steps and is lifted.</summary>
    public static void Swipe(Vector2 from, Vector2 to, float holdFor = 0)
    {
        const int Steps = 5;
        InputFeed.Finger(1, from, TouchStage.Began);
        Frames();
        Seconds(holdFor);
        for (float step = 1; step <= Steps; step++)
        {
            InputFeed.Finger(1, Vector2.Lerp(from, to, step / Steps), TouchStage.Moved);
            Frames();
        }
        InputFeed.Finger(1, to, TouchStage.Ended);
        Seconds(Transition);
    }

    public static void LetGo()
    {
        InputFeed.Release(MouseButton.Left);
        Frames(2);
    }
}
