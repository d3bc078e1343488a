using System.Text.Json;
using Engine.Storage;

namespace Thornveil;

/// <summary>Where the player wants a control, counted from its own place; how large, and how opaque.</summary>
public sealed record SceneMainButtonLayoutEntry(string id = "", float x = 0, float y = 0, float scale = 1, float alpha = 1);

/// <summary>Keeps the player's layout of the controls in the preferences.</summary>
public static class SceneMainButtonLayoutStore
{
    public const string PlayerPrefsKey = "SceneMainButtonLayout";

    public static string NormalizeId(string id) => id.Replace("[CLK]", "");

    /// <summary>The usual size lies in the middle of the slider, half of it at one end and twice at the other.</summary>
    public static float SliderValueToScale(float value) => value <= 0.5f ? 0.5f + value : 2 * value;

    public static float ScaleToSliderValue(float scale) => scale <= 1 ? scale - 0.5f : scale / 2;

    public static void ApplySaved(IEnumerable<SceneMainButtonLayoutTarget> targets)
    {
        var saved = Load();
        foreach (var target in targets)
        {
            var entry = saved.entries?.LastOrDefault(each => NormalizeId(each?.id ?? "") == target.Default.id);
            if (entry is null) continue;
            var origin = saved.positionIsOffset ? Vector2.Zero : target.Home;
            target.Apply(entry with { x = entry.x - origin.X, y = entry.y - origin.Y });
        }
    }

    public static void Save(IEnumerable<SceneMainButtonLayoutTarget> targets)
    {
        var data = new SceneMainButtonLayoutData(positionIsOffset: true, [.. targets.Select(target => target.Entry)]);
        Preferences.SetString(PlayerPrefsKey, JsonSerializer.Serialize(data));
        Preferences.Flush();
    }

    public static void Reset(IEnumerable<SceneMainButtonLayoutTarget> targets)
    {
        Preferences.Delete(PlayerPrefsKey);
        Preferences.Flush();
        foreach (var target in targets) target.Apply(target.Default);
    }

    static SceneMainButtonLayoutData Load()
    {
        try
        {
            return JsonSerializer.Deserialize<SceneMainButtonLayoutData>(Preferences.GetString(PlayerPrefsKey, "null")) ?? new();
        }
        catch (JsonException)
        {
            return new();
        }
    }

    /// <param name="positionIsOffset">Without it, the entries hold the places themselves.</param>
    sealed record SceneMainButtonLayoutData(bool positionIsOffset = false, SceneMainButtonLayoutEntry?[]? entries = null);
}
