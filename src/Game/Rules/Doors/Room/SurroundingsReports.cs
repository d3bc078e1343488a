namespace Thornveil.Network;

/// <summary>What the host's weather tells the room.</summary>
public abstract record WeatherReport : RoomReport
{
    public sealed record State(WeatherWorldState Weather, float PlayWorldTime) : WeatherReport;

    public sealed record Thunder(WeatherPendingThunder Event) : WeatherReport;
}

/// <summary>A sound of the host's world that a player is near enough to hear.</summary>
public sealed record SoundReport(int AudioId, Vector2 Place, float Volume) : RoomReport;
