using Engine.Storage;

namespace Thornveil;

/// <summary>Preferences that may be the signed-in user's own. What is not there reads as null or -1.</summary>
public static class PlayerPrefsHelper
{
    public const string Passport = "passport";

    public static string GetUserKey(string key) => $"{AppData.uid}_{key}";

    public static bool HasKey(string key, bool user = false) => Preferences.Has(KeyOf(key, user));
    public static void DeleteKey(string key, bool user = false) => Preferences.Delete(KeyOf(key, user));

    public static string? GetString(string key, bool user = false) =>
        HasKey(key, user) ? Preferences.GetString(KeyOf(key, user)) : null;

    public static int GetInt(string key, bool user = false) => Preferences.GetInt(KeyOf(key, user), -1);
    public static float GetFloat(string key, bool user = false) => Preferences.GetFloat(KeyOf(key, user), -1);

    public static void SetString(string key, string value, bool user = false) => Preferences.SetString(KeyOf(key, user), value);
    public static void SetInt(string key, int value, bool user = false) => Preferences.SetInt(KeyOf(key, user), value);
    public static void SetFloat(string key, float value, bool user = false) => Preferences.SetFloat(KeyOf(key, user), value);

    static string KeyOf(string key, bool user) => user ? GetUserKey(key) : key;
}
