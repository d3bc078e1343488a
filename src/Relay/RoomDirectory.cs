namespace Thornveil.Relay;

/// <summary>The rooms by their ids. Their list is written once for each change, however often it is asked for.</summary>
sealed class RoomDirectory
{
    static readonly TimeSpan PushInterval = TimeSpan.FromSeconds(1);

    readonly OrderedDictionary<string, Room> rooms = [];
    byte[]? reply;
    bool hasNews;
    TimeSpan lastPush;

    public IReadOnlyCollection<Room> All => rooms.Values;

    public byte[] Reply => reply ??= RoomListData.ToJson([.. All.Select(room => room.Summary)]).ToFrame(MsgType.RoomListReply);

    public Room? Find(string id) => rooms.GetValueOrDefault(id);

    public void Add(Room room)
    {
        rooms.Add(room.Id, room);
        NoteChange();
    }

    public void Remove(Room room)
    {
        rooms.Remove(room.Id);
        NoteChange();
    }

    public void NoteChange()
    {
        reply = null;
        hasNews = true;
    }

    /// <summary>The frame to push, if the list has changed and was not pushed just now.</summary>
    public byte[]? TakeNews(TimeSpan now)
    {
        if (!hasNews || now - lastPush < PushInterval) return null;
        hasNews = false;
        lastPush = now;
        return PacketCodec.BuildFrame(MsgType.RoomListPush, Reply.AsSpan(PacketCodec.HEADER_LEN));
    }
}
