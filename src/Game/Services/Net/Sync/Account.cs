using Engine.Time;

namespace Thornveil.Network;

/// <summary>
/// A guest's, from when he comes until he leaves. Every message of his carries it until heard; by then his credit may have
/// passed to a newcomer.
/// </summary>
public sealed class Account(string uid, Credit credit)
{
    /// <summary>
    /// Twice what it takes to hear out the quickest digger, after his line and the host's have each been silent for as long as a
    /// line may be.
    /// </summary>
    const double SecondsOfLastWords = 40;

    /// <summary>In the game's time, which does not pass while the host's machine sleeps.</summary>
    double? closedAt;

    public string Uid => uid;

    public Credit Credit => credit;

    /// <summary>Last words may use up half a credit, so that they silence nobody who has it now.</summary>
    public bool MustWait => !IsSilenced && credit.ShareUsed > (closedAt is null ? 1 : 0.5);

    /// <summary>He has left with more to say than any honest guest can have.</summary>
    public bool IsSilenced => Clock.Elapsed - closedAt > SecondsOfLastWords;

    public void Close() => closedAt = Clock.Elapsed;
}
