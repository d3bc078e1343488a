using Engine.Time;

namespace Thornveil.Network;

/// <summary>
/// The messages that move items between a guest's bag and the host's world arrive exactly once and in order, wherever a
/// line drops. Their subjects need do nothing for that: a message only has to be marked as a dealing.
/// </summary>
public sealed class Dealings : RoomSubject
{
    /// <summary>Nobody who wants to leave waits longer for a line that may be dead.</summary>
    const float MaxSecondsToSettle = 3;

    readonly Dictionary<Guest, ReliableChannel> channels = [];

    /// <summary>On a guest.</summary>
    public ReliableChannel WithHost =>
        field ??= new(note => Room.SendToHost(new C2H_ChannelNote(note)), dealing => Room.PassToHost(dealing));

    /// <summary>On the host.</summary>
    public ReliableChannel With(Guest guest) => channels.TryGetValue(guest, out var channel) ? channel : Open(guest);

    /// <summary>Before a last save. Returns a test for whether all that is under way now has arrived, both ways.</summary>
    public Func<bool> Settle()
    {
        // Dealings that move nothing: what the other side sent earlier arrives before their confirmation.
        if (!IsHost) Room.Subject<ContainerLending>().GiveAllBack();
        foreach (var guest in Room.Guests.Values) Room.SendTo(guest, new H2P_PickItem([]));

        double deadline = Clock.Real + MaxSecondsToSettle;
        return () => Clock.Real >= deadline
            || channels.Values.Append(WithHost).All(channel => channel.IsSettled);
    }

    /// <summary>Until a guest has the world, his first note may have been lost with the line.</summary>
    internal bool TryTake(RelayEventPacket dealing)
    {
        if (!IsHost) return WithHost.TryTake(dealing.Payload);
        bool isTaken = Room.Guests.TryGetValue(dealing.SenderUid, out var guest)
            && (guest.HasWorld || With(guest).IsShared) && With(guest).TryTake(dealing.Payload);

        // Most change a cell or a container, which the room hears of at the end of the frame.
        if (isTaken) Room.Accounts.CountSent(dealing.Payload.Count);
        return isTaken;
    }

    protected internal override void Begin()
    {
        FromGuest<C2H_ChannelNote>((guest, told) => With(guest).Hear(told.Note));
        FromHost<H2P_ChannelNote>(told => WithHost.Hear(told.Note));
    }

    /// <summary>Every gap in a line is followed by a new copy of the world, so this is when both sides resend.</summary>
    protected internal override void OnGuestReady(Guest guest) => With(guest).Resend();

    protected internal override void OnGuestLeft(Guest guest)
    {
        Room.Subject<Farewells>().LayDown(guest);
        channels.Remove(guest);
    }

    ReliableChannel Open(Guest guest) =>
        channels[guest] = new(note => Room.SendTo(guest, new H2P_ChannelNote(note)), dealing => Room.PassTo(guest, dealing));
}
