using System.Net;
using System.Runtime.InteropServices;
using Microsoft.AspNetCore.Connections;

namespace Thornveil.Relay;

/// <summary>Keeps one address from taking every place. A line takes one, and counts, before it has said anything.</summary>
sealed class LineCounter(int mostPerAddress, ILogger log)
{
    readonly Dictionary<IPAddress, int> lines = [];

    public async Task ServeAsync(ConnectionContext line, ConnectionDelegate serve)
    {
        var address = Household.Of(((IPEndPoint)line.RemoteEndPoint!).Address);
        if (!TryAdd(address))
        {
            log.LogWarning("{Address} has {Count} lines already", address, mostPerAddress);
            line.Abort();
            return;
        }

        try
        {
            await serve(line);
        }
        finally
        {
            Remove(address);
        }
    }

    bool TryAdd(IPAddress address)
    {
        lock (lines)
        {
            ref int count = ref CollectionsMarshal.GetValueRefOrAddDefault(lines, address, out _);
            if (count >= mostPerAddress) return false;
            count++;
            return true;
        }
    }

    void Remove(IPAddress address)
    {
        lock (lines)
            if (--CollectionsMarshal.GetValueRefOrNullRef(lines, address) == 0) lines.Remove(address);
    }
}
