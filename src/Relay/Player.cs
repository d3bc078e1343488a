using System.Security.Cryptography;
using System.Text;

namespace Thornveil.Relay;

/// <summary>Somebody who is connected, or who was and may yet come back.</summary>
sealed class Player(string uid)
{
    const int UidBytes = 12;

    /// <summary>The name by which others know him.</summary>
    public string Uid => uid;

    /// <summary>Null while he is away.</summary>
    public Connection? Connection { get; set; }

    public TimeSpan AwaySince { get; set; }

    public Room? Room { get; set; }

    /// <summary>The error that tells how he lost his place while he was away.</summary>
    public string? LostPlaceBy { get; set; }

    /// <summary>What a game sends as its uid is the key to its place, so only a digest of it is kept or shown.</summary>
    public static string UidOf(string secret) =>
        Convert.ToHexStringLower(SHA256.HashData(Encoding.UTF8.GetBytes(secret)), 0, UidBytes);

    public void Send(byte[] frame) => Connection?.Send(frame);
}
