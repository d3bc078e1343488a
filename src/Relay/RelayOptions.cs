using System.Net;

namespace Thornveil.Relay;

/// <summary>Where the relay listens, and the most that a peer can cost it.</summary>
public sealed record RelayOptions
{
    public const string Help = """
          --listen ADDRESS:PORT  127.0.0.1:7420 unless given; 0.0.0.0:7420 lets other machines in, port 0 takes a free one
          --certificate FILE     speak TLS (wss): a PEM file with key, certificate and chain, or a .pfx without a password.
                                 Once it is renewed, new connections get the new one
          --grace SECONDS        how long a player whose connection has dropped keeps his place; 45 unless given
          --per-address COUNT    how many connections, and rooms, one address may have; 50 unless given. Raise it behind a proxy
                                 on another machine, where all players share its address
          --help                 print this list
        """;

    public IPEndPoint Listen { get; init; } = new(IPAddress.Loopback, Wire.DefaultPort);

    public string? CertificateFile { get; init; }

    /// <summary>Longer than the 30 s for which a game tries to come back.</summary>
    public TimeSpan Grace { get; init; } = TimeSpan.FromSeconds(45);

    public TimeSpan TimeToAuthenticate { get; init; } = TimeSpan.FromSeconds(15);

    /// <summary>For a peer that sends nothing, or takes nothing. A game sends a heartbeat every 15 s.</summary>
    public TimeSpan LongestSilence { get; init; } = TimeSpan.FromSeconds(60);

    public int MaxConnections { get; init; } = 2000;

    public int MaxRooms { get; init; } = 300;

    /// <summary>
    /// Lines that an address may hold, and rooms that it may open. Some providers put many families behind one.
    /// </summary>
    public int MaxPerAddress { get; init; } = 50;

    /// <summary>What a room says of itself, as it stands in the list that everybody gets. The game's own take 500.</summary>
    public int MaxRoomBytes { get; init; } = 1024;

    /// <summary>What may wait for one peer; a slower reader is cut off.</summary>
    public long MaxQueuedBytes { get; init; } = 64 << 20;

    /// <summary>
    /// What may wait for all peers together, with long messages that are still coming in. When it runs short, the households that
    /// hold the most lose lines.
    /// </summary>
    public long MaxHeldBytes { get; init; } = 96 << 20;

    /// <summary>
    /// On average over a minute; whoever sends more is slowed down. A host sends 100 kB/s, in the largest crowd 500, and 1 MB for
    /// each guest who needs a copy of the world. What he may send in a minute is enough for ten copies of the largest, and less
    /// than may wait for a guest.
    /// </summary>
    public int HostBytesPerSecond { get; init; } = 1 << 20;

    /// <summary>Likewise, for all guests of a room who share an address.</summary>
    public int GuestBytesPerSecond { get; init; } = Wire.GuestBytesPerSecond;

    /// <summary>In a row, from one address, for one room.</summary>
    public int MaxWrongPasswords { get; init; } = 5;

    public TimeSpan PasswordLockout { get; init; } = TimeSpan.FromSeconds(60);

    /// <exception cref="FormatException">With a sentence for the person who typed them.</exception>
    public static RelayOptions Parse(string[] words) => words.Chunk(2).Aggregate(new RelayOptions(), Apply);

    static RelayOptions Apply(RelayOptions options, string[] pair) => pair switch
    {
        ["--listen", var text] => options with { Listen = ParseEndPoint(text) },
        ["--certificate", var file] => options with { CertificateFile = file },
        ["--grace", var text] when ushort.TryParse(text, out ushort seconds) =>
            options with { Grace = TimeSpan.FromSeconds(seconds) },
        ["--per-address", var text] when ushort.TryParse(text, out ushort count) => options with { MaxPerAddress = count },
        _ => throw new FormatException($"\"{string.Join(' ', pair)}\" is not understood; --help lists the options."),
    };

    static IPEndPoint ParseEndPoint(string text) => IPEndPoint.TryParse(text, out var parsed) && text.EndsWith($":{parsed.Port}")
        ? parsed
        : throw new FormatException($"An address is written like 0.0.0.0:{Wire.DefaultPort}, not \"{text}\".");
}
