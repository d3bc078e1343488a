namespace Thornveil;

/// <summary>
/// How peers hand out unit ids without asking each other. Ids come in blocks of 10,000: the first is the host's, the next
/// the first guest's, and so on. After a thousand blocks the owners repeat, so whoever fills one goes on in his next.
/// </summary>
public static class UnitIds
{
    public const uint BlockSize = 10000;

    const uint Owners = 1000;
    const uint Round = BlockSize * Owners;
    const uint LastRoundBegins = (uint.MaxValue / Round - 1) * Round;

    /// <summary>0 for the host, 1 for the first guest. The counter 0 of a fresh world is the host's.</summary>
    public static uint OwnerOf(uint id) => id == 0 ? 0 : (id - 1) / BlockSize % Owners;

    /// <summary>The same owner's next id; after four million of them, his first again.</summary>
    public static uint After(uint id)
    {
        if (id == 0 || id % BlockSize != 0) return id + 1;
        return id > LastRoundBegins ? OwnerOf(id) * BlockSize + 1 : id - BlockSize + Round + 1;
    }

    /// <summary>The number that sets a unit apart in depth; limited, so that no id lifts it out of its layer.</summary>
    public static float DepthRank(uint id) => id % (9 * BlockSize);
}
