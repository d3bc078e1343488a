namespace Thornveil;

/// <summary>The latest lines of the HUD's message console.</summary>
public sealed class ConsoleCtrl : ControllerBase
{
    public const string NOTI_UPDATE_CONTENT = "NOTI_UPDATE_CONSOLE_CONTENT";

    /// <summary>With type and content; type, author and content; or those and the sender's unit id.</summary>
    public const int CMDID_ADD = 1;

    /// <summary>Drops the oldest line.</summary>
    public const int CMDID_REMOVE = 2;

    public const int CMDID_CLEAR = 3;
    public const int MaxMessageCount = 50;

    public enum MessageType : byte { System, Error, Debug, Chat, Kill, Log = Debug }

    /// <param name="SenderUnitId">Who speaks, or who has died; otherwise 0.</param>
    public sealed record ConsoleMessage(MessageType Type, string Author, string Content, uint SenderUnitId);

    readonly Queue<ConsoleMessage> messages = [];

    public static ConsoleCtrl Instance => facade.GetOrCreateController<ConsoleCtrl>();

    /// <summary>The oldest first.</summary>
    public IReadOnlyCollection<ConsoleMessage> Messages => messages;

    /// <summary>All lines, as markup.</summary>
    public string Content { get; private set; } = "";

    public void Add(MessageType type, string? message) => Add(type, "", message, 0);

    /// <summary>Chat also appears over the sender's head; 0 is the local player.</summary>
    public void Add(MessageType type, string? author, string? content, uint senderUnitId)
    {
        content = ConsoleMessageText.OneLine(content);
        if (content == "") return;
        if (messages.Count == MaxMessageCount) messages.Dequeue();
        messages.Enqueue(new(type, ConsoleMessageText.OneLine(author), content, senderUnitId));
        Publish();
        if (type == MessageType.Chat) Requests.ShowSpeech?.Invoke(senderUnitId, content);
    }

    public void Clear()
    {
        if (messages.Count == 0) return;
        messages.Clear();
        Publish();
    }

    public override object? ExecuteCommand(int cmdId, object?[] cmdArgs)
    {
        switch (cmdId, cmdArgs)
        {
            case (CMDID_ADD, [MessageType type, var content]):
                Add(type, content as string);
                break;
            case (CMDID_ADD, [MessageType type, var author, var content, ..]):
                Add(type, author as string, content as string, cmdArgs.ElementAtOrDefault(3) as uint? ?? 0);
                break;
            case (CMDID_REMOVE, _):
                if (messages.TryDequeue(out _)) Publish();
                break;
            case (CMDID_CLEAR, _):
                Clear();
                break;
        }
        return null;
    }

    protected override void OnCreate() => cache = true;

    static string Render(ConsoleMessage message)
    {
        string author = Escape(message.Author);
        string content = Escape(message.Content);
        return message.Type switch
        {
            MessageType.System or MessageType.Kill => $"<color=#869562>[{content}]</color>",
            MessageType.Error => $"<color=#FC8485>[System Error]\n{content}</color>",
            MessageType.Chat when author == "" => $"<color=#B4B4B4>{content}</color>",
            MessageType.Chat => $"<color=#6B97AB>[{author}]</color> <color=#B4B4B4>{content}</color>",
            _ => content,
        };
    }

    /// <summary>Nobody's words may open a tag.</summary>
    static string Escape(string text) => text.Replace('<', '＜').Replace('>', '＞');

    void Publish()
    {
        Content = string.Join('\n', messages.Select(Render));
        PostNotification(NOTI_UPDATE_CONTENT);
    }
}

/// <summary>How rules write to the console.</summary>
public static class ConsoleMessagePublisher
{
    public static void Add(ConsoleCtrl.MessageType type, string? content, uint senderUnitId)
    {
        if (Facade.HasInstance) ConsoleCtrl.Instance.Add(type, "", content, senderUnitId);
    }

    public static void AddSystem(string? content) => Add(ConsoleCtrl.MessageType.System, content, 0);

    public static void AddKill(string? content, uint victimUnitId) => Add(ConsoleCtrl.MessageType.Kill, content, victimUnitId);
}
