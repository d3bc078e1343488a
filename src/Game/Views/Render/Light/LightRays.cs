using System.Runtime.CompilerServices;

namespace Thornveil;

/// <summary>How many cells a light reaches in eight directions, clockwise from straight up.</summary>
[InlineArray(Count)]
public struct LightRays
{
    public const int Count = 8;

    float length;

    static ReadOnlySpan<sbyte> Rows => [1, 1, 0, -1, -1, -1, 0, 1];
    static ReadOnlySpan<sbyte> Columns => [0, 1, 1, 1, 0, -1, -1, -1];

    /// <summary>
    /// Each cell beyond the source takes its tile's intransparency from the budget. The cell that uses it up is still lit,
    /// and so is the first one beyond the edge of the world. A tile that the table does not know takes nothing.
    /// </summary>
    public static LightRays Cast(Cell source, float budget)
    {
        var rays = new LightRays();
        if (budget == 0) return rays;
        for (int way = 0; way < Count; way++)
        {
            var cell = source;
            var left = budget;
            do
            {
                rays[way]++;
                cell = cell.Offset(Rows[way], Columns[way]);
                left -= cell.Data.Intransparency;
            }
            while (cell.Exists && left > 0);
        }
        return rays;
    }
}

/// <summary>One light as its shader gets it.</summary>
/// <param name="Scale">Stretches its rays.</param>
/// <param name="Core">Half the size of the source: 0 for a flame, a half for a cell.</param>
public readonly record struct LightFan(
    Vector2 Center, float Scale, float Core, Vector4 FirstRays, Vector4 LastRays, Vector3 Color)
{
    public static LightFan Of(Vector2 center, in LightRays rays, Vector3 color, float scale = 1) =>
        new(center, scale, Core: 0, new Vector4(rays[..4]), new Vector4(rays[4..]), color);

    public static LightFan Of(Cell source, float budget, Vector3 color, float scale = 1) =>
        Of(source.Center, LightRays.Cast(source, budget), color, scale) with { Core = 0.5f };
}
