using Engine.Time;
using Thornveil.Network;
using Thornveil.Platform;

namespace Thornveil;

/// <summary>Takes what the player says, one message at a time, through the word checks to the room and the console.</summary>
public sealed class ChatSender
{
    /// <summary>Seconds after which a check that has not answered counts as failed.</summary>
    const float Patience = 10;

    const string SensitiveTip = "消息具有敏感词", UncheckedTip = "消息审核失败，请重试";

    /// <summary>The message whose check is under way.</summary>
    Pending? pending;

    /// <summary>Just before the message is shown.</summary>
    public event Action? Accepted;

    /// <summary>With the message, for another try. The player has been told why.</summary>
    public event Action<string>? Refused;

    public bool IsWaiting => pending is not null;

    /// <summary>Asks whether a text may be shown, and calls back with a code and whether it holds a sensitive word.</summary>
    internal Action<string, Action<int, bool>> Check { get; init; } = AskChannel;

    public void Send(string content)
    {
        content = FilterHelper.FilterWordsForName(content);
        if (content.Contains('*'))
        {
            Refuse(content, SensitiveTip);
            return;
        }
        var message = pending = new(content, Clock.Real + Patience);
        Check(content, (code, isSensitive) =>
        {
            if (code != SDKInteractive.Success) Answer(message, UncheckedTip);
            else Answer(message, isSensitive ? SensitiveTip : null);
        });
    }

    /// <summary>Once a frame.</summary>
    public void Update()
    {
        if (pending is { } message && Clock.Real >= message.Deadline) Answer(message, UncheckedTip);
    }

    static void AskChannel(string content, Action<int, bool> answer)
    {
        if (SDKInteractive.GetInstance() is { } channel) channel.StartRoutine(channel.FilterSensitiveWords(content, answer));
        else answer(SDKInteractive.Success, false);
    }

    /// <summary>Returns why the room cannot hear it; null when it has been sent, or the player is alone.</summary>
    static string? TellRoom(string content)
    {
        if (!NetGameManager.IsInOnlineRoom()) return null;
        if (NetGameBootstrap.Room is not { Manager.LocalUnitId: > 0 } room) return "聊天连接尚未就绪";
        bool isSent = ThornveilNetworkSession.Instance.State == SessionState.InRoom && room.Subject<RoomChat>().SendChat(content);
        return isSent ? null : "消息发送失败，请重试";
    }

    /// <summary>An answer that comes too late is ignored.</summary>
    void Answer(Pending message, string? objection)
    {
        if (!ReferenceEquals(message, pending)) return;
        pending = null;
        if ((objection ?? TellRoom(message.Content)) is { } reason)
        {
            Refuse(message.Content, reason);
            return;
        }
        Accepted?.Invoke();
        uint sender = NetGameManager.Instance?.GetReportingUnitId() ?? 0;
        ConsoleCtrl.Instance.Add(ConsoleCtrl.MessageType.Chat, RoomChat.ResolveLocalPlayerDisplayName(), message.Content, sender);
    }

    void Refuse(string content, string reason)
    {
        TipsManager.GetInstance().AddTips(reason);
        Refused?.Invoke(content);
    }

    sealed record Pending(string Content, double Deadline);
}
