namespace ThornveilWeather;

public enum WeatherProfileId : byte { None, Light, Moderate, Thunderstorm }

public enum WeatherSource : byte { None, Natural, FortressBoss, Debug, SaveRestore }

/// <summary>Near thunder has a bolt and a flash; far thunder is only heard.</summary>
public enum ThunderKind : byte { Near = 1, Far = 2 }

/// <summary>The weather as the world's authority knows it; the same values travel in the save and to guests.</summary>
public record struct WeatherWorldState : IComponent
{
    /// <summary>1 while a storm runs.</summary>
    public byte active;

    public WeatherProfileId profileId;
    public WeatherSource source;

    /// <summary>Grows with every start, end and load, and so orders states between host and guests.</summary>
    public uint revision;

    public uint seed, rngState;
    public float elapsedSeconds, durationSeconds, naturalCheckRemainingSeconds;
    public uint thunderCheckIndex, thunderSequence;

    public readonly bool IsActive => active == 1;
}
