using Engine.Time;

namespace Thornveil.Network;

/// <summary>
/// The game that a room plays, from when world and room are both there until either goes. It keeps what arrives in order,
/// beats the ticks, and is the subjects' way to the other games. The rules know only its <see cref="Manager"/>.
/// </summary>
public sealed class RoomGame : IDisposable
{
    public const float SyncInterval = 1f / 30;

    /// <summary>Ticks that slow frames have missed are made up for, but not without limit.</summary>
    const float MaxSecondsBehind = 0.25f;

    /// <summary>No frame is this long, and after the longest pause the relay has cut the line.</summary>
    const float ShortestPause = 1, LongestPause = 60;

    /// <summary>
    /// They hear each report in this order. The one that tells of births comes first: whatever else is said of a unit that nobody
    /// knows yet would be dropped.
    /// </summary>
    static readonly Type[] SubjectTypes =
    [
        typeof(UnitLives),
        .. typeof(RoomGame).Assembly.GetTypes()
            .Where(type => type.IsSubclassOf(typeof(RoomSubject)) && !type.IsAbstract && type != typeof(UnitLives))
            .OrderBy(type => type.Name),
    ];

    readonly ThornveilNetworkSession session;
    readonly RoomSubject[] subjects;
    readonly MessageCodec codec = new();
    readonly Subscriptions subscriptions = new();
    readonly Inbox inbox;

    readonly List<(uint UnitId, Action<Entity> Act)> waitingForUnits = [];
    float sinceTick;

    internal RoomGame(ThornveilNetworkSession session, NetGameManager manager)
    {
        this.session = session;
        Manager = manager;
        session.Relay.OnRelayReceived += Receive;
        subscriptions.Defer(() => session.Relay.OnRelayReceived -= Receive);

        subjects = [.. SubjectTypes.Select(type => (RoomSubject)Activator.CreateInstance(type)!)];
        Router = new(Subject<Dealings>().TryTake);
        inbox = new(Act, letter => letter.Payer is not null && Router.IsEarly(letter.Packet), session.PutOut);
        Tell(subject => subject.Room = this);
        Tell(subject => subject.Begin());
    }

    public NetGameManager Manager { get; }

    public MessageRouter Router { get; }

    /// <summary>By uid. Only the host knows them.</summary>
    public Dictionary<string, Guest> Guests { get; } = [];

    public Accounts Accounts { get; } = new();

    /// <summary>The messages that wait because their senders cause too much, or because they come too early.</summary>
    public int HeldBack => inbox.HeldBack;

    /// <summary>The guest in whose block an id lies; null for the host's own.</summary>
    public Guest? OwnerOf(uint unitId) => Guests.Values.FirstOrDefault(guest => guest.Owns(unitId));

    public T Subject<T>() where T : RoomSubject => (T)subjects[Array.IndexOf(SubjectTypes, typeof(T))];

    public void SendToHost<T>(in T message) where T : struct, ILayout<T>
    {
        if (Catalogue.MarkOf<T>().IsDealing) Subject<Dealings>().WithHost.Send(codec.Write(message).ToArray());
        else PassToHost(codec.Write(message));
    }

    /// <summary>To every guest who has the world. Never a dealing.</summary>
    public void SendToRoom<T>(in T message) where T : struct, ILayout<T>
    {
        var payload = codec.Write(message);
        Accounts.CountSent(payload.Length);
        session.Relay.SendToRoom(payload);
    }

    public void SendTo<T>(Guest guest, in T message) where T : struct, ILayout<T>
    {
        if (Catalogue.MarkOf<T>().IsDealing) Subject<Dealings>().With(guest).Send(codec.Write(message).ToArray());
        else PassTo(guest, codec.Write(message));
    }

    /// <summary>Acts on a unit now, or as soon as it is born. Never, if no such unit has been ordered.</summary>
    public void WithUnit(uint unitId, Action<Entity> act)
    {
        if (UnitManager.Instance.TryGetEntityByUnitId(unitId, out var unit)) act(unit);
        else if (UnitManager.Instance.IsUnborn(unitId)) waitingForUnits.Add((unitId, act));
    }

    public void Dispose()
    {
        subscriptions.Dispose();
        inbox.Clear();
        Tell(subject => subject.OnEnd());
    }

    /// <summary>Nothing once he has left: the relay would answer every tick with an error.</summary>
    internal void PassToHost(ReadOnlySpan<byte> payload)
    {
        if (session.Trouble.Current != CountdownMode.HostExited) session.Relay.SendToHost(payload);
    }

    internal void PassTo(Guest guest, ReadOnlySpan<byte> payload)
    {
        Accounts.CountSent(payload.Length);
        session.Relay.SendToPeer(guest.Uid, payload);
    }

    /// <summary>Hears an event of the session in its turn among the packets, as long as the room lasts.</summary>
    internal void Hear(string roomEvent, Action<string> handleUid, Action<string>? atOnce = null)
    {
        Action<ControlEventData> takeTurn = news =>
        {
            atOnce?.Invoke(news.Uid);
            inbox.Add(new(news.Uid, default, Payer: null, () => handleUid(news.Uid)));
        };
        subscriptions.Listen(session.Room, roomEvent, takeTurn);
    }

    internal void HearOwnReturn(Action handle) =>
        subscriptions.Listen(session, nameof(session.OnRoomRejoined), () => inbox.Add(new("", default, Payer: null, handle)));

    internal void Tell(Action<RoomSubject> news) => Array.ForEach(subjects, news);

    /// <summary>Applies all that has arrived.</summary>
    public void Drain()
    {
        ServeNewborns();
        inbox.Drain();
    }

    /// <summary>The subjects' frame, and at most one tick.</summary>
    public void EndFrame()
    {
        if (Clock.UnscaledDelta >= ShortestPause) Accounts.MakeUpFor(Math.Min(Clock.UnscaledDelta, LongestPause));
        foreach (var subject in subjects) subject.OnFrame();

        sinceTick = Math.Min(sinceTick + Clock.UnscaledDelta, MaxSecondsBehind);
        if (sinceTick < SyncInterval) return;
        sinceTick -= SyncInterval;
        if (!Manager.HasWorld) return;
        foreach (var subject in subjects) subject.OnTick();
    }

    void Receive(RelayEventPacket packet) =>
        inbox.Add(new(packet.SenderUid, packet, Manager.IsHost ? Accounts.Of(packet.SenderUid) : null));

    void Act(Inbox.Letter letter)
    {
        if (letter.News is not null) letter.News();
        else if (letter.Payer is { Credit: var credit })
        {
            credit.CountReceived(letter.Work);
            using var bill = Accounts.Open(credit);
            Router.Route(letter.Packet, atHost: true);
        }
        else if (IsHeard(letter.Packet)) Router.Route(letter.Packet, atHost: false);
    }

    /// <summary>What the host says to all concerns a guest only once he has the world.</summary>
    bool IsHeard(RelayEventPacket packet)
    {
        if (Manager.WorldInitDone || packet.Scope != RelayType.Room) return true;

        Debug.Log($"[NetSync] Client 丢弃 Room 广播（WorldInitDone=false） msgType={packet.Payload[0]} "
            + $"senderUid={packet.SenderUid} scope={packet.Scope} len={packet.Payload.Count}");
        return false;
    }

    internal void ServeNewborns()
    {
        if (waitingForUnits.Count == 0) return;
        var waiting = waitingForUnits.ToArray();
        waitingForUnits.Clear();
        foreach (var (unitId, act) in waiting) WithUnit(unitId, act);
    }
}
