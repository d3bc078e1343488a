namespace ThornveilWorldSystem;

/// <summary>The clock of the world: days, hours and seasons. It runs while the simulation does and a cell is in view.</summary>
[In<BookkeepingGroup>]
public sealed class WorldTimeSystem : EntitySystem
{
    public const float SecondsADay = ConfigManager.TIME_ONE_DAY;
    public const float SecondsAnHour = SecondsADay / DayPalette.HoursPerDay;

    /// <summary>Days in a season.</summary>
    public const int QUARTERDAY = 10;

    /// <summary>A new world begins at six in the morning.</summary>
    const float FirstMorning = ConfigManager.TIME_DAY_BEGIN;

    static readonly string[] Seasons = ["春", "夏", "秋", "冬"];

    /// <summary>The clock stands still until the world is on the screen.</summary>
    [Gate] readonly Query drawnCells = new Query().All<RenderTileSignComponent>();

    /// <summary>A float would count a frame double after 73 hours of play and not at all after 146.</summary>
    double seconds;

    public float WorldTime { get => (float)seconds; set => seconds = value; }

    /// <summary>What the save stores.</summary>
    public float PlayWorldTime => (float)(seconds - FirstMorning);

    public float WorldDayTime => Math.Min((float)(seconds % SecondsADay), MathF.BitDecrement(SecondsADay));
    public float WorldTime24H => WorldDayTime / SecondsAnHour;

    /// <summary>From 0.</summary>
    public int WorldDay => (int)Math.Floor(seconds / SecondsADay);

    /// <summary>The day of the season, 1 to 10; the season's first day counts as 10.</summary>
    public int WorldDate => WorldDay % QUARTERDAY == 0 ? QUARTERDAY : WorldDay % QUARTERDAY;

    /// <summary>The season, 1 to 4.</summary>
    public int WorldQuarter => Math.Max(0, WorldDay) / QUARTERDAY % Seasons.Length + 1;

    public string GetQuarterString() => Seasons[WorldQuarter - 1];

    public void SetWorldTime(float worldTime) => seconds = worldTime;

    public void SetWorldTimeByWorldInfo(float playedTime) => seconds = (double)playedTime + FirstMorning;

    protected override void OnUpdate() => seconds += Time.Delta;
}
