using Engine.Graphics;

namespace Engine.Animation;

/// <summary>Small pictures that are born, live and end, as written in a file. Measures are pixels. See docs/effects.md.</summary>
public sealed class Effect
{
    public required string Name { get; init; }

    /// <summary>From back to front; the lines that play where a piece ends follow the line of that piece.</summary>
    internal EffectLine[] Lines { get; init; } = [];

    internal EffectValue[] Values { get; init; } = [];

    /// <summary>It goes on until it is stopped.</summary>
    public bool IsEndless => Array.Exists(Lines, line => line.IsEndless);
}

/// <summary>Something the game may set while an effect plays: one or two numbers kept within a range, or a colour.</summary>
sealed record EffectValue(string Name, Vector4 Start, float Least = float.MinValue, float Most = float.MaxValue);

/// <summary>How a grey drawing is cut: frames side by side, variants below each other.</summary>
/// <param name="FramesASecond">0 spreads the frames over the life of a piece.</param>
sealed record EffectPicture(string Name, int Box, int Frames, int Variants, float FramesASecond)
{
    Sprite[] Cells => field ??= Sprite.Load($"{Effects.Folder}/{Name}").Cut(Box, Box);

    public Sprite Cell(int frame, int variant) => Cells[(variant * Frames + frame) % Cells.Length];
}

/// <summary>What the greys of a drawing are dyed with.</summary>
/// <param name="IsMatter">It takes some of the darkness around it; fire and spells do not.</param>
sealed record EffectColors(Color Edge, Color Base, Color Light, Color Core, Color Glow, bool IsMatter)
{
    Dye? dye;

    public Dye Dye => dye ??= Dye.FromTones(Edge, Base, Light, Core);
}

/// <summary>
/// A number of an effect: <c>12</c>, <c>10~20</c> at random for each piece, or either times a value, <c>.5*Size.y</c>.
/// </summary>
/// <param name="Value">Index into the effect's values.</param>
readonly record struct Amount(float From, float To, int? Value = null, int Axis = 0)
{
    public static implicit operator Amount(float number) => new(number, number);

    public float At(float share, Vector4[] values) =>
        float.Lerp(From, To, share) * (Value is { } index ? values[index][Axis] : 1);
}
