using System.Buffers.Binary;
using System.Diagnostics.CodeAnalysis;

namespace Thornveil.MapEditor;

public enum MapEntityActivationMode : byte
{
    /// <summary>As whatever brings the map into a world sees fit.</summary>
    InheritGenerationRule,

    Immediate,
    PlayerProximity,
}

/// <param name="persistent">The unit stays in the world however far away the players are.</param>
public readonly record struct MapEntityRuntimeOptions(bool persistent, MapEntityActivationMode activationMode)
{
    public static MapEntityRuntimeOptions Default => new(persistent: true, MapEntityActivationMode.InheritGenerationRule);
}

/// <summary>
/// The envelope around the create record of a map's item or creature: "MEP1", version, flags, activation, length,
/// record. A payload without the magic is from before the envelope and is the bare record.
/// </summary>
public static class MapEntityPayloadCodec
{
    public const byte Version = 1, PersistentFlag = 1;
    public const int MaxRuntimePayloadBytes = 512;

    const int FlagsAt = 5, ActivationAt = 6, HeaderBytes = 11;

    static ReadOnlySpan<byte> Magic => "MEP1"u8;

    public static byte[] Encode(byte[]? runtimePayload, MapEntityRuntimeOptions options)
    {
        if (runtimePayload?.Length > MaxRuntimePayloadBytes) throw new InvalidDataException("地图实体运行时数据超过 512 字节");
        return PackageFields.Write(writer =>
        {
            writer.Write([.. Magic, Version, options.persistent ? PersistentFlag : default, (byte)options.activationMode]);
            writer.WriteBlock(runtimePayload ?? []);
        });
    }

    public static bool TryDecode(byte[]? payload, [NotNullWhen(true)] out byte[]? runtimePayload,
        out MapEntityRuntimeOptions options, out string error)
    {
        payload ??= [];
        runtimePayload = null;
        options = MapEntityRuntimeOptions.Default;
        bool isBare = !payload.AsSpan().StartsWith(Magic);
        error = isBare ? FaultOfBare(payload) : FaultOf(payload);
        if (error != "") return false;

        runtimePayload = payload[(isBare ? 0 : HeaderBytes)..];
        if (!isBare) options = new(payload[FlagsAt] == PersistentFlag, (MapEntityActivationMode)payload[ActivationAt]);
        return true;
    }

    public static byte[] CreateDefaultItemPayload(int itemId, int itemCount) =>
        Encode(UnitManager.GetDropItemInfo(itemId, itemCount).Span.ToArray(), MapEntityRuntimeOptions.Default);

    public static byte[] CreateDefaultCreaturePayload() => Encode([], MapEntityRuntimeOptions.Default);

    public static bool TryDecodeItemRuntimePayload(byte[]? runtimePayload, out int itemId, out int itemCount, out string error)
    {
        bool isWhole = runtimePayload?.Length is 8 or 12;
        var record = new BytePackage(isWhole ? runtimePayload : null);
        itemId = record.ReadInt();
        itemCount = record.ReadInt();
        error = isWhole ? "" : "地图物品 payload 长度非法";
        return isWhole;
    }

    static string FaultOfBare(byte[] payload) =>
        payload.Length > MaxRuntimePayloadBytes ? "旧版地图实体运行时数据超过 512 字节" : "";

    static string FaultOf(ReadOnlySpan<byte> envelope) => envelope[Magic.Length..] switch
    {
        [not Version and var version, ..] => $"不支持的地图实体数据版本: {version}",
        [_, > PersistentFlag, ..] => "地图实体标记位非法",
        [_, _, > (byte)MapEntityActivationMode.PlayerProximity, ..] => "生物激活策略非法",
        [_, _, _, .. var sized] when sized.Length - sizeof(int) is >= 0 and <= MaxRuntimePayloadBytes
            && BinaryPrimitives.ReadInt32LittleEndian(sized) == sized.Length - sizeof(int) => "",
        _ => "地图实体数据长度非法",
    };
}
