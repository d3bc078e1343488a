namespace Thornveil.Network;

/// <summary>The codes with which the relay refuses, and what the player reads in their place.</summary>
public static class ServerError
{
    public const string InvalidPacket = "INVALID_PACKET";
    public const string InvalidCmd = "INVALID_CMD";
    public const string UidRequired = "UID_REQUIRED";
    public const string RoomNotFound = "ROOM_NOT_FOUND";
    public const string RoomAlreadyExists = "ROOM_ALREADY_EXISTS";
    public const string RoomFull = "ROOM_FULL";
    public const string RoomNotJoinable = "ROOM_NOT_JOINABLE";
    public const string RoomNotMember = "ROOM_NOT_MEMBER";
    public const string RoomPasswordInvalid = "ROOM_PASSWORD_INVALID";
    public const string TargetNotOnline = "TARGET_NOT_ONLINE";
    public const string ReconnectTimeout = "RECONNECT_TIMEOUT";
    public const string RoomDissolved = "ROOM_DISSOLVED";

    /// <summary>These have no text of their own: the relay's message is shown.</summary>
    public const string ServerFull = "SERVER_FULL", TooManyAttempts = "TOO_MANY_ATTEMPTS";

    public static string ToDisplayMessage(string? errorCode, string? errorMsg) =>
        TextOf(NormalizeCode(errorCode) ?? NormalizeCode(errorMsg))
        ?? (string.IsNullOrWhiteSpace(errorMsg) || LooksLikeErrorCode(Bare(errorMsg)) ? "操作失败，请稍后重试" : errorMsg.Trim());

    static string? TextOf(string? code) => code switch
    {
        InvalidPacket => "网络数据异常，请重试",
        InvalidCmd => "请求无效，请重试",
        UidRequired => "尚未登录，请重新进入联机",
        RoomNotFound => "房间不存在或已解散",
        RoomAlreadyExists => "房间已存在，请更换房间名",
        RoomFull => "房间已满",
        RoomNotJoinable => "房间当前不可加入",
        RoomNotMember => "你不在该房间中",
        RoomPasswordInvalid => "房间密码错误",
        TargetNotOnline => "目标玩家不在线",
        ReconnectTimeout => "重连超时，请重新加入",
        RoomDissolved => "房间已解散",
        _ => null,
    };

    static string? NormalizeCode(string? text) => Bare(text ?? "") is { Length: > 0 } code ? code.ToUpperInvariant() : null;

    static bool LooksLikeErrorCode(string text) =>
        text.Contains('_') && text.All(letter => char.IsAsciiLetterUpper(letter) || char.IsAsciiDigit(letter) || letter == '_');

    static string Bare(string text) => text.Trim().TrimEnd('.', '。');
}
