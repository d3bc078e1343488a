using Engine.Storage;

namespace Thornveil;

/// <summary>What a publisher's store calls this build.</summary>
public sealed record BundleInfo(
    string appId, string productName, string goodsBundleId, string gmVersion, string bundleId, string versionName);

/// <summary>Who is signed in.</summary>
[ResetWithGame(nameof(ForgetAll))]
public static class AppData
{
    public const int AdultAge = 18;

    /// <summary>The channel tag of a passport login.</summary>
    public const string zenloChannel = "zenloplay";

    /// <summary>The address of the account platform; empty unless the preferences name one.</summary>
    public static string zenloUrl => Preferences.GetString(nameof(zenloUrl));

    /// <summary>The base address of the game's own server; empty unless the preferences name one.</summary>
    public static string gmUrl => Preferences.GetString(nameof(gmUrl));

    /// <summary>Null unless a publisher's code has set it.</summary>
    [ResetWithGame]
    public static BundleInfo? Bundle { get; private set; }

    public static string versionName => typeof(AppData).Assembly.GetName().Version!.ToString(fieldCount: 3);

    public static string? uid { get; set; }
    public static string? verfy { get; set; }
    public static string? sess_id { get; set; }
    public static bool is_track { get; set; }

    /// <summary>The tag of the channel that signed him in, such as "local_test". These five are empty until then.</summary>
    public static string channel { get; set; } = "";

    /// <summary>The name of his passport, if he came with one.</summary>
    public static string channelAccount { get; set; } = "";
    public static string channelUid { get; set; } = "";

    /// <summary>Held in memory only: never stored, never logged.</summary>
    public static string channelToken { get; set; } = "";

    /// <summary>The channel's id of the player, once the channel has confirmed it.</summary>
    public static string channelUidChecked { get; set; } = "";

    /// <summary>In whole years; 0 until it has been verified.</summary>
    public static int age { get; set; }

    public static void SetBundleInfo(BundleInfo bundle) => Bundle = bundle;

    /// <summary>Forgets the session.</summary>
    public static void Reset()
    {
        uid = null;
        verfy = null;
        sess_id = null;
        is_track = false;
    }

    /// <summary>Takes over what a channel has confirmed.</summary>
    internal static void SignIn(string channelTag, string userId, string token)
    {
        channel = channelTag;
        channelUid = userId;
        channelToken = token;
        channelUidChecked = userId;
    }

    internal static void ForgetAll()
    {
        Reset();
        SignIn("", "", "");
        channelAccount = "";
        age = 0;
    }
}
