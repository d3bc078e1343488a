namespace Thornveil;

/// <summary>The colours of the day: <c>DayPalette.Sky.At(hour)</c>. Each key is an hour, a colour and an intensity.</summary>
public static partial class DayPalette
{
    public const int HoursPerDay = 24;

    /// <summary>The daylight of the tile world: white, with the darkness as its alpha.</summary>
    public static readonly DayCurve SkyLight = new(
        (0, new(1, 1, 1, 0.6f), 1),
        (5, new(1, 1, 1, 0.4f), 1),
        (6, new(1, 1, 1, 0.2f), 1),
        (7, new(1, 1, 1, 0.1f), 1),
        (8, new(1, 1, 1, 0), 1),
        (12, new(1, 1, 1, 0), 1),
        (18, new(1, 1, 1, 0), 1),
        (19, new(1, 1, 1, 0.5f), 1),
        (20, new(1, 1, 1, 0.6f), 1));

    public static readonly DayCurve Sky = new(
        (0, new(0.1694961f, 0.1942161f, 0.2426471f), 0.15f),
        (5, new(0.2958477f, 0.3458537f, 0.3529412f), 0.25f),
        (6, new(0.4455017f, 0.5573916f, 0.5882353f), 0.5f),
        (7, new(0.5004326f, 0.6544118f, 0.6057992f), 0.7f),
        (8, new(0.5351427f, 0.7158332f, 0.7205882f), 1),
        (12, new(0.5958586f, 0.7573529f, 0.7373053f), 1),
        (18, new(0.6903114f, 0.8235294f, 0.8125045f), 0.7f),
        (19, new(0.2940635f, 0.3438506f, 0.3602941f), 0.5f),
        (20, new(0.2571367f, 0.277622f, 0.3014706f), 0.25f));

    public static readonly DayCurve Horizon = new(
        (0, new(0.2128568f, 0.2279412f, 0.2254444f), 0.35f),
        (5, new(0.3308824f, 0.3047071f, 0.2578936f), 0.6f),
        (6, new(0.5588235f, 0.4610766f, 0.3451557f), 1),
        (7, new(0.6176471f, 0.5577815f, 0.4859429f), 1.3f),
        (8, new(0.6176471f, 0.5561851f, 0.4859429f), 1.7f),
        (12, new(0.7058823f, 0.6950005f, 0.6072664f), 1.7f),
        (18, new(0.8676471f, 0.5565788f, 0.2232915f), 1.2f),
        (19, new(0.3235294f, 0.2616454f, 0.2141004f), 1),
        (20, new(0.23076f, 0.2352941f, 0.2179931f), 0.6f));

    /// <summary>Around the sun or the moon.</summary>
    public static readonly DayCurve Glow = new(
        (0, new(1, 0.9758621f, 0.8970588f, 0.04705882f), 20),
        (5, new(1, 1, 1, 0.05882353f), 20),
        (6, new(1, 0.8617647f, 0.6544118f, 0.3411765f), 10),
        (7, new(1, 0.8063895f, 0.3897059f, 0.3529412f), 15),
        (8, new(1, 0.8683541f, 0.5808823f, 0.1921569f), 15),
        (12, new(1, 0.9249493f, 0.7279412f, 0.2431373f), 5),
        (18, new(1, 0.7617646f, 0.4044118f, 0.8039216f), 3),
        (19, new(0.8788927f, 0.9411765f, 0.9411765f, 0.02745098f), 6),
        (20, new(0.8074178f, 0.824208f, 0.8382353f, 0.03921569f), 5));

    public static readonly DayCurve AmbientFog = new(
        (0, new(1, 0.9764706f, 0.8980393f, 0.01960784f), 15),
        (5, new(1, 1, 1, 0.01960784f), 20),
        (6, new(1, 0.8627452f, 0.654902f, 0), 25),
        (7, new(1, 0.8078432f, 0.3882353f, 0.2352941f), 20),
        (8, new(1, 0.8775924f, 0.6102941f, 0.09803922f), 20),
        (12, new(1, 0.9254903f, 0.7294118f, 0.2745098f), 2),
        (18, new(1, 0.6485801f, 0.2720588f, 1), 2),
        (19, new(0.8784314f, 0.9411765f, 0.9411765f, 0.03921569f), 20),
        (20, new(0.8078432f, 0.8235295f, 0.8392158f, 0.02745098f), 10));

    public static readonly DayCurve Sun = new(
        (6, new(0.9705882f, 0.7886767f, 0.6708477f), 1),
        (8, new(1, 0.9776876f, 0.9191176f), 1),
        (12, new(1, 1, 1), 1),
        (16, new(1, 0.9411764f, 0.8529412f), 1),
        (18, new(1, 0.7463489f, 0.5514706f), 1));

    public static readonly DayCurve Moon = new(
        (0, new(1, 1, 1), 0.9f),
        (8, new(0.9056604f, 0.8898567f, 0.8415806f), 0.7f),
        (19, new(0.9056604f, 0.8898567f, 0.8415806f), 0.7f));

    public static readonly DayCurve Stars = new(
        (0, new(1, 1, 1), 3),
        (5, new(1, 1, 1), 3),
        (7, new(1, 1, 1), 0),
        (17, new(1, 1, 1), 0),
        (19, new(1, 1, 1), 3));
}
