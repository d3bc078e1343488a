using System.Text.Json;
using System.Text.Json.Serialization;
using Engine.Time;
using Values = System.Collections.Immutable.ImmutableSortedDictionary<string, Engine.Storage.Preferences.Value>;

namespace Engine.Storage;

/// <summary>Small typed values by key. They reach the disk only with <see cref="Flush"/> and at the end of the run.</summary>
public static class Preferences
{
    public const string FileName = "preferences.json";

    /// <summary>A key holds one of the three; asked for another type it returns the fallback.</summary>
    internal sealed record Value(int? Int = null, float? Float = null, string? Text = null);

    static readonly Values none = Values.Empty.WithComparers(StringComparer.Ordinal);

    /// <summary>As long as nothing has changed, what was written is the same object.</summary>
    static volatile Values values = none, written = none;

    static Task writing = Task.CompletedTask;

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

    public static void Delete(string key) => values = values.Remove(key);

    /// <summary>Another thread writes them, so no click waits for the disk. A script does, and then finds them there.</summary>
    public static void Flush()
    {
        if (Clock.IsScripted) FlushNow();
        else writing = writing.ContinueWith(_ => Write(), TaskScheduler.Default);
    }

    /// <summary>False, and logged, when the file could not be written; the next flush tries again.</summary>
    public static bool FlushNow()
    {
        Task.WaitAny(writing);
        return Write();
    }

    internal static void Load()
    {
        values = written = none;
        if (!File.Exists(FilePath)) return;
        try
        {
            // Unlike the bytes alone, a stream may begin with the mark that some editors put there.
            using var file = File.OpenRead(FilePath);
            var stored = JsonSerializer.Deserialize(file, PreferencesJson.Default.Values);
            values = written = none.AddRange(stored ?? throw new JsonException());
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

    static void Set(string key, Value value) => values = values.SetItem(key, value);

    static bool Write()
    {
        var newest = values;
        if (newest == written) return true;
        try
        {
            SafeFile.Write(FilePath, JsonSerializer.SerializeToUtf8Bytes(newest, PreferencesJson.Default.Values));
            written = newest;
            return true;
        }
        catch (Exception e) when (SafeFile.IsFailure(e))
        {
            Log.Error($"[Preferences] {FilePath} could not be written", e);
            return false;
        }
    }
}

[JsonSourceGenerationOptions(
    WriteIndented = true,
    AllowTrailingCommas = true,
    DefaultIgnoreCondition = JsonIgnoreCondition.WhenWritingNull,
    NumberHandling = JsonNumberHandling.AllowNamedFloatingPointLiterals)]
[JsonSerializable(typeof(Values), TypeInfoPropertyName = "Values")]
sealed partial class PreferencesJson : JsonSerializerContext;
