using Engine.Scene;

namespace ThornveilPlayerSystem;

/// <summary>
/// Stretches the skin "UI/digLine" along an aim, for a device whose player cannot see where he points.
/// The game does not use it: what the player aims at is shown by <c>DigMarksSystem</c>.
/// </summary>
public static class DigLine
{
    const float SkinLength = 0.1f;

    public static void SetDigLine(SceneObject line, Vector2 start, Vector2 end)
    {
        var way = end - start;
        line.LocalPosition = new(start, GameLayers.PREVIEW_LAYER);
        line.LocalScale = line.LocalScale with { X = way.Length() / SkinLength };
        line.LocalRotation = float.RadiansToDegrees(MathF.Atan2(way.Y, way.X));
    }

    /// <summary>Where the line meets a side of the cell that faces its start; its end when it meets none.</summary>
    public static Vector2 GetIntersection(Vector2 start, Vector2 end, Cell cell)
    {
        var way = end - start;
        for (int axis = 0; axis < 2; axis++)
        {
            float share = (cell.Corner[axis] + (way[axis] < 0 ? 1 : 0) - start[axis]) / way[axis];
            var point = start + way * share;
            if (share is >= 0 and <= 1 && (point - cell.Corner)[1 - axis] is >= 0 and <= 1) return point;
        }
        return end;
    }
}
