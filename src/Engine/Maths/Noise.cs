namespace Engine.Maths;

/// <summary>Smooth randomness that depends on nothing but the place asked about.</summary>
public static class Noise
{
    /// <summary>Gradient noise in [0, 1]: 0.5 on every whole coordinate, with hills and hollows between.</summary>
    public static float Perlin(float x, float y)
    {
        int left = Round.Down(x), bottom = Round.Down(y);
        float across = x - left, up = y - bottom;
        return Scalar.Clamp01(0.5f + 0.5f * Scalar.Lerp(Edge(0), Edge(1), Fade(up)));

        float Edge(int row) => Scalar.Lerp(Slope(0, row), Slope(1, row), Fade(across));

        float Slope(int column, int row)
        {
            uint hash = XorShift32.WangHash(XorShift32.WangHash((uint)(left + column)) + (uint)(bottom + row));
            float sideways = (hash & 1) == 0 ? across - column : column - across;
            float upwards = (hash & 2) == 0 ? up - row : row - up;
            return sideways + upwards;
        }
    }

    static float Fade(float share) => share * share * share * (share * (share * 6 - 15) + 10);
}
