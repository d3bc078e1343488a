namespace Thornveil;

/// <summary>The latest lines of the HUD's message console.</summary>
public sealed class ConsoleCtrl : ControllerBase
{
    public const string NOTI_UPDATE_CONSOLE_CONTENT = "NOTI_UPDATE_CONSOLE_CONTENT";

    const int MostMessages = 50;

    public enum MessageType { System, Error, Debug, Chat, Kill }

    /// <param name="UnitId">Whom it is about, or 0.</param>
    public readonly record struct Message(MessageType Type, string Content, uint UnitId = 0);

    readonly Queue<Message> messages = [];

    public static ConsoleCtrl Instance => facade.GetOrCreateController<ConsoleCtrl>();

    /// <summary>The oldest first.</summary>
    public IReadOnlyCollection<Message> Messages => messages;

    public void Add(Message message)
    {
        if (messages.Count == MostMessages) messages.Dequeue();
        messages.Enqueue(message);
        PostNotification(NOTI_UPDATE_CONSOLE_CONTENT);
    }

    protected override void OnCreate() => cache = true;
}

/// <summary>How rules write to the console.</summary>
public static class ConsoleMessagePublisher
{
    public static void AddSystem(string content) => ConsoleCtrl.Instance.Add(new(ConsoleCtrl.MessageType.System, content));

    public static void AddKill(string content, uint victimUnitId) =>
        ConsoleCtrl.Instance.Add(new(ConsoleCtrl.MessageType.Kill, content, victimUnitId));
}
