using System.Net.NetworkInformation;
using System.Net.Sockets;
using Engine.Storage;

namespace Thornveil;

/// <summary>Tells this installation from all others, without reading anything off the hardware.</summary>
public static class PhysicalNetworkInterface
{
    /// <summary>A random number and the moment at which it was drawn; made once and then kept in the preferences.</summary>
    public static string mac
    {
        get
        {
            if (Preferences.Has(nameof(mac))) return Preferences.GetString(nameof(mac));
            double milliseconds = Math.Ceiling((DateTime.Now - DateTime.UnixEpoch).TotalMilliseconds);
            string made = $"{System.Random.Shared.Next(100_000)}{milliseconds:0}";
            Preferences.SetString(nameof(mac), made);
            Preferences.Flush();
            return made;
        }
    }

    /// <summary>The last IPv4 address of the machine's interfaces; empty when it has none, or will not tell.</summary>
    public static string GetIP4()
    {
        try
        {
            return NetworkInterface.GetAllNetworkInterfaces()
                .SelectMany(each => each.GetIPProperties().UnicastAddresses, (_, unicast) => unicast.Address)
                .LastOrDefault(address => address.AddressFamily == AddressFamily.InterNetwork)?.ToString() ?? "";
        }
        catch (NetworkInformationException)
        {
            return "";
        }
    }
}
