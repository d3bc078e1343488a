namespace Thornveil.Network;

// What holds for the whole room: clock, weather, switches, and the host's departure.

[Message(65)]
public readonly record struct H2R_WorldTime(float WorldTime, int DayCount) : ILayout<H2R_WorldTime>
{
    public H2R_WorldTime Layout(MessageCodec c) => new(c.Field(WorldTime), c.Field(DayCount));
}

/// <summary>For the guardian, the time is his unit id.</summary>
[Message(28)]
public readonly record struct C2H_GameEvent(byte EventType, byte EventState, float EventTime) : ILayout<C2H_GameEvent>
{
    public const byte GameEvent_InvincibleDebug = 100, GameEvent_FortressGuardian = 101, GameEvent_WeatherReserved = 102;

    /// <summary>The host's last save has failed. A version that does not know this type ignores it.</summary>
    public const byte GameEvent_HostStays = 103;

    public C2H_GameEvent Layout(MessageCodec c) => new(c.Field(EventType), c.Field(EventState), c.Field(EventTime));
}

/// <summary>The types are those of <see cref="C2H_GameEvent"/>.</summary>
[Message(69)]
public readonly record struct H2R_GameEvent(byte EventType, byte EventState, float EventTime) : ILayout<H2R_GameEvent>
{
    public H2R_GameEvent Layout(MessageCodec c) => new(c.Field(EventType), c.Field(EventState), c.Field(EventTime));
}

[Message(89)]
public readonly record struct H2R_PVPSwitch(bool IsPvp) : ILayout<H2R_PVPSwitch>
{
    public H2R_PVPSwitch Layout(MessageCodec c) => new(c.Field(IsPvp));
}

[Message(90)]
public readonly record struct H2R_CreateModeSwitch(bool AllowCreateMode) : ILayout<H2R_CreateModeSwitch>
{
    public H2R_CreateModeSwitch Layout(MessageCodec c) => new(c.Field(AllowCreateMode));
}

[Message(91)]
public readonly record struct H2R_CreatureSpawnSwitch(bool AllowCreatureSpawn) : ILayout<H2R_CreatureSpawnSwitch>
{
    public H2R_CreatureSpawnSwitch Layout(MessageCodec c) => new(c.Field(AllowCreatureSpawn));
}

/// <summary>The session sends and hears this one itself.</summary>
[Message(92)]
public readonly record struct H2R_HostTerminating : ILayout<H2R_HostTerminating>
{
    public H2R_HostTerminating Layout(MessageCodec c) => this;
}

/// <summary>The session sends and hears this one itself.</summary>
[Message(96)]
public readonly record struct H2R_HostSaving : ILayout<H2R_HostSaving>
{
    public H2R_HostSaving Layout(MessageCodec c) => this;
}

/// <summary>Made and read by <see cref="WeatherNetworkCodec"/>.</summary>
[Message(94)]
public readonly record struct H2R_WeatherState(byte[] Payload) : ILayout<H2R_WeatherState>
{
    public H2R_WeatherState Layout(MessageCodec c) => new(c.Whole(Payload));
}

/// <summary>Made and read by <see cref="WeatherNetworkCodec"/>.</summary>
[Message(95)]
public readonly record struct H2R_WeatherThunder(byte[] Payload) : ILayout<H2R_WeatherThunder>
{
    public H2R_WeatherThunder Layout(MessageCodec c) => new(c.Whole(Payload));
}
