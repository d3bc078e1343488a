using Engine.Graphics;

namespace Thornveil;

/// <summary>
/// The storybook colours in which the backdrop is painted: four bands of sky from the top down, and the tint of clouds
/// and land. The shaders lay the softer colours of the <see cref="DayPalette"/> over them like a glaze.
/// </summary>
static class SkyPaint
{
    static readonly Paint[] Paints =
    [
        //                    night      dawn       day        dusk       storm
        new("skyTop",       "#0E1238", "#5E78C8", "#2F95EC", "#48509E", "#36435E"),
        new("skyHigh",      "#1E2A62", "#C79BCB", "#6FC8FA", "#B4659C", "#566884"),
        new("skyLow",       "#3A4888", "#FFB896", "#C4EEF4", "#F58A5C", "#8295A6"),
        new("skyFoot",      "#55609E", "#FFE3AE", "#FFE9C2", "#FFCB78", "#A4B2B4"),
        new("backdropTint", "#5864A6", "#F3C9C8", "#FFFFFF", "#E8A29A", "#8794AC"),
    ];

    static readonly Color Lightning = Color.Parse("#C8D8F0");

    public static void Publish(float hour, in WeatherEnvironmentOverride weather)
    {
        // A storm is as dark as its hour.
        var daylight = Paints[^1].Clear.At(hour).Color;
        foreach (var paint in Paints)
            ShaderValues.Global.Set(paint.Name,
                weather.ComposeColor(paint.Clear.At(hour).Color, paint.Storm * daylight, Lightning));
    }

    sealed class Paint(string name, string night, string dawn, string day, string dusk, string storm)
    {
        public string Name => name;
        public DayCurve Clear { get; } =
            DayCurve.OfPhases(Color.Parse(night), Color.Parse(dawn), Color.Parse(day), Color.Parse(dusk));
        public Color Storm { get; } = Color.Parse(storm);
    }
}
