namespace Thornveil;

/// <summary>Who is signed in.</summary>
public static class AppData
{
    public static string? uid { get; set; }
    public static string? verfy { get; set; }
    public static string? sess_id { get; set; }
    public static bool is_track { get; set; }

    public static string channel { get; set; } = "";

    /// <summary>The channel's id of the player, once the channel has confirmed it.</summary>
    public static string channelUidChecked { get; set; } = "";

    /// <summary>The base address of the server that keeps archives; empty unless the preferences name one.</summary>
    public static string gmUrl => Engine.Storage.Preferences.GetString(nameof(gmUrl));

    /// <summary>In whole years; 0 until it has been verified.</summary>
    public static int age { get; set; }

    /// <summary>Forgets the session.</summary>
    public static void Reset()
    {
        uid = null;
        verfy = null;
        sess_id = null;
        is_track = false;
    }

    internal static void ForgetAll()
    {
        Reset();
        channel = "";
        channelUidChecked = "";
        age = 0;
    }
}
