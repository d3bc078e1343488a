using System.Buffers.Binary;
using System.Text;

namespace Thornveil.Network;

public enum MsgType : byte
{
    ControlRequest = 1,
    ControlReply = 2,
    ControlEvent = 3,
    RoomListRequest = 10,
    RoomListReply = 11,
    RoomListPush = 12,
    RelayRequest = 20,
    RelayEvent = 21,
    HeartbeatRequest = 30,
    HeartbeatReply = 31,
    Error = 40,
    ServerError = 41,
}

public readonly record struct PacketHeader(MsgType MsgType, uint BodyLength);

/// <summary>Each WebSocket message is one frame: "TV", a type, the big-endian length of the body, and the body.</summary>
public static class PacketCodec
{
    public const ushort MAGIC = 0x5456;
    public const int HEADER_LEN = 7;

    /// <summary>Null when the bytes do not begin with a header. Whether the body is there is not checked.</summary>
    public static PacketHeader? ParseHeader(ReadOnlySpan<byte> frame) =>
        frame.Length >= HEADER_LEN && BinaryPrimitives.ReadUInt16BigEndian(frame) == MAGIC
            ? new((MsgType)frame[2], BinaryPrimitives.ReadUInt32BigEndian(frame[3..]))
            : null;

    /// <summary>False unless the bytes are exactly one frame.</summary>
    public static bool TryParse(ReadOnlySpan<byte> frame, out MsgType type, out ReadOnlySpan<byte> body)
    {
        var header = ParseHeader(frame);
        bool isWhole = header?.BodyLength == frame.Length - HEADER_LEN;
        type = header?.MsgType ?? 0;
        body = isWhole ? frame[HEADER_LEN..] : default;
        return isWhole;
    }

    public static byte[] BuildFrame(MsgType type, ReadOnlySpan<byte> body = default) => BuildFrame(type, head: [], body);

    public static byte[] BuildFrame(MsgType type, string json) => BuildFrame(type, Encoding.UTF8.GetBytes(json));

    /// <summary>For a body in two pieces, so that a long payload is copied only once.</summary>
    public static byte[] BuildFrame(MsgType type, ReadOnlySpan<byte> head, ReadOnlySpan<byte> rest)
    {
        var frame = new byte[HEADER_LEN + head.Length + rest.Length];
        WriteFrame(frame, type, head, rest);
        return frame;
    }

    /// <summary>Returns how much of the buffer the frame takes.</summary>
    public static int WriteFrame(Span<byte> buffer, MsgType type, ReadOnlySpan<byte> head, ReadOnlySpan<byte> rest)
    {
        BinaryPrimitives.WriteUInt16BigEndian(buffer, MAGIC);
        buffer[2] = (byte)type;
        BinaryPrimitives.WriteInt32BigEndian(buffer[3..], head.Length + rest.Length);
        head.CopyTo(buffer[HEADER_LEN..]);
        rest.CopyTo(buffer[(HEADER_LEN + head.Length)..]);
        return HEADER_LEN + head.Length + rest.Length;
    }
}
