using Engine.Time;

namespace Thornveil.Network;

public enum AuthResultType { FirstOrNormal, ReconnectSuccess, ReconnectExpired, UpdateRequired }

/// <param name="Uid">The name by which the relay and the other players know this one.</param>
public sealed record AuthCompletedArgs(AuthResultType ResultType, string Uid, int LatestVersionCode)
{
    /// <summary>The room that has kept his place. Like the next two, it is set for a return only.</summary>
    public string RoomId { get; init; } = "";

    public bool IsHost { get; init; }
    public RoomSummary? Summary { get; init; }

    public string ReconnectError { get; init; } = "";

    /// <summary>The version that this game has sent; the session fills it in.</summary>
    public int CurrentVersionCode { get; init; }

    /// <summary>Null for a refusal.</summary>
    public static AuthCompletedArgs? Read(ControlReply reply)
    {
        if (reply.Data is not { } data) return null;
        var normal = new AuthCompletedArgs(AuthResultType.FirstOrNormal, data.GetString("uid"), reply.LatestVersionCode);
        if (data.GetBool("reconnect_expired"))
        {
            string why = data.GetString("reconnect_error");
            return normal with { ResultType = AuthResultType.ReconnectExpired, ReconnectError = why };
        }

        return data.GetString("room_id") is not { Length: > 0 } roomId ? normal : normal with
        {
            ResultType = AuthResultType.ReconnectSuccess,
            RoomId = roomId,
            IsHost = data.GetBool("is_host"),
            Summary = reply.Summary,
        };
    }
}

/// <summary>Tells the relay who has connected, once for each socket.</summary>
public sealed class AuthHandler(GameNetworkManager manager)
{
    public const float TimeoutSeconds = 15;

    const string NoAnswer = "联机服务器没有应答";

    double? deadline;

    public event Action<AuthCompletedArgs>? OnAccepted;

    /// <summary>Refused or unanswered, with words for the player. A connection that drops meanwhile is neither.</summary>
    public event Action<string>? OnFailed;

    /// <param name="secret">Whoever knows it can take this player's place, so it is never logged.</param>
    public void SendAuth(string secret, string channel, int versionCode)
    {
        deadline = Clock.Real + TimeoutSeconds;
        Debug.Log($"[AuthHandler] 发送 auth uid=*** channel={channel} version={versionCode}");
        manager.Dispatcher.Request("auth",
            new() { ["cmd"] = ControlCommand.Auth, ["uid"] = secret, ["channel"] = channel, ["version"] = versionCode }, Handle);
    }

    public void Update()
    {
        if (deadline is null || Clock.Real < deadline) return;
        deadline = null;
        Debug.LogWarning($"[AuthHandler] auth 失败 {NoAnswer}");
        OnFailed?.Invoke(NoAnswer);
    }

    static string FaultOf(ControlReply reply)
    {
        if (reply.Success) return "auth 回包缺少 data";
        return reply.ErrorCode != "" ? reply.ErrorCode : $"auth code={reply.ErrorNumber}";
    }

    void Handle(ControlReply reply)
    {
        Debug.Log($"[AuthHandler] 收到 auth 回复原始 JSON\n{reply.Data}");
        var outcome = AuthCompletedArgs.Read(reply);
        deadline = null;
        if (outcome is not null) Accept(outcome);
        else if (manager.IsOpen) Refuse(reply);
    }

    void Accept(AuthCompletedArgs outcome)
    {
        manager.OnAuthSuccess();
        Debug.Log($"[AuthHandler] auth 成功 type={outcome.ResultType} uid={outcome.Uid} "
            + $"roomId={outcome.RoomId} latest_version={outcome.LatestVersionCode}");
        OnAccepted?.Invoke(outcome);
    }

    void Refuse(ControlReply reply)
    {
        Debug.LogError(reply.Unreadable is { } why
            ? $"[AuthHandler] 解析 auth 回复异常 {why}"
            : $"[AuthHandler] auth 回复解析失败 {FaultOf(reply)} {reply.ErrorMsg}");
        OnFailed?.Invoke(reply.DisplayMessage);
    }
}
