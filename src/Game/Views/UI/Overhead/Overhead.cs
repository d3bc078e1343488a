using Engine.Graphics;
using Engine.Interface;
using Engine.Scene;

namespace Thornveil;

/// <summary>For nodes of the HUD that stand over someone's head.</summary>
static class Overhead
{
    /// <summary>Null when the skin is missing: the game goes on without it.</summary>
    public static T? Make<T>(string skin, SceneObject parent) where T : class =>
        ResFacade.Instantiate($"Thornveil/UI/{skin}", parent)?.Get<T>();

    public static void Place(SceneObject node, Vector2 inWorld)
    {
        if (Camera.Main is { } camera && node.Parent!.Box().ScreenToLocal(camera.WorldToScreen(inWorld)) is { } place)
            node.Box().AnchoredPosition = place;
    }
}
