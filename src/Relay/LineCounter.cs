using System.Net;

namespace Thornveil.Relay;

/// <summary>Keeps one household from taking every place. A line takes one, and counts, before it has said anything.</summary>
sealed class LineCounter(RelayOptions limits, ILogger log)
{
    /// <summary>
    /// So many lines above the most are accepted and then refused in words. To a proxy, one that merely hangs up is not running.
    /// </summary>
    const int MostRefusedAtOnce = 50;

    readonly int most = Math.Min(limits.MaxConnections, FileDescriptors.MostLines);

    /// <summary>From which household each comes.</summary>
    readonly Dictionary<string, IPAddress> lines = [];

    /// <summary>A line is counted when it comes, and again when it asks to be let in and has said for whom it is.</summary>
    public bool TryCount(string line, IPAddress household)
    {
        lock (lines)
        {
            bool isAccepted = lines.ContainsKey(line);
            int others = isAccepted ? lines.Count - 1 : lines.Count;
            int fromThere = lines.Count(other => other.Key != line && other.Value.Equals(household));
            bool hasPlace = fromThere < limits.MaxPerAddress && others < (isAccepted ? most : most + MostRefusedAtOnce);
            if (hasPlace) lines[line] = household;
            else log.LogWarning("{Address} gets no line more: it has {Count} of {All}", household, fromThere, lines.Count);
            return hasPlace;
        }
    }

    public void Forget(string line)
    {
        lock (lines) lines.Remove(line);
    }
}
