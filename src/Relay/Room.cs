using System.Collections.Concurrent;
using System.Net;

namespace Thornveil.Relay;

/// <summary>
/// A host and his guests. Payloads pass under the room's own lock alone, so rooms never wait for each other; all else is
/// called under the lobby's lock as well.
/// </summary>
/// <param name="request">The one that has created it.</param>
sealed class Room(Request request, Player host, RelayOptions limits, ILogger log)
{
    const int MaxDepartedRemembered = 32;

    readonly RoomSummary description = request.Room;
    readonly Lock gate = new();
    readonly RateLimiter hostLimiter = new(limits.HostBytesPerSecond);
    readonly ConcurrentDictionary<IPAddress, RateLimiter> guestLimiters = [];
    readonly List<Player> members = [];

    /// <summary>The last to leave. A host's line may be dead for a while before that shows, so he may have missed them.</summary>
    readonly List<Player> departed = [];

    readonly HashSet<string> kickedUids = [];

    public string Id => description.RoomId;
    public Player Host => host;
    public IPAddress OpenedFrom { get; } = request.From.Address;
    public RoomPassword Password { get; } = new(request.Password, limits);

    public RoomSummary Summary =>
        description with { HostUid = host.Uid, OnlineCount = members.Count, HasPassword = Password.IsSet };

    /// <summary>Guests from one address share theirs, so that nobody can begin afresh with a new line or a new name.</summary>
    public RateLimiter LimiterOf(Connection sender) =>
        sender.Player == host ? hostLimiter : guestLimiters.GetOrAdd(sender.Address, _ => new(limits.GuestBytesPerSecond));

    /// <summary>False when the sender is not a member. What is meant for somebody who is away is dropped.</summary>
    public bool Pass(Player sender, RelayType scope, string targetUid, byte[] frame)
    {
        lock (gate)
        {
            if (sender.Room != this) return false;
            foreach (var member in members)
            {
                bool isMeant = scope switch
                {
                    RelayType.Host => member == host,
                    RelayType.Room => member != sender,
                    _ => member.Uid == targetUid,
                };
                if (isMeant) member.Send(frame);
            }
            return true;
        }
    }

    /// <summary>The answer goes out before anything that he gets as a member.</summary>
    public void Admit(Player player, Request request)
    {
        lock (gate)
        {
            members.Add(player);
            departed.RemoveAll(gone => gone.Uid == player.Uid);
            player.Room = this;
            request.Answer(Summary.ToJson());
            if (player == host) Note("room.created", player);
            else TellOthers(ControlEventName.UserJoined, player);
        }
    }

    /// <summary>The host takes the room with him.</summary>
    public void Remove(Player player, string reason)
    {
        lock (gate)
        {
            TellOthers(player == host ? ControlEventName.Dissolved : ControlEventName.UserLeft, player, reason);
            if (departed.Count == MaxDepartedRemembered) departed.RemoveAt(0);
            departed.Add(player);
            foreach (var member in player == host ? members.ToArray() : [player])
            {
                members.Remove(member);
                member.Room = null;
                if (member.Connection is null)
                    member.LostPlaceBy = member == player ? ServerError.ReconnectTimeout : ServerError.RoomDissolved;
            }
        }
    }

    public Player? FindGuest(string uid) => members.Find(member => member.Uid == uid && member != host);

    public bool HasKicked(Player player) => kickedUids.Contains(player.Uid);

    /// <summary>He and the others hear why he goes. The others then hear that he has gone, as they would of anybody.</summary>
    public void NoteKick(Player guest)
    {
        lock (gate)
        {
            kickedUids.Add(guest.Uid);
            guest.Send(Event(ControlEventName.Kicked, guest));
            TellOthers(ControlEventName.UserKicked, guest);
        }
    }

    public void NoteAbsence(Player player)
    {
        lock (gate)
        {
            TellOthers(ControlEventName.UserOffline, player);
            if (player == host) TellOthers(ControlEventName.Paused, player);
        }
    }

    /// <summary>He also hears what he has missed and needs: a guest whether the host is there, a host who has gone.</summary>
    public void NoteReturn(Player player)
    {
        lock (gate)
        {
            TellOthers(ControlEventName.UserOnline, player);
            if (player == host)
            {
                TellOthers(ControlEventName.Resumed, host);
                foreach (var guest in departed) host.Send(Event(ControlEventName.UserLeft, guest));
                foreach (var guest in members.Where(IsAway)) host.Send(Event(ControlEventName.UserOffline, guest));
            }
            player.Send(Event(IsAway(host) ? ControlEventName.Paused : ControlEventName.Resumed, host));
        }
    }

    static bool IsAway(Player player) => player.Connection is null;

    void TellOthers(string name, Player about, string reason = "")
    {
        Note(name, about, reason);
        byte[] frame = Event(name, about, reason);
        foreach (var member in members)
            if (member != about) member.Send(frame);
    }

    byte[] Event(string name, Player about, string reason = "") =>
        new ControlEventData(name, Id, about.Uid, host.Uid, reason).ToFrame();

    void Note(string name, Player about, string reason = "") =>
        log.LogInformation("{Room} {Event} {Uid} {Reason}", Id, name, about.Uid, reason);
}
