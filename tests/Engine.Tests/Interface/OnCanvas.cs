using Engine.Input;
using Engine.Interface;
using Engine.Scene;

namespace Engine.Tests.Interface;

/// <summary>A canvas whose units are screen pixels, and a mouse that is placed from its middle.</summary>
public abstract class OnCanvas : RunningApp
{
    protected static SceneObject Show(string nodes)
    {
        var root = SkinFile.Parse($"<skin size='1334,750'><Canvas/>{nodes}</skin>").Instantiate();
        Frames();
        return root;
    }

    protected static void MoveTo(float x, float y)
    {
        InputFeed.MoveMouse(new(667 + x, 375 + y));
        Frames();
    }

    protected static void PressAt(float x, float y)
    {
        MoveTo(x, y);
        InputFeed.Press(MouseButton.Left);
        Frames();
    }

    protected static void Release()
    {
        InputFeed.Release(MouseButton.Left);
        Frames();
    }

    protected static void Click(float x, float y)
    {
        PressAt(x, y);
        Release();
    }
}
