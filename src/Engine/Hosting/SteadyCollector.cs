namespace Engine.Hosting;

/// <summary>
/// A collection lasts as long as it takes to go through the young objects that live. Left to itself, the runtime lets so many
/// gather that this takes longer than a frame, so it is asked early, at the end of one.
/// </summary>
static class SteadyCollector
{
    const long MinBytesBetween = 256 * 1024, MaxBytesBetween = 3 * MinBytesBetween;

    /// <summary>A frame that makes more than this is busy, and is spared if possible.</summary>
    const long BytesOfACalmFrame = 8 * 1024;

    /// <summary>The young generations; the old one is collected in the background.</summary>
    const int Young = 1;

    static long atLastFrame, atLastCollection;

    public static void EndFrame()
    {
        long allocated = GC.GetAllocatedBytesForCurrentThread();
        bool isCalm = allocated - atLastFrame <= BytesOfACalmFrame;

        // A busy frame's own bytes do not count yet, so that a single burst is collected in the frame after it.
        bool isDue = isCalm
            ? allocated - atLastCollection >= MinBytesBetween
            : atLastFrame - atLastCollection >= MaxBytesBetween;
        atLastFrame = allocated;
        if (!isDue) return;

        atLastCollection = allocated;
        GC.Collect(Young, GCCollectionMode.Forced, blocking: false);
    }
}
