using System.Diagnostics.CodeAnalysis;
using System.Runtime.InteropServices;

namespace ThornveilWeather;

/// <summary>The weather's two messages. Unlike the room's others, they are little-endian with standard floats.</summary>
public static class WeatherNetworkCodec
{
    public const byte StateMessage = 94, ThunderMessage = 95;

    const byte SchemaVersion = 1;
    const int StatePacketSize = 30, ThunderPacketSize = 20;

    // The two structs are the messages, field for field.
    [StructLayout(LayoutKind.Sequential, Pack = 1)]
    readonly record struct StatePacket(
        byte Type, byte Schema, uint Revision, byte Active, WeatherProfileId Profile, WeatherSource Source, byte Reserved,
        uint Seed, float Elapsed, float Duration, float Time, uint LatestThunder);

    [StructLayout(LayoutKind.Sequential, Pack = 1)]
    readonly record struct ThunderPacket(
        byte Type, byte Schema, uint Revision, uint Sequence, ThunderKind Kind, byte Reserved, float Time, uint VisualSeed);

    /// <param name="authorityWorldTime">The host's play world time, also in the message to one who joins.</param>
    public static byte[] EncodeState(in WeatherWorldState state, float authorityWorldTime) => BytesOf(new StatePacket(
        StateMessage, SchemaVersion, state.revision, state.active, state.profileId, state.source, 0,
        state.seed, state.elapsedSeconds, state.durationSeconds, authorityWorldTime, state.thunderSequence));

    public static byte[] EncodeThunder(in WeatherPendingThunder thunder) => BytesOf(new ThunderPacket(
        ThunderMessage, SchemaVersion, thunder.weatherRevision, thunder.thunderSequence, thunder.kind, 0,
        thunder.scheduledAuthorityWorldTime, thunder.visualSeed));

    public static bool TryDecodeState(
        ReadOnlySpan<byte> payload, out WeatherWorldState state, out float authorityWorldTime,
        [NotNullWhen(false)] out string? error)
    {
        MemoryMarshal.TryRead(payload, out StatePacket read);
        error = FaultOfFrame(payload, StatePacketSize, StateMessage) ?? FaultOf(read);
        authorityWorldTime = read.Time;
        state = WeatherSimulationCore.CreateDefaultClear() with
        {
            revision = read.Revision,
            active = read.Active,
            profileId = read.Profile,
            source = read.Source,
            seed = read.Seed,
            elapsedSeconds = read.Elapsed,
            durationSeconds = read.Duration,
            thunderSequence = read.LatestThunder,
        };
        return error is null;
    }

    public static bool TryDecodeThunder(
        ReadOnlySpan<byte> payload, out WeatherPendingThunder thunder, [NotNullWhen(false)] out string? error)
    {
        MemoryMarshal.TryRead(payload, out ThunderPacket read);
        error = FaultOfFrame(payload, ThunderPacketSize, ThunderMessage) ?? FaultOf(read);
        thunder = new(read.Revision, read.Sequence, read.Kind, read.Time, read.VisualSeed);
        return error is null;
    }

    static byte[] BytesOf<T>(T packet) where T : struct => MemoryMarshal.AsBytes([packet]).ToArray();

    static string? FaultOfFrame(ReadOnlySpan<byte> payload, int size, byte type)
    {
        if (payload.Length != size) return "bad length";
        if (payload[0] != type) return "bad msg type";
        return payload[1] == SchemaVersion ? null : "bad schema";
    }

    static string? FaultOf(StatePacket state)
    {
        if (!Enum.IsDefined(state.Source) || !Enum.IsDefined(state.Profile) || state.Active > 1) return "bad enum";
        if (!float.IsFinite(state.Elapsed) || !float.IsFinite(state.Duration) || !float.IsFinite(state.Time))
            return "non-finite float";
        return state.Elapsed < 0 || state.Duration < 0 ? "time out of range" : null;
    }

    static string? FaultOf(ThunderPacket thunder)
    {
        if (!Enum.IsDefined(thunder.Kind)) return "bad kind";
        return float.IsFinite(thunder.Time) && thunder.VisualSeed != 0 ? null : "bad fields";
    }
}
