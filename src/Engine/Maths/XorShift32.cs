namespace Engine.Maths;

/// <summary>
/// The one random generator: Marsaglia's 32-bit xorshift (13, 17, 5). A draw uses the state and then advances it.
/// These rules are exact, because a seed must give the same world on every machine. It is a value: pass it by ref.
/// </summary>
public struct XorShift32
{
    const uint InsteadOfZero = 0x9E3779B9;

    public uint State;

    /// <summary>Starts from the seed, advanced once. The state 0 would never change, so that seed stands for another.</summary>
    public XorShift32(uint seed)
    {
        State = seed == 0 ? InsteadOfZero : seed;
        NextUInt();
    }

    /// <summary>A stream of its own for item number <paramref name="index"/>, unlike that of its neighbours.</summary>
    public static XorShift32 FromIndex(uint index) => new(WangHash(index + 62));

    public static uint WangHash(uint n)
    {
        n = (n ^ 61) ^ (n >> 16);
        n *= 9;
        n ^= n >> 4;
        n *= 0x27D4EB2D;
        return n ^ (n >> 15);
    }

    public uint NextUInt()
    {
        uint drawn = State;
        State ^= State << 13;
        State ^= State >> 17;
        State ^= State << 5;
        return drawn;
    }

    /// <summary>In [0, <paramref name="below"/>).</summary>
    public int NextInt(int below) => NextInt(0, below);

    /// <summary>In [<paramref name="from"/>, <paramref name="below"/>).</summary>
    public int NextInt(int from, int below) => from + (int)((ulong)NextUInt() * (uint)(below - from) >> 32);

    /// <summary>In [0, 1): the top 23 bits as the fraction.</summary>
    public float NextFloat() => (NextUInt() >> 9) / (float)(1 << 23);

    public float NextFloat(float from, float below) => from + NextFloat() * (below - from);
}
