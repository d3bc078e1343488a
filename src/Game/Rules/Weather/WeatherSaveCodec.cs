using System.Diagnostics.CodeAnalysis;
using System.Runtime.InteropServices;
using Engine.Storage;

namespace ThornveilWeather;

/// <summary>
/// "weather.sav". Unlike the other files of a world it is little-endian, with standard floats, a header and a checksum.
/// </summary>
public static class WeatherSaveCodec
{
    const ushort SchemaVersion = 1, HeaderSize = 16;
    const uint PayloadSize = 40;
    const int MaxFileSize = 256;
    const float LongestCountdown = 10_000_000;

    // The two structs are the file, field for field, on every machine that the game runs on.
    readonly record struct Header(uint Magic, ushort Schema, ushort Size, uint PayloadLength, uint Crc);

    readonly record struct Payload(
        byte Active, WeatherProfileId Profile, WeatherSource Source, byte Reserved, uint Revision, uint Seed, uint Rng,
        float Elapsed, float Duration, float Countdown, uint ThunderChecks, uint Thunders, uint Spare);

    static uint Magic => MemoryMarshal.Read<uint>("WTHR"u8);

    public static byte[] Encode(WeatherWorldState state)
    {
        var payload = MemoryMarshal.AsBytes([new Payload(
            state.active, state.profileId, state.source, 0, state.revision, state.seed, state.rngState, state.elapsedSeconds,
            state.durationSeconds, state.naturalCheckRemainingSeconds, state.thunderCheckIndex, state.thunderSequence, 0)]);
        var header = new Header(Magic, SchemaVersion, HeaderSize, PayloadSize, Crc32.Of(payload));
        return [.. MemoryMarshal.AsBytes([header]), .. payload];
    }

    /// <summary>After a failure the state is clear weather.</summary>
    public static bool TryDecode(ReadOnlySpan<byte> bytes, out WeatherWorldState state, [NotNullWhen(false)] out string? error)
    {
        state = WeatherSimulationCore.CreateDefaultClear();
        error = FaultOfFrame(bytes);
        if (error is not null) return false;

        var read = MemoryMarshal.Read<Payload>(bytes[MemoryMarshal.Read<Header>(bytes).Size..]);
        error = FaultOf(read);
        if (error is not null) return false;

        state = new()
        {
            active = read.Active,
            profileId = read.Profile,
            source = read.Source,
            revision = read.Revision,
            seed = read.Seed,
            rngState = read.Rng,
            elapsedSeconds = read.Elapsed,
            durationSeconds = read.Duration,
            naturalCheckRemainingSeconds = read.Countdown,
            thunderCheckIndex = read.ThunderChecks,
            thunderSequence = read.Thunders,
        };
        return true;
    }

    static string? FaultOfFrame(ReadOnlySpan<byte> bytes)
    {
        if (!MemoryMarshal.TryRead(bytes, out Header header)) return "file too short";
        if (bytes.Length > MaxFileSize) return "file too long";
        if (header.Magic != Magic) return "bad magic";
        if (header.Schema != SchemaVersion) return $"incompatible schema={header.Schema}";
        if (header.Size < HeaderSize || bytes.Length < header.Size) return "bad header size";
        if (header.PayloadLength != PayloadSize || bytes.Length < header.Size + PayloadSize) return "bad payload length";
        return Crc32.Of(bytes.Slice(header.Size, (int)PayloadSize)) == header.Crc ? null : "crc mismatch";
    }

    static string? FaultOf(Payload payload)
    {
        float[] times = [payload.Elapsed, payload.Duration, payload.Countdown];
        if (!Enum.IsDefined(payload.Profile) || !Enum.IsDefined(payload.Source)) return "bad enum";
        if (!times.All(float.IsFinite)) return "non-finite float";
        if (payload.Countdown > LongestCountdown || times.Min() < 0) return "float out of range";
        return payload.Active > 1 ? "bad active" : null;
    }
}
