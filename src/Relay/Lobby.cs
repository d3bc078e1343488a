namespace Thornveil.Relay;

/// <summary>
/// Everybody who is connected and every room, in memory only. One lock guards them, and nothing under it waits or parses.
/// </summary>
sealed partial class Lobby(RelayOptions limits, ILogger log)
{
    /// <summary>For this long a player who has lost his place is told so when he returns.</summary>
    static readonly TimeSpan MemoryOfLostPlaces = TimeSpan.FromMinutes(10);

    static readonly byte[] HeartbeatReply = PacketCodec.BuildFrame(MsgType.HeartbeatReply);

    readonly Lock gate = new();
    readonly HashSet<Connection> connections = [];
    readonly Dictionary<string, Player> players = [];
    readonly RoomDirectory rooms = new();

    public void Admit(Connection connection)
    {
        lock (gate) connections.Add(connection);
    }

    public void Forget(Connection connection)
    {
        if (connection.CutReason is { } reason) log.LogWarning("{Address} was cut off: {Reason}", connection.Address, reason);
        lock (gate)
        {
            connections.Remove(connection);
            if (PlayerOf(connection) is not { } player) return;

            player.Connection = null;
            player.AwaySince = MonotonicClock.Now;
            if (player.Room is { } room) room.NoteAbsence(player);
            else players.Remove(player.Uid);
        }
    }

    public void Receive(Connection from, ReadOnlySpan<byte> frame)
    {
        string? error = !PacketCodec.TryParse(frame, out var type, out var body) ? ServerError.InvalidPacket : type switch
        {
            MsgType.RelayRequest => Pass(from, body),
            MsgType.ControlRequest => Serve(Request.Read(from, body)),
            MsgType.RoomListRequest => ListRooms(from),
            MsgType.HeartbeatRequest => AnswerHeartbeat(from),
            _ => ServerError.InvalidPacket,
        };
        if (error is not null) from.Send(new ServerErrorFrame(error, error).ToFrame());
    }

    /// <summary>Ends what has run out of time, and tells those outside the rooms what has changed.</summary>
    public void Tick()
    {
        var now = MonotonicClock.Now;
        lock (gate)
        {
            foreach (var connection in connections) connection.CutIfOverdue(now);
            CutHoarders();
            foreach (var room in rooms.All) room.Password.ForgetOldGuesses(now);
            foreach (var player in players.Values.Where(player => player.Connection is null))
            {
                if (player.Room is not null && now - player.AwaySince > limits.Grace) RemoveFromRoom(player, "timeout");
                if (player.Room is null && now - player.AwaySince > MemoryOfLostPlaces) players.Remove(player.Uid);
            }

            if (rooms.TakeNews(now) is not { } news) return;
            foreach (var player in players.Values.Where(player => player.Room is null)) player.Send(news);
        }
    }

    void CutHoarders()
    {
        // What they hold changes meanwhile, and nobody may be cut off for what another has just got rid of.
        var held = connections.ToDictionary(line => line, line => line.HeldBytes);
        long tooMuch = held.Values.Sum() - limits.MaxHeldBytes;
        if (tooMuch <= 0) return;

        var greediestFirst = connections.GroupBy(line => line.Address)
            .OrderByDescending(home => home.Sum(line => held[line]))
            .SelectMany(home => home.OrderByDescending(line => held[line]));
        foreach (var line in greediestFirst.TakeWhile(_ => tooMuch > 0))
        {
            tooMuch -= held[line];
            line.Cut("its household holds the most while memory is short");
        }
    }

    /// <summary>A connection that a newer one has replaced speaks for nobody.</summary>
    static Player? PlayerOf(Connection connection) => connection.Player?.Connection == connection ? connection.Player : null;

    // Each handler returns the code of its refusal, or null.

    static string? Pass(Connection from, ReadOnlySpan<byte> body)
    {
        if (PlayerOf(from) is not { } sender) return ServerError.UidRequired;
        if (!RelayEncoder.TryDecode(body, out var scope, out string target, out var payload)) return ServerError.InvalidPacket;
        if (target.Length > sender.Uid.Length) return null;

        // The event is longer than the request by the sender's uid, and must not break the receiver's limit.
        byte[] frame = RelayEventPacket.BuildFrame(scope, sender.Uid, target, payload);
        if (frame.Length > Wire.MaxFrameBytes) return ServerError.InvalidPacket;
        return sender.Room?.Pass(sender, scope, target, frame) == true ? null : ServerError.RoomNotMember;
    }

    string? ListRooms(Connection from)
    {
        if (PlayerOf(from) is null) return ServerError.UidRequired;
        lock (gate) from.Send(rooms.Reply);
        return null;
    }

    static string? AnswerHeartbeat(Connection from)
    {
        from.Send(HeartbeatReply);
        return null;
    }
}
