namespace Thornveil.Network;

/// <summary>How the world that is being entered comes to be: by the solo rule, from the host's save, or from the host.</summary>
public enum OnlineMapBootstrapMode { None, HostLoad, ClientLoad }

public static class MultiplayerWorldEnterHelper
{
    public static OnlineMapBootstrapMode CurrentMapBootstrapMode { get; internal set; }

    public static void ClearMapBootstrapMode() => CurrentMapBootstrapMode = OnlineMapBootstrapMode.None;
}
