using System.Text.Json;
using System.Text.Json.Serialization;

namespace Engine.Storage;

/// <summary>
/// Small typed values by key. They reach the disk only with <see cref="Flush"/>, which the end of the run also calls.
/// </summary>
public static class Preferences
{
    public const string FileName = "preferences.json";

    /// <summary>A key holds one of the three; asked for another type it returns the fallback.</summary>
    internal sealed record Value(int? Int = null, float? Float = null, string? Text = null);

    static SortedDictionary<string, Value> values = new(StringComparer.Ordinal);
    static bool hasChanges;

    static string FilePath => DataFolder.PathOf(FileName);

    public static bool Has(string key) => values.ContainsKey(key);

    public static int GetInt(string key, int fallback = 0) => values.GetValueOrDefault(key)?.Int ?? fallback;

    public static float GetFloat(string key, float fallback = 0) => values.GetValueOrDefault(key)?.Float ?? fallback;

    public static string GetString(string key, string fallback = "") => values.GetValueOrDefault(key)?.Text ?? fallback;

    public static void SetInt(string key, int value) => Set(key, new(Int: value));

    public static void SetFloat(string key, float value) => Set(key, new(Float: value));

    public static void SetString(string key, string value) => Set(key, new(Text: value));

    /// <summary>What it returns puts these keys back to what they hold now; those that hold nothing go.</summary>
    public static Action Remember(params string[] keys)
    {
        var held = Array.ConvertAll(keys, key => (Key: key, Value: values.GetValueOrDefault(key)));
        return () =>
        {
            foreach (var (key, value) in held)
            {
                if (value is null) Delete(key);
                else Set(key, value);
            }
        };
    }

    public static void Delete(string key) => hasChanges |= values.Remove(key);

    /// <summary>False, and logged, when the file could not be written; the next flush tries again.</summary>
    public static bool Flush()
    {
        try
        {
            if (hasChanges) SafeFile.Write(FilePath, JsonSerializer.SerializeToUtf8Bytes(values, PreferencesJson.Default.Values));
            hasChanges = false;
        }
        catch (Exception e) when (SafeFile.IsFailure(e))
        {
            Log.Error($"[Preferences] {FilePath} could not be written", e);
        }
        return !hasChanges;
    }

    internal static void Load()
    {
        values = new(StringComparer.Ordinal);
        hasChanges = false;
        if (!File.Exists(FilePath)) return;
        try
        {
            // Unlike the bytes alone, a stream may begin with the mark that some editors put there.
            using var file = File.OpenRead(FilePath);
            var stored = JsonSerializer.Deserialize(file, PreferencesJson.Default.Values);
            values = new(stored ?? throw new JsonException(), StringComparer.Ordinal);
        }
        catch (JsonException)
        {
            string aside = SafeFile.KeepAside(FilePath);
            Log.Warning($"[Preferences] The file was damaged; it is kept as {aside} and defaults are used.");
        }
        catch (Exception e) when (SafeFile.IsFailure(e))
        {
            throw new StartException($"The preferences in {FilePath} cannot be read: {e.Message}", e);
        }
    }

    static void Set(string key, Value value)
    {
        hasChanges |= values.GetValueOrDefault(key) != value;
        values[key] = value;
    }
}

[JsonSourceGenerationOptions(
    WriteIndented = true,
    AllowTrailingCommas = true,
    DefaultIgnoreCondition = JsonIgnoreCondition.WhenWritingNull,
    NumberHandling = JsonNumberHandling.AllowNamedFloatingPointLiterals)]
[JsonSerializable(typeof(SortedDictionary<string, Preferences.Value>), TypeInfoPropertyName = "Values")]
sealed partial class PreferencesJson : JsonSerializerContext;
