using Engine.Scene;

namespace Vesk.Utils;

/// <summary>Frequent small edits of scene objects.</summary>
public static class GameObjectExtensions
{
    /// <summary>Unrotated, unscaled, and at the origin of its parent unless a place is given.</summary>
    public static void ToLocalDefault(this SceneObject go, Vector3 localPosition = default)
    {
        go.LocalPosition = localPosition;
        go.LocalRotation = 0;
        go.LocalScale = Vector2.One;
    }

    public static void SetLocalPosX(this SceneObject go, float x) => go.LocalPosition = go.LocalPosition with { X = x };
    public static void SetLocalPosY(this SceneObject go, float y) => go.LocalPosition = go.LocalPosition with { Y = y };
    public static void SetLocalPosXY(this SceneObject go, float x, float y) => go.LocalPosition = new(x, y, go.LocalPosition.Z);
    public static void SetScaleX(this SceneObject go, float x) => go.LocalScale = go.LocalScale with { X = x };

    /// <param name="afresh">False leaves alone the subtree of every object that already has the layer.</param>
    public static void SetLayer(this SceneObject go, int layer, bool afresh = true)
    {
        if (go.Layer == layer && !afresh) return;
        go.Layer = layer;
        foreach (var child in go.Children) child.SetLayer(layer, afresh);
    }
}
