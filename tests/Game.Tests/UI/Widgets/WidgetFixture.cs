using Engine.Input;
using Engine.Interface;
using Engine.Scene;

namespace Thornveil.Tests;

/// <summary>A canvas of its own above the game's, on which a test makes nodes and works them with a finger.</summary>
public abstract class WidgetFixture : GameFixture
{
    readonly SceneObject canvas = new("canvas");

    protected WidgetFixture()
    {
        canvas.Box().Size = Engine.Graphics.Screen.Size;
        canvas.Add<Canvas>();
    }

    /// <summary>In the middle of its parent, and catching pointers.</summary>
    protected SceneObject Node(float width, float height, SceneObject? parent = null, string name = "node")
    {
        var node = new SceneObject(name, parent ?? canvas);
        node.Box().Size = new(width, height);
        node.Add<TouchArea>();
        return node;
    }

    protected static Vector2 Middle(SceneObject node) => node.Box().LocalToScreen(node.Box().Rect.Center)!.Value;

    /// <summary>Presses, waits, moves evenly for some frames and lets go.</summary>
    protected static void Stroke(Vector2 from, Vector2 by = default, int frames = 1, float wait = 0)
    {
        InputFeed.Finger(1, from, TouchStage.Began);
        Frames();
        Seconds(wait);
        for (int frame = 1; frame <= frames; frame++)
        {
            InputFeed.Finger(1, from + by * frame / frames, TouchStage.Moved);
            Frames();
        }
        InputFeed.Finger(1, from + by, TouchStage.Ended);
        Frames(2);
    }
}
