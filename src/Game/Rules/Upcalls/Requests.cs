namespace Thornveil;

/// <summary>What the rules need done by a higher layer, which the start-up connects. Unconnected, nothing happens.</summary>
[ResetWithGame]
public static class Requests
{
    /// <summary>The grid holds a whole world, and play can begin.</summary>
    public static Action? StartPlaying { get; internal set; }

    /// <summary>The player has stepped through the gate.</summary>
    public static Action? ChangeWorld { get; internal set; }

    /// <summary>The bag holds something that cannot be had again, and should not wait for the next automatic save.</summary>
    public static Action? SaveSoon { get; internal set; }

    /// <summary>Whether a lamp shines on a body of this width and height whose lower left cell is that row and column.</summary>
    public static Func<EntityManager, int, int, float, float, bool>? IsLit { get; internal set; }

    public static Action<OpenedTile>? ReadSign { get; internal set; }

    /// <summary>Words over the head of the player with this unit id; 0 is the local one.</summary>
    public static Action<uint, string>? ShowSpeech { get; internal set; }
}
