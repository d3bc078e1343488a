using Engine.Graphics;
using Engine.Interface;
using Engine.Scene;

namespace Thornveil;

/// <summary>For nodes of the HUD that stand over someone's head.</summary>
static class Overhead
{
    public static T Make<T>(string skin, SceneObject parent) where T : class =>
        ResFacade.Load<SceneObject>($"Thornveil/UI/{skin}")!.Instantiate(parent).Get<T>()!;

    public static void Place(SceneObject node, Vector2 inWorld)
    {
        if (Camera.Main is { } camera && node.Parent!.Rect().ScreenToLocal(camera.WorldToScreen(inWorld)) is { } place)
            node.Rect().AnchoredPosition = place;
    }
}
