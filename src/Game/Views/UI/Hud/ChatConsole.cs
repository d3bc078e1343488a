using Engine.Input;
using Engine.Interface;
using Engine.Scene;
using Engine.Time;
using Thornveil.Network;

namespace Thornveil;

/// <summary>
/// The messages at the foot of the HUD. Closed, it shows each new one for a while and catches no pointers; open, it has a
/// line to write in. It runs on unscaled time.
/// </summary>
public sealed class ChatConsole : Behaviour
{
    /// <summary>Seconds that a new message is shown, an open console waits for the first word, and either fades.</summary>
    const float ConsoleMessageShowTime = 5, ConsoleIdleCloseTime = 5, ConsoleFadeDuration = 0.25f;

    const int OpeningTimeline = 0, ClosingTimeline = 1;

    readonly Subscriptions subscriptions = new();
    readonly ChatSender sender = new();
    SceneObject box = null!;
    InputField input = null!;
    float timeLeft;

    public bool IsOpen { get; private set; }

    OpacityGroup Opacity => box.Get<OpacityGroup>()!;

    /// <summary>Opens it and gives the line the keys.</summary>
    public void Open()
    {
        if (!IsOpen) Show(open: true);
        input.Activate();
        KeepAwake();
    }

    public void Close()
    {
        if (!IsOpen) return;
        Show(open: false);
        timeLeft = 0;
    }

    public void Switch()
    {
        if (IsOpen) Close();
        else Open();
    }

    public void Submit()
    {
        KeepAwake();
        if (sender.IsWaiting) return;
        string content = RoomChat.NormalizeChatContent(input.Text);
        input.Text = "";
        if (content != "") sender.Send(content);
    }

    protected override void OnCreate()
    {
        box = Object.Find("console/box")!;
        input = box.GetInChildren<InputField>()!;
        input.ValueChanged += FilterHelper.CreateLiveMaskListener(input, FilterHelper.NameMinMatchLength);
        input.ValueChanged += _ => KeepAwake();
        input.EditEnded += OnEditEnded;
        sender.Accepted += OnAccepted;
        sender.Refused += OnRefused;
        subscriptions.AddObserver(ConsoleCtrl.NOTI_UPDATE_CONTENT, _ => OnNewContent());
        Show(open: false);
        box.Active = false;
    }

    protected override void OnUpdate()
    {
        sender.Update();
        if (!box.Active) return;
        bool isWriting = input.IsFocused && (!string.IsNullOrWhiteSpace(input.Text) || !Touches.All.IsEmpty);
        if (IsOpen && (isWriting || sender.IsWaiting || TextInput.IsComposing)) KeepAwake();
        timeLeft -= Clock.UnscaledDelta;
        if (IsOpen && timeLeft <= 0) Close();
        Opacity.Alpha = 1 + timeLeft / ConsoleFadeDuration;
        box.Active = Opacity.Alpha > 0;
    }

    protected override void OnDestroy() => subscriptions.Dispose();

    void KeepAwake() => timeLeft = IsOpen ? ConsoleIdleCloseTime : ConsoleMessageShowTime;

    void Show(bool open)
    {
        IsOpen = open;
        box.Active = true;
        box.Get<Image>()!.Enabled = box.Find("line")!.Active = Opacity.TakesPointers = open;
        box.Get<PlayableDirectorUtil>()!.Play(open ? OpeningTimeline : ClosingTimeline);
        ShowContent();
    }

    void OnNewContent()
    {
        box.Active = true;
        ShowContent();
        KeepAwake();
    }

    void ShowContent()
    {
        var view = box.GetInChildren<ScrollRect>()!;
        view.Content!.Object.Get<Label>()!.Text = ConsoleCtrl.Instance.Content;
        view.NormalizedPosition = Vector2.Zero;
    }

    void OnEditEnded(string text)
    {
        if (!IsOpen) return;
        if (input.WasCanceled) Close();
        else if (!GameAction.Chat.WasPressed()) KeepAwake();
        else if (string.IsNullOrWhiteSpace(text)) Close();
        else Submit();
    }

    /// <summary>With keys he goes straight back to the game, and has the ground under his feet free for the mouse.</summary>
    void OnAccepted()
    {
        if (!Touches.AreInUse && !input.IsFocused) Close();
    }

    void OnRefused(string content)
    {
        if (input.Text == "") input.Text = content;
        if (IsOpen) input.Activate();
    }
}
