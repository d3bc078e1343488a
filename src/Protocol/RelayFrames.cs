using System.Buffers;
using System.Text;

namespace Thornveil.Network;

/// <summary>Whom a payload is for: the room's host, every other member, or one member.</summary>
public enum RelayType : byte { Host = 1, Room = 2, Peer = 3 }

/// <summary>A payload on its way to the relay: scope, length of the target's uid, that uid, payload.</summary>
public static class RelayEncoder
{
    public static byte[] ToHost(ReadOnlySpan<byte> payload) => Encode(RelayType.Host, "", payload);

    public static byte[] ToRoom(ReadOnlySpan<byte> payload) => Encode(RelayType.Room, "", payload);

    public static byte[] ToPeer(string targetUid, ReadOnlySpan<byte> payload) => Encode(RelayType.Peer, targetUid, payload);

    public static byte[] Encode(RelayType scope, string targetUid, ReadOnlySpan<byte> payload) =>
        Encode(new ArrayBufferWriter<byte>(), scope, targetUid, payload).ToArray();

    /// <summary>The frame is valid until the buffer is used again.</summary>
    /// <exception cref="ArgumentException">The uid has more than 255 bytes; no uid from a relay does.</exception>
    public static ReadOnlySpan<byte> Encode(
        ArrayBufferWriter<byte> buffer, RelayType scope, string targetUid, ReadOnlySpan<byte> payload)
    {
        Span<byte> head = stackalloc byte[2 + byte.MaxValue];
        head[0] = (byte)scope;
        head[1] = (byte)Encoding.UTF8.GetBytes(targetUid, head[2..]);

        var frame = buffer.GetSpan(PacketCodec.HEADER_LEN + head.Length + payload.Length);
        return frame[..PacketCodec.WriteFrame(frame, MsgType.RelayRequest, head[..(2 + head[1])], payload)];
    }

    public static bool TryDecode(
        ReadOnlySpan<byte> body, out RelayType scope, out string targetUid, out ReadOnlySpan<byte> payload)
    {
        bool isWhole = body.Length >= 2 && body.Length >= 2 + body[1];
        scope = isWhole ? (RelayType)body[0] : 0;
        targetUid = isWhole && scope == RelayType.Peer ? Encoding.UTF8.GetString(body.Slice(2, body[1])) : "";
        payload = isWhole ? body[(2 + body[1])..] : default;
        return scope is RelayType.Host or RelayType.Room or RelayType.Peer;
    }
}

/// <summary>A payload as the relay delivers it: scope, the lengths of two uids, sender, target, payload.</summary>
/// <param name="SenderUid">As the relay knows the sender, so it can be trusted.</param>
public readonly record struct RelayEventPacket(RelayType Scope, string SenderUid, string TargetUid, ArraySegment<byte> Payload)
{
    const int HeadBytes = 3;

    public static bool IsWhole(ReadOnlySpan<byte> body) =>
        body.Length >= HeadBytes && body.Length >= HeadBytes + body[1] + body[2];

    /// <summary>Allocates nothing: the payload stays where it is, and a uid is made once.</summary>
    /// <exception cref="ArgumentException">The body is shorter than it says.</exception>
    public static RelayEventPacket Parse(ArraySegment<byte> body, UidCache uids)
    {
        if (!IsWhole(body)) throw new ArgumentException("relay_event body 长度不足，无法解析");

        var sender = body.Slice(HeadBytes, body[1]);
        var target = body.Slice(HeadBytes + sender.Count, body[2]);
        var payload = body.Slice(HeadBytes + sender.Count + target.Count);
        return new((RelayType)body[0], uids.Read(sender), uids.Read(target), payload);
    }

    public static byte[] BuildFrame(RelayType scope, string senderUid, string targetUid, ReadOnlySpan<byte> payload)
    {
        Span<byte> head = stackalloc byte[HeadBytes + 2 * byte.MaxValue];
        head[0] = (byte)scope;
        head[1] = checked((byte)Encoding.UTF8.GetBytes(senderUid, head[HeadBytes..]));
        head[2] = checked((byte)Encoding.UTF8.GetBytes(targetUid, head[(HeadBytes + head[1])..]));
        return PacketCodec.BuildFrame(MsgType.RelayEvent, head[..(HeadBytes + head[1] + head[2])], payload);
    }
}
