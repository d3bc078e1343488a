namespace Thornveil.Network;

/// <summary>What game and relay agree on before the first frame.</summary>
public static class Wire
{
    /// <summary>Goes up whenever older games could no longer play with newer ones. A relay names its own as the latest.</summary>
    public const int VersionCode = 1;

    public const int DefaultPort = 7420;
    public const string Path = "/ws";

    /// <summary>Neither side reads a longer frame.</summary>
    public const int MaxFrameBytes = 8 << 20;

    /// <summary>From anybody but a host. A game's longest are 20 kB.</summary>
    public const int MaxGuestFrameBytes = 64 << 10;

    /// <summary>
    /// The most that a relay reads, on average, from all guests of a room who share an address. One sends 5 kB/s, and 21 in the
    /// heaviest fight.
    /// </summary>
    public const int GuestBytesPerSecond = 192 << 10;

    public const int MaxPlayersInRoom = 6;

    /// <summary>The time in messages: milliseconds since 1970.</summary>
    public static long Timestamp => DateTimeOffset.UtcNow.ToUnixTimeMilliseconds();
}
