using System.Net;
using System.Text.Json.Nodes;

namespace Thornveil.Relay;

// The control requests. Each is answered exactly once, since a game waits for its answer.
sealed partial class Lobby
{
    const int LongestRoomId = 32;

    string? Serve(Request? request)
    {
        if (request is null) return ServerError.InvalidPacket;
        lock (gate)
        {
            if (request.Command == ControlCommand.Auth) Authenticate(request);
            else if (PlayerOf(request.From) is not { } player) request.Refuse(ServerError.UidRequired);
            else if (request.Command == ControlCommand.Create) Create(player, request);
            else if (request.Command == ControlCommand.Join) Join(player, request);
            else if (request.Command == ControlCommand.Leave) Leave(player, request);
            else if (request.Command == ControlCommand.Kick) Kick(player, request);
            else request.Refuse(ServerError.InvalidCmd);
        }
        return null;
    }

    void Authenticate(Request request)
    {
        if (request.Secret == "") request.Refuse(ServerError.UidRequired);
        else if (request.From.Player is not null) request.Refuse(ServerError.InvalidCmd);
        else Welcome(Player.UidOf(request.Secret), request);
    }

    void Welcome(string uid, Request request)
    {
        if (!players.TryGetValue(uid, out var player)) players[uid] = player = new(uid);

        // A game is often back before the relay has noticed that it was gone.
        player.Connection?.Cut("its player has connected again");

        var data = new JsonObject { ["uid"] = uid, ["latest_version"] = Wire.VersionCode };
        if (player.Room is { } room)
        {
            data["room_id"] = room.Id;
            data["is_host"] = room.Host == player;
            data["summary"] = room.Summary.ToJson();
        }
        else if (player.LostPlaceBy is { } error)
        {
            data["reconnect_expired"] = true;
            data["reconnect_error"] = error;
        }
        request.Answer(data);

        request.From.Player = player;
        player.Connection = request.From;
        player.LostPlaceBy = null;
        player.Room?.NoteReturn(player);
    }

    void Create(Player host, Request request)
    {
        var wanted = request.Room;
        bool isSound = wanted.RoomId.Length is > 0 and <= LongestRoomId && wanted.RoomId.All(char.IsAsciiLetterOrDigit)
            && wanted.MaxCount is > 0 and <= Wire.MaxPlayersInRoom
            && wanted.ToJson().ToFrame(MsgType.RoomListPush).Length <= limits.MaxRoomBytes;

        if (!isSound || host.Room is not null) request.Refuse(ServerError.InvalidCmd);
        else if (rooms.Find(wanted.RoomId) is not null) request.Refuse(ServerError.RoomAlreadyExists);
        else if (!HasPlaceForRoomOf(request.From.Address)) request.Refuse(ServerError.ServerFull, "服务器的房间已达上限");
        else
        {
            var room = new Room(request, host, limits, log);
            room.Admit(host, request);
            rooms.Add(room);
        }
    }

    /// <summary>A room outlasts its host's line for a while, so counting the lines is not enough.</summary>
    bool HasPlaceForRoomOf(IPAddress address) =>
        rooms.All.Count < limits.MaxRooms && rooms.All.Count(room => room.OpenedFrom.Equals(address)) < limits.MaxPerAddress;

    void Join(Player guest, Request request)
    {
        var address = request.From.Address;
        if (guest.Room is not null) request.Refuse(ServerError.InvalidCmd);
        else if (rooms.Find(request.Room.RoomId) is not { } room) request.Refuse(ServerError.RoomNotFound);
        else if (room.Host.Connection is null || room.HasKicked(guest)) request.Refuse(ServerError.RoomNotJoinable);
        else if (room.Summary.IsFull) request.Refuse(ServerError.RoomFull);
        else if (room.Password.LocksOut(address)) request.Refuse(ServerError.TooManyAttempts, "密码错误次数过多，请稍后再试");
        else if (!room.Password.Accepts(request.Password, address)) request.Refuse(ServerError.RoomPasswordInvalid);
        else
        {
            room.Admit(guest, request);
            rooms.NoteChange();
        }
    }

    void Leave(Player player, Request request)
    {
        if (player.Room is not { } room || room.Id != request.Room.RoomId)
        {
            request.Refuse(ServerError.RoomNotMember);
            return;
        }

        RemoveFromRoom(player, "left");
        var data = room.Summary.ToJson();
        data["dissolved"] = room.Host == player;
        request.Answer(data);
    }

    void Kick(Player host, Request request)
    {
        if (host.Room is not { } room || room.Host != host || room.Id != request.Room.RoomId)
            request.Refuse(ServerError.RoomNotMember);
        else if (room.FindGuest(request.TargetUid) is not { } guest) request.Refuse(ServerError.TargetNotOnline);
        else
        {
            room.NoteKick(guest);
            RemoveFromRoom(guest, "kicked");
            request.Answer(room.Summary.ToJson());
        }
    }

    void RemoveFromRoom(Player player, string reason)
    {
        var room = player.Room!;
        room.Remove(player, reason);
        if (room.Host == player) rooms.Remove(room);
        else rooms.NoteChange();
    }
}
