using System.Net;

namespace Thornveil.Relay;

/// <summary>Keeps one household from taking every place. A line takes one, and counts, before it has said anything.</summary>
sealed class LineCounter(RelayOptions limits, ILogger log)
{
    readonly int most = Math.Min(limits.MaxConnections, FileDescriptors.MostLines);

    /// <summary>From which household each comes.</summary>
    readonly Dictionary<string, IPAddress> lines = [];

    /// <summary>A line through a proxy is counted again once it has said from whom it comes.</summary>
    public bool TryCount(string line, IPAddress household)
    {
        lock (lines)
        {
            int fromThere = lines.Count(other => other.Key != line && other.Value.Equals(household));
            bool hasPlace = fromThere < limits.MaxPerAddress && (lines.Count < most || lines.ContainsKey(line));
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
