using System.Net;

namespace Thornveil.Relay;

/// <summary>Keeps one household from taking every place. A line takes one, and counts, before it has said anything.</summary>
sealed class ConnectionLimiter(RelayOptions limits, ILogger log)
{
    /// <summary>
    /// This many above the limit are accepted and then refused in words. To a proxy, a relay that merely hangs up is not running.
    /// </summary>
    const int MaxRefusedAtOnce = 50;

    readonly int most = Math.Min(limits.MaxConnections, FileDescriptors.MaxLines);

    /// <summary>From which household each comes.</summary>
    readonly Dictionary<string, IPAddress> lines = [];

    /// <summary>Counts an incoming line. One from this machine may be a proxy's, which has yet to say for whom it is.</summary>
    public bool TryAccept(string line, IPAddress from)
    {
        int maxFromThere = IPAddress.IsLoopback(from) ? int.MaxValue : limits.MaxPerAddress;
        return TryCount(line, Household.Of(from), most + MaxRefusedAtOnce, maxFromThere);
    }

    /// <summary>Counts it again when it asks to be let in.</summary>
    public bool TryAdmit(string line, IPAddress household) => TryCount(line, household, most, limits.MaxPerAddress);

    public void Forget(string line)
    {
        lock (lines) lines.Remove(line);
    }

    bool TryCount(string line, IPAddress household, int maxInAll, int maxFromThere)
    {
        lock (lines)
        {
            int others = lines.ContainsKey(line) ? lines.Count - 1 : lines.Count;
            int fromThere = lines.Count(other => other.Key != line && other.Value.Equals(household));
            bool hasPlace = others < maxInAll && fromThere < maxFromThere;
            if (hasPlace) lines[line] = household;
            else log.LogWarning("{Address} gets no more connections: it has {Count} of {All}", household, fromThere, others);
            return hasPlace;
        }
    }
}
