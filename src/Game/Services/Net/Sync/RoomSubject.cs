namespace Thornveil.Network;

/// <summary>
/// One thing that the games of a room keep in step: tiles, chat, bullets. Every such class is found automatically and made anew
/// for each room, on the host and on every guest. In <see cref="Begin"/> it says which messages and reports it hears.
/// </summary>
public abstract class RoomSubject
{
    protected internal RoomGame Room { get; internal set; } = null!;

    protected bool IsHost => Room.Manager.IsHost;

    protected static World World => World.Default!;
    protected static EntityManager Entities => World.Entities;
    protected static UnitManager Units => UnitManager.Instance;
    protected static TileManager Tiles => TileManager.Instance;

    /// <summary>All subjects exist by now.</summary>
    protected internal abstract void Begin();

    /// <summary>At the end of every frame, even while the room stands still.</summary>
    protected internal virtual void OnFrame() { }

    /// <summary>Thirty times a second, once this game has the world. It should allocate nothing.</summary>
    protected internal virtual void OnTick() { }

    /// <summary>On the host: a guest has the world, for the first time or again. Tell him what no copy holds.</summary>
    protected internal virtual void OnGuestReady(Guest guest) { }

    /// <summary>On the host: his line has dropped, or he is about to be forgotten. Release what he holds.</summary>
    protected internal virtual void OnGuestAway(Guest guest) { }

    /// <summary>On the host, after <see cref="OnGuestAway"/>: he has left for good.</summary>
    protected internal virtual void OnGuestLeft(Guest guest) { }

    /// <summary>On a guest: the world comes again. The others' units are gone, and only dealings are still answered.</summary>
    protected internal virtual void OnResync() { }

    /// <summary>The room is over; its world may be gone already.</summary>
    protected internal virtual void OnEnd() { }

    /// <summary>Heard on the host, from members who have introduced themselves. Believe nothing that it says.</summary>
    protected void FromGuest<T>(Action<Guest, T> handle) where T : struct, ILayout<T> => Room.Router.Add<T>((uid, message) =>
    {
        if (Room.Guests.TryGetValue(uid, out var guest)) handle(guest, message);
    });

    /// <summary>Heard on a guest, from the host alone.</summary>
    protected void FromHost<T>(Action<T> handle) where T : struct, ILayout<T> =>
        Room.Router.Add<T>((_, message) => handle(message));

    /// <summary>What the rules of this game report, on either side.</summary>
    protected void OnReport<T>(Action<T> handle) where T : RoomReport => Room.Manager.Reported += report =>
    {
        if (report is T wanted) handle(wanted);
    };
}
