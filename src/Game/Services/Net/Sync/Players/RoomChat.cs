using ThornveilPlayerSystem;

namespace Thornveil.Network;

/// <summary>What the players say, and what the host says of them. Every line passes through the host, who signs it.</summary>
public sealed class RoomChat : RoomSubject
{
    public const byte ChatTypeNormal = 0, ChatTypeSystem = 1, ChatTypeKill = 2;
    public const int ChatContentCharacterLimit = 128;
    public const float ChatSendIntervalSeconds = 0.5f;

    /// <summary>Of one guest, who has written them at leisure while the connection stood still.</summary>
    const int MaxLinesWaiting = 5;

    readonly HashSet<Guest> greeted = [];

    /// <summary>
    /// On the host. Of lines that arrive together each waits for its turn: their speaker sees them as said. He may have left by
    /// then, and come back as somebody else, so turns go by credit.
    /// </summary>
    readonly List<(Credit Speaker, H2R_Chat Line)> waiting = [];

    /// <summary>Of this game's own player, who speaks no faster than others.</summary>
    readonly Credit own = new();

    /// <summary>Every line of the room, after the console has it.</summary>
    public event Action<H2R_Chat>? OnChatReceived;

    public static string NormalizeChatContent(string? content) =>
        ConsoleMessageText.OneLine(content).Shorten(ChatContentCharacterLimit);

    public static string ResolveLocalPlayerDisplayName() => Guest.NormalizePlayerDisplayName(ConsoleMessageText.OneLine(
        World.GetSystem<PlayerDataSystem>().PlayerModel?.Name, ThornveilNetworkSession.Instance.SelectedRoleName));

    /// <summary>On the host. Null for a unit that is no player.</summary>
    public string? NameOfPlayer(uint unitId)
    {
        if (unitId == Room.Manager.LocalUnitId) return ResolveLocalPlayerDisplayName();
        return Room.OwnerOf(unitId) is { } guest && guest.UnitId == unitId ? guest.RoleName : null;
    }

    /// <summary>False for a line that is empty or comes too soon. The caller shows it to the speaker himself.</summary>
    /// <param name="chatType">The host may also speak as the system.</param>
    public bool SendChat(string content, byte chatType = ChatTypeNormal)
    {
        uint self = Room.Manager.LocalUnitId;
        content = NormalizeChatContent(content);
        bool isAllowed = chatType == ChatTypeNormal || (chatType == ChatTypeSystem && IsHost);
        if (!isAllowed || content == "" || !own.TrySpeak()) return false;

        string name = chatType == ChatTypeSystem ? "" : ResolveLocalPlayerDisplayName();
        if (IsHost) Publish(new(self, name, chatType, FilterHelper.FilterWords(content)!));
        else Room.SendToHost(new C2H_Chat(ChatTypeNormal, content));
        return true;
    }

    /// <summary>On the host: news of a player, which nobody has said.</summary>
    public void BroadcastConsoleMessage(byte chatType, uint aboutUnitId, string content) =>
        Publish(new(aboutUnitId, "", chatType, NormalizeChatContent(content)));

    protected internal override void Begin()
    {
        FromGuest<C2H_Chat>(PassOn);
        FromHost<H2R_Chat>(line => Deliver(line with
        {
            SenderName = Guest.NormalizePlayerDisplayName(line.SenderName),
            Content = NormalizeChatContent(line.Content),
        }));
    }

    protected internal override void OnGuestReady(Guest guest)
    {
        if (greeted.Add(guest))
            BroadcastConsoleMessage(ChatTypeSystem, guest.UnitId, ConsoleMessageText.FormatJoin(guest.RoleName));
    }

    /// <summary>The news that he has left waits its turn like his lines, so all read it after his last words.</summary>
    protected internal override void OnGuestLeft(Guest guest)
    {
        if (greeted.Remove(guest))
            waiting.Add((guest.Credit, new(guest.UnitId, "", ChatTypeSystem, ConsoleMessageText.FormatLeave(guest.RoleName))));
    }

    protected internal override void OnFrame()
    {
        foreach (var next in waiting.ToArray())
        {
            if (!next.Speaker.TrySpeak()) continue;
            waiting.Remove(next);
            using var bill = Room.Accounts.Open(next.Speaker);
            Publish(next.Line);
        }
    }

    void PassOn(Guest guest, C2H_Chat said)
    {
        string content = NormalizeChatContent(said.Content);
        if (said.ChatType != ChatTypeNormal || !guest.IsOnline || content == "") return;
        int before = waiting.Count(next => next.Speaker == guest.Credit && next.Line.ChatType == ChatTypeNormal);
        if (before == MaxLinesWaiting) return;
        waiting.Add((guest.Credit, new(guest.UnitId, guest.RoleName, ChatTypeNormal, FilterHelper.FilterWords(content)!)));
    }

    void Publish(H2R_Chat line)
    {
        Room.SendToRoom(line);
        Deliver(line);
    }

    void Deliver(H2R_Chat line)
    {
        var type = line.ChatType switch
        {
            ChatTypeKill => ConsoleCtrl.MessageType.Kill,
            ChatTypeSystem => ConsoleCtrl.MessageType.System,
            _ => ConsoleCtrl.MessageType.Chat,
        };
        bool isOwnEcho = type == ConsoleCtrl.MessageType.Chat && line.SenderUnitId == Room.Manager.LocalUnitId;
        if (!isOwnEcho && line.Content != "") ConsoleCtrl.Instance.Add(type, line.SenderName, line.Content, line.SenderUnitId);
        OnChatReceived?.Invoke(line);
    }
}
