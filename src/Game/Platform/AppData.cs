namespace Thornveil;

/// <summary>Who is signed in.</summary>
public static class AppData
{
    public static string? uid { get; set; }
    public static string? verfy { get; set; }
    public static string? sess_id { get; set; }
    public static bool is_track { get; set; }

    /// <summary>In whole years; 0 until it has been verified.</summary>
    public static int age { get; set; }

    /// <summary>Forgets the session.</summary>
    public static void Reset() => (uid, verfy, sess_id, is_track) = (null, null, null, false);
}
