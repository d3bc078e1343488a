namespace Thornveil.Network;

/// <summary>What the host's weather tells the room.</summary>
public abstract record WeatherReport
{
    public sealed record State(WeatherWorldState Weather, float PlayWorldTime) : WeatherReport;

    public sealed record Thunder(WeatherPendingThunder Event) : WeatherReport;
}

/// <summary>A sound of the host's world that a player is near enough to hear.</summary>
public readonly record struct SoundReport(int AudioId, Vector2 Place, float Volume);

public sealed partial class NetGameManager
{
    public event Action<WeatherReport>? WeatherReported;
    public event Action<SoundReport>? SoundReported;

    public void Report(WeatherReport report) => WeatherReported?.Invoke(report);

    public void Report(SoundReport report) => SoundReported?.Invoke(report);
}
