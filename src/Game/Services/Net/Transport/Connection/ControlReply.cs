using System.Text.Json;

namespace Thornveil.Network;

/// <summary>The answer to any control request.</summary>
public sealed record ControlReply
{
    /// <summary>Stands in for an answer that can no longer come.</summary>
    public static readonly ControlReply ConnectionLost = new() { ErrorMsg = "连接已断开" };

    public bool Success { get; private init; }

    /// <summary>One of <see cref="ServerError"/>, or empty.</summary>
    public string ErrorCode { get; private init; } = "";

    public string ErrorMsg { get; private init; } = "";

    /// <summary>Of a refusal that came as a number in place of an <see cref="ErrorCode"/>.</summary>
    public int ErrorNumber { get; private init; }

    /// <summary>Why it could not be read; null if it could.</summary>
    public string? Unreadable { get; private init; }

    public JsonElement? Data { get; private init; }

    /// <summary>The room that the data is, or holds.</summary>
    public RoomSummary? Summary { get; private init; }

    /// <summary>Below 1 when the relay names none.</summary>
    public int LatestVersionCode { get; private init; }

    public string DisplayMessage => ServerError.ToDisplayMessage(ErrorCode, ErrorMsg);

    /// <summary>One that cannot be read is a failure, so that whoever waits for it is let go.</summary>
    public static ControlReply Read(JsonElement json)
    {
        try
        {
            if (json.Get("code") is { ValueKind: JsonValueKind.String })
                return new() { ErrorCode = json.GetString("code"), ErrorMsg = json.GetString("msg") };
            int code = json.GetInt("code", -1);
            if (code != 0) return new() { ErrorNumber = code, ErrorMsg = json.GetString("msg", "未知错误") };

            var data = json.Get("data");
            int latest = json.GetInt("latest_version");
            return new()
            {
                Success = true,
                Data = data,
                Summary = RoomSummary.Read(data?.Get("summary") ?? data),
                LatestVersionCode = latest >= 1 ? latest : data?.GetInt("latest_version", -1) ?? -1,
            };
        }
        catch (Exception e) when (ControlJsonUtil.IsMalformed(e))
        {
            return new() { Unreadable = e.Message, ErrorMsg = $"解析回复失败 {e.Message}" };
        }
    }
}
