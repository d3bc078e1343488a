using System.Text.RegularExpressions;
using Engine.Storage;

namespace Thornveil.Network;

/// <summary>Where the game looks for its relay: on this machine, until the player names another.</summary>
public static class RelayAddress
{
    const string PreferenceKey = "RelayServerUrl";

    /// <summary>Named even where the scheme implies it: here a ws address without a port has another.</summary>
    const UriComponents WithPort =
        UriComponents.Scheme | UriComponents.Host | UriComponents.StrongPort | UriComponents.PathAndQuery;

    public static readonly Uri DefaultServerUrl = new($"ws://127.0.0.1:{Wire.DefaultPort}{Wire.Path}");

    public static Uri Current
    {
        get => Parse(Preferences.GetString(PreferenceKey)) ?? DefaultServerUrl;
        set
        {
            Preferences.SetString(PreferenceKey, value.GetComponents(WithPort, UriFormat.UriEscaped));
            Preferences.Flush();
        }
    }

    /// <summary>A whole ws or wss URL, or as little as a host's name; null for anything else.</summary>
    public static Uri? Parse(string text)
    {
        text = text.Replace('：', ':');
        if (!text.Contains("://")) text = $"ws://{text}";
        if (!Uri.TryCreate(text, UriKind.Absolute, out var url) || url.Scheme is not ("ws" or "wss")) return null;

        // Behind wss without a port stands a web server, which passes the line on.
        var whole = new UriBuilder(url);
        if (url.Scheme == "ws" && !Regex.IsMatch(text, @"^\w+://[^/]*:\d+(/|$)")) whole.Port = Wire.DefaultPort;
        if (url.AbsolutePath == "/") whole.Path = Wire.Path;
        return whole.Uri;
    }
}
