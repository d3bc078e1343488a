namespace Engine.Maths;

/// <summary>
/// The three ways from a position to a whole number. They differ below zero and at halves, so name the one meant.
/// </summary>
public static class Round
{
    public static int Down(float value) => (int)MathF.Floor(value);

    public static int TowardZero(float value) => (int)value;

    public static int HalfToEven(float value) => (int)MathF.Round(value, MidpointRounding.ToEven);
}
