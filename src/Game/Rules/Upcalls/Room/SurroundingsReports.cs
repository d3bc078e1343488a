namespace Thornveil.Network;

/// <summary>What the host's weather tells the room.</summary>
public abstract record WeatherReport : RoomReport
{
    public sealed record State(WeatherWorldState Weather, float PlayWorldTime) : WeatherReport;

    public sealed record Thunder(WeatherPendingThunder Event) : WeatherReport;
}

/// <summary>An effect of the host's creatures, such as the glow of a skill.</summary>
public sealed record EffectReport(int EffectId, Vector2 Place) : RoomReport;

/// <summary>A sound of the host's world that a player is near enough to hear.</summary>
public sealed record SoundReport(int AudioId, Vector2 Place, float Volume) : RoomReport;
