using System.Net;

namespace Thornveil.Relay;

/// <summary>
/// Those who share an internet connection count as one. With IPv4 they have one address; with IPv6 each home has a network of
/// its own, named by the first half of the address.
/// </summary>
public static class Household
{
    const int NetworkBytes = 8;

    public static IPAddress Of(IPAddress address)
    {
        // A relay that listens for both sees an IPv4 address inside an IPv6 one.
        if (address.IsIPv4MappedToIPv6) return address.MapToIPv4();

        byte[] bytes = address.GetAddressBytes();
        if (bytes.Length > NetworkBytes) bytes.AsSpan(NetworkBytes).Clear();
        return new(bytes);
    }
}
