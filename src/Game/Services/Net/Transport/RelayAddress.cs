using Engine.Storage;

namespace Thornveil.Network;

/// <summary>Where the game looks for its relay: on this machine, until the player names another.</summary>
public static class RelayAddress
{
    const string PreferenceKey = "RelayServerUrl";

    public static readonly Uri DefaultServerUrl = new($"ws://127.0.0.1:{Wire.DefaultPort}{Wire.Path}");

    public static Uri Current
    {
        get => Parse(Preferences.GetString(PreferenceKey)) ?? DefaultServerUrl;
        set
        {
            Preferences.SetString(PreferenceKey, value.AbsoluteUri);
            Preferences.Flush();
        }
    }

    /// <summary>A whole ws or wss URL, or as little as a host's name; null for anything else.</summary>
    public static Uri? Parse(string text)
    {
        if (!text.Contains("://"))
        {
            string port = text.Contains(':') ? "" : $":{Wire.DefaultPort}";
            text = $"ws://{text}{port}";
        }
        if (!Uri.TryCreate(text, UriKind.Absolute, out var url) || url.Scheme is not ("ws" or "wss")) return null;
        return url.AbsolutePath == "/" ? new(url, Wire.Path) : url;
    }
}
