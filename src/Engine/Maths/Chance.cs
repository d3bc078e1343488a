namespace Engine.Maths;

/// <summary>
/// The main thread's stream for draws that need not repeat, and the source of fresh seeds. It starts from the clock,
/// or from the run's seed when a test or scenario gives one.
/// </summary>
public static class Chance
{
    static XorShift32 stream = new(FromClock());

    public static ref XorShift32 Shared => ref stream;

    /// <summary>A positive 31-bit seed, hashed so that the new stream does not trail the shared one.</summary>
    public static uint NextSeed() => Math.Max(1, XorShift32.WangHash(stream.NextUInt()) >> 1);

    internal static void Restart(uint? seed) => stream = XorShift32.FromIndex(seed ?? FromClock());

    static uint FromClock() => (uint)DateTime.UtcNow.Ticks;
}
