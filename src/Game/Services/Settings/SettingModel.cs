namespace Thornveil;

/// <summary>
/// What the player has chosen. The eight graphics indices, values of <see cref="QualityEnum"/>, follow the quality level.
/// </summary>
public sealed class SettingModel : Model
{
    public const int QualityLevelCount = 5, DefaultQualityLevelIndex = 2;

    /// <summary>Seconds; -1 is off.</summary>
    public static readonly IReadOnlyList<int> saveAutomaticTimeList = [180, 360, 900, 1800, -1, 15, 30];

    public static readonly IReadOnlyList<string> QualityLevelLabels = ["极低", "低", "中", "高", "极高"];
    public static readonly IReadOnlyList<string> GraphIndexLabels = ["非常低", "低", "中", "高", "非常高", "极高"];

    /// <summary>An index outside the list becomes 0.</summary>
    public int SaveTimeIndex
    {
        get;
        set => Set(ref field, (uint)value < saveAutomaticTimeList.Count ? value : 0, "saveTimeIndex");
    }

    public int SaveAutomaticTime { get; set => Set(ref field, value, "saveAutomaticTime"); }
    public int QualityLevelIndex { get; set => Set(ref field, value, "qualityLevelIndex"); } = DefaultQualityLevelIndex;

    /// <summary>The resolution at which the world is drawn.</summary>
    public int DipIndex { get; set => Set(ref field, value, "dipIndex"); }

    public int OutLineIndex { get; set => Set(ref field, value, "outLineIndex"); }
    public int SkyLightIndex { get; set => Set(ref field, value, "skyLightIndex"); }
    public int SceneLightIndex { get; set => Set(ref field, value, "sceneLightIndex"); }
    public int DistortionIndex { get; set => Set(ref field, value, "distortionIndex"); }
    public int GrapIndex { get; set => Set(ref field, value, "grapIndex"); }
    public int MatIndex { get; set => Set(ref field, value, "matIndex"); }
    public int BgIndex { get; set => Set(ref field, value, "bgIndex"); }

    /// <summary>0 to 1; below 0 until it is loaded, which counts as 1.</summary>
    public float SoundValue { get; set => Set(ref field, value, "soundValue"); } = -1;

    /// <inheritdoc cref="SoundValue"/>
    public float MusicValue { get; set => Set(ref field, value, "musicValue"); } = -1;

    public bool OpenGlow { get; set => Set(ref field, value, "openGlow"); }

    public static int GraphIndexFromQualityLevel(int level) => level switch { >= 0 and <= 3 => level, 4 => 5, _ => 2 };

    public static int QualityLevelFromGraphIndex(int index) => index switch { >= 0 and <= 3 => index, 4 => 3, 5 => 4, _ => 2 };

    public static string SaveTimeLabel(int seconds) =>
        seconds switch { < 0 => "关闭", <= 60 => $"{seconds}秒", _ => $"{seconds / 60}分钟" };

    public void SetQuality(int level)
    {
        QualityLevelIndex = Math.Clamp(level, 0, QualityLevelCount - 1);
        DipIndex = OutLineIndex = SkyLightIndex = SceneLightIndex = DistortionIndex = GrapIndex = MatIndex = BgIndex =
            GraphIndexFromQualityLevel(QualityLevelIndex);
    }
}
