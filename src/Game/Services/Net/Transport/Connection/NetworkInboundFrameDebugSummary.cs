using System.Text;

namespace Thornveil.Network;

/// <summary>One line about a frame, for the log. It never quotes a control request, which may hold a secret.</summary>
public static class NetworkInboundFrameDebugSummary
{
    const int RequestPreviewLength = 200, AnswerPreviewLength = 120;

    public static string Build(ReadOnlySpan<byte> frame)
    {
        if (frame.IsEmpty) return "(空)";
        if (PacketCodec.ParseHeader(frame) is not (var type, var length)) return "非法帧(魔术字≠TV)";

        string label = Enum.IsDefined(type) ? $"{type}({(byte)type})" : $"MsgType({(byte)type})";
        var body = frame[PacketCodec.HEADER_LEN..];
        if (body.Length < length) return $"{label} 声明body={length} 实际帧长={frame.Length}(截断)";
        return type switch
        {
            MsgType.RoomListRequest when length > 0 => $"{label} body={length} JSON预览={Preview(body, RequestPreviewLength)}",
            MsgType.RoomListReply or MsgType.RoomListPush => $"{label} body={length} JSON={Encoding.UTF8.GetString(body)}",
            MsgType.ControlReply or MsgType.ControlEvent or MsgType.Error or MsgType.ServerError =>
                $"{label} body={length} 预览={Preview(body, AnswerPreviewLength)}",
            MsgType.RelayRequest when RelayEncoder.TryDecode(body, out var scope, out string target, out var payload) =>
                $"{label} scope={scope} target={target} {Describe(scope, payload)}",
            MsgType.RelayEvent when RelayEventPacket.IsWhole(body) =>
                $"{label} {Describe(RelayEventPacket.Parse(body.ToArray(), new()))}",
            _ => $"{label} bodyLen={length}",
        };
    }

    static string Preview(ReadOnlySpan<byte> body, int longest)
    {
        string text = Encoding.UTF8.GetString(body);
        return text.Length > longest ? $"{text[..longest]}…" : text;
    }

    static string Describe(RelayEventPacket packet) =>
        $"scope={packet.Scope} sender={packet.SenderUid} {Describe(packet.Scope, packet.Payload)}";

    static string Describe(RelayType scope, ReadOnlySpan<byte> payload)
    {
        if (!RelayPayloadTransport.TryDescribeEnvelope(payload, out byte inner, out int raw))
            return $"payload={payload.Length} {NameOf(payload)}";
        return $"RelayLZ4(inner={NameOf([inner])}, raw={raw}, wire={payload.Length}, ratio={(double)payload.Length / raw:P1})";

        string NameOf(ReadOnlySpan<byte> message) => Catalogue.Identify(message, atHost: scope == RelayType.Host)?.Message.Name
            ?? (message.IsEmpty ? "(空)" : $"{message[0]}");
    }
}
