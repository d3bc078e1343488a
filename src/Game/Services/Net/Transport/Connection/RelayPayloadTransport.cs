using System.Buffers.Binary;
using Engine.Storage;
using K4os.Compression.LZ4;

namespace Thornveil.Network;

/// <summary>The traffic of one message id. Raw is what the game wrote, wire what travelled in its place.</summary>
public record struct MessageStats(
    long SentRawBytes, long SentWireBytes, long SentCompressedPackets,
    long ReceivedRawBytes, long ReceivedWireBytes, long ReceivedCompressedPackets, long DecodeFailurePackets);

/// <summary>
/// Puts a large payload into an envelope when that pays: 254, version, codec, the payload's message id, its length and its
/// CRC-32 (both big-endian), and then the payload as one LZ4 block.
/// </summary>
public sealed class RelayPayloadTransport
{
    /// <summary>No game message may have this id.</summary>
    public const byte RelayTransportEnvelope = 254;

    public const int RelayLz4MinPayloadBytes = 256, RelayMaxUncompressedPayloadBytes = 4 << 20;

    const byte EnvelopeVersion = 1, CodecLz4Block = 1;
    const int RelayLz4MinSavingsBytes = 16, RelayLz4MinSavingsPercent = 10;
    const int VersionAt = 1, CodecAt = 2, InnerTypeAt = 3, LengthAt = 4, ChecksumAt = 8, RelayLz4EnvelopeHeaderBytes = 12;

    readonly MessageStats[] stats = new MessageStats[byte.MaxValue + 1];
    byte[] envelope = [];

    /// <summary>Envelopes that arrive are opened either way.</summary>
    public bool RelayLz4Enabled { get; set; } = true;

    public long DecodeFailures => stats.Sum(type => type.DecodeFailurePackets);

    public long SentWireBytes => stats.Sum(type => type.SentWireBytes);

    public long ReceivedWireBytes => stats.Sum(type => type.ReceivedWireBytes);

    public MessageStats GetMessageStats(byte innerMsgType) => stats[innerMsgType];

    /// <summary>What the header says, without unpacking. False for anything but an envelope.</summary>
    public static bool TryDescribeEnvelope(ReadOnlySpan<byte> wire, out byte innerMsgType, out int rawLength)
    {
        bool isEnvelope = wire is [RelayTransportEnvelope, ..] && FaultInHeader(wire) is null;
        innerMsgType = isEnvelope ? wire[InnerTypeAt] : default;
        rawLength = isEnvelope ? (int)NumberAt(wire, LengthAt) : 0;
        return isEnvelope;
    }

    /// <summary>The payload once it is unpacked, as far as its sender can be believed.</summary>
    public static (byte MsgType, int Length) Describe(ReadOnlySpan<byte> wire)
    {
        if (TryDescribeEnvelope(wire, out byte innerMsgType, out int rawLength)) return (innerMsgType, rawLength);
        return (wire.IsEmpty ? default : wire[0], wire.Length);
    }

    /// <summary>The payload itself, or an envelope that is valid until the next call.</summary>
    public ReadOnlySpan<byte> WrapForSend(ReadOnlySpan<byte> payload)
    {
        if (payload.IsEmpty) return payload;
        bool mayPay = payload.Length is >= RelayLz4MinPayloadBytes and <= RelayMaxUncompressedPayloadBytes;
        var wire = mayPay && RelayLz4Enabled ? Pack(payload) : payload;

        ref var counted = ref stats[payload[0]];
        counted.SentRawBytes += payload.Length;
        counted.SentWireBytes += wire.Length;
        if (wire.Length < payload.Length) counted.SentCompressedPackets++;
        return wire;
    }

    public bool TryUnwrapFromReceive(ArraySegment<byte> wire, out ArraySegment<byte> payload, out string error)
    {
        payload = wire;
        bool isEnvelope = wire is [RelayTransportEnvelope, ..];
        error = "";
        if (wire.Count == 0) error = "relay payload 为空";
        else if (isEnvelope) error = FaultInHeader(wire) ?? Unpack(wire, out payload) ?? "";
        if (error != "")
        {
            byte blamed = wire is [_, EnvelopeVersion, CodecLz4Block, ..] && wire.Count > RelayLz4EnvelopeHeaderBytes
                ? wire[InnerTypeAt]
                : RelayTransportEnvelope;
            stats[blamed].DecodeFailurePackets++;
            return false;
        }

        ref var counted = ref stats[payload[0]];
        counted.ReceivedRawBytes += payload.Count;
        counted.ReceivedWireBytes += wire.Count;
        if (isEnvelope) counted.ReceivedCompressedPackets++;
        return true;
    }

    ReadOnlySpan<byte> Pack(ReadOnlySpan<byte> payload)
    {
        int worstCase = RelayLz4EnvelopeHeaderBytes + LZ4Codec.MaximumOutputSize(payload.Length);
        if (envelope.Length < worstCase) envelope = new byte[BitOperations.RoundUpToPowerOf2((uint)worstCase)];

        int packed = LZ4Codec.Encode(payload, envelope.AsSpan(RelayLz4EnvelopeHeaderBytes));
        int saving = payload.Length - packed - RelayLz4EnvelopeHeaderBytes;
        bool pays = saving >= RelayLz4MinSavingsBytes && saving * 100 >= payload.Length * RelayLz4MinSavingsPercent;
        if (packed < 1 || !pays) return payload;

        ReadOnlySpan<byte> beginning = [RelayTransportEnvelope, EnvelopeVersion, CodecLz4Block, payload[0]];
        beginning.CopyTo(envelope);
        BinaryPrimitives.WriteInt32BigEndian(envelope.AsSpan(LengthAt), payload.Length);
        BinaryPrimitives.WriteUInt32BigEndian(envelope.AsSpan(ChecksumAt), Crc32.Of(payload));
        return envelope.AsSpan(0, RelayLz4EnvelopeHeaderBytes + packed);
    }

    static string? FaultInHeader(ReadOnlySpan<byte> wire)
    {
        if (wire.Length <= RelayLz4EnvelopeHeaderBytes) return "LZ4 信封长度不足";
        if (wire[VersionAt] != EnvelopeVersion) return $"不支持的 LZ4 信封版本 {wire[VersionAt]}";
        if (wire[CodecAt] != CodecLz4Block) return $"不支持的压缩 codec {wire[CodecAt]}";

        uint length = NumberAt(wire, LengthAt);
        if (length is 0 or > RelayMaxUncompressedPayloadBytes) return $"非法解压长度 {length}";
        return wire[InnerTypeAt] == RelayTransportEnvelope ? "压缩信封禁止嵌套" : null;
    }

    /// <summary>Returns what is wrong with the contents, or null.</summary>
    static string? Unpack(ReadOnlySpan<byte> wire, out ArraySegment<byte> payload)
    {
        payload = new byte[NumberAt(wire, LengthAt)];
        int length = LZ4Codec.Decode(wire[RelayLz4EnvelopeHeaderBytes..], payload);
        if (length != payload.Count) return $"LZ4 解压长度不匹配 expected={payload.Count} actual={length}";
        if (payload[0] != wire[InnerTypeAt]) return $"业务类型不匹配 envelope={wire[InnerTypeAt]} decoded={payload[0]}";

        uint stored = NumberAt(wire, ChecksumAt), computed = Crc32.Of(payload);
        return stored == computed ? null : $"CRC32 不匹配 expected={stored:X8} actual={computed:X8}";
    }

    static uint NumberAt(ReadOnlySpan<byte> wire, int offset) => BinaryPrimitives.ReadUInt32BigEndian(wire[offset..]);
}
