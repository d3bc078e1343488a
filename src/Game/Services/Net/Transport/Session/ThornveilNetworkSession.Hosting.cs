using System.Security.Cryptography;
using Engine.Storage;
using ThornveilWorldSystem;

namespace Thornveil.Network;

/// <summary>A room that a player wants to open in one of his worlds. No record, which would print the password.</summary>
public sealed class PendingHostRoomCreation
{
    public string RoomId { get; } = RandomNumberGenerator.GetHexString(12, lowercase: true);

    /// <summary>The name of the world.</summary>
    public required string HostMapName { get; init; }

    public required string RoomName { get; init; }
    public required int MaxCount { get; init; }
    public string LevelId { get; init; } = "";
    public string Password { get; init; } = "";
    public string Description { get; init; } = "";

    /// <summary>False for a new world until its first save.</summary>
    public bool IsWorldSaved { get; set; } = true;
}

// A room is announced only when its world is loaded, so that nobody can join half a world. A new world is saved before that:
// a host who crashes must come back to the one that his guests know.
public sealed partial class ThornveilNetworkSession
{
    PendingHostRoomCreation? pendingHostRoom;
    bool isPublishing;

    public bool HasPendingHostRoomCreation => pendingHostRoom is not null;

    public static string GetHostMapPreferenceKey(string uid) => $"Thornveil.OnlineBattle.HostMap.{uid}";

    public void RememberHostMap(string mapName)
    {
        Preferences.SetString(GetHostMapPreferenceKey(LocalUid), mapName);
        Preferences.Flush();
    }

    /// <summary>The world that this player hosted last, for a return to his room after a restart.</summary>
    public bool TryGetHostReconnectMap(out string mapName)
    {
        mapName = Preferences.GetString(GetHostMapPreferenceKey(LocalUid));
        return mapName != "";
    }

    /// <summary>False outside the lobby, on the way into another's room, and while another room waits.</summary>
    public bool QueueHostRoomCreation(PendingHostRoomCreation room)
    {
        if (State != SessionState.InLobby || joinsUnderWay.Count > 0) return false;
        if (HasPendingHostRoomCreation || isPublishing)
        {
            Debug.Log("[NetworkSession] 已有待发布房间，忽略重复建房");
            return false;
        }

        pendingHostRoom = room;
        return true;
    }

    public void CancelPendingHostRoomCreation(string reason)
    {
        if (HasPendingHostRoomCreation) Debug.Log($"[NetworkSession] 取消待发布房间 reason={reason}");
        pendingHostRoom = null;
    }

    public void PublishPendingHostRoomWhenWorldReady()
    {
        if (pendingHostRoom is not { } room || isPublishing) return;
        if (!NetGameBootstrap.WorldPlayReady || State != SessionState.InLobby) return;
        if (!room.IsWorldSaved)
        {
            World.Default!.GetSystem<GameAutomaticSaveSystem>().SaveSoon();
            return;
        }

        var summary = Describe(room);
        isPublishing = true;
        Room.CreateRoom(summary, room.Password, reply => OnPublished(room, reply.Summary ?? summary, reply));
    }

    /// <summary>The current world has been saved, or could not be.</summary>
    internal void NotifyWorldSaved(bool succeeded)
    {
        if (pendingHostRoom is not { IsWorldSaved: false } room) return;
        room.IsWorldSaved = succeeded;
        if (succeeded) PublishPendingHostRoomWhenWorldReady();
        else GiveUpRoom("新世界没能存档");
    }

    /// <summary>At once, with the world as it stands. The panels queue theirs instead.</summary>
    public void CreateRoom(PendingHostRoomCreation room, Action<ControlReply> onResult) =>
        Room.CreateRoom(Describe(room), room.Password, reply =>
        {
            if (reply.Success) BeginHosting(room, reply.Summary ?? new() { RoomId = room.RoomId });
            onResult(reply);
        });

    RoomSummary Describe(PendingHostRoomCreation room) => new()
    {
        RoomId = room.RoomId,
        LevelId = room.LevelId,
        HostName = SelectedRoleName == "" ? "玩家" : SelectedRoleName,
        MaxCount = room.MaxCount,
        RoomName = room.RoomName,
        Desc = room.Description,
        WorldHeight = TileManager.Instance.Grid.Height,
        WorldWidth = TileManager.Instance.Grid.Width,
    };

    void BeginHosting(PendingHostRoomCreation room, RoomSummary summary)
    {
        RememberHostMap(room.HostMapName);
        EnterRoom(summary, NetRole.Hosting);
    }

    void OnPublished(PendingHostRoomCreation room, RoomSummary summary, ControlReply reply)
    {
        isPublishing = false;

        // It was cancelled meanwhile; or the connection dropped, and it is published again when that is back.
        if (room != pendingHostRoom || State != SessionState.InLobby)
        {
            if (reply.Success) Room.LeaveRoom(summary.RoomId);
            return;
        }

        if (reply.Success)
        {
            pendingHostRoom = null;
            BeginHosting(room, summary);
        }
        else
        {
            Debug.LogError($"[NetworkSession] 创建房间失败 code={reply.ErrorCode} msg={reply.ErrorMsg}");
            GiveUpRoom(reply.DisplayMessage);
        }
    }

    void GiveUpRoom(string reason)
    {
        pendingHostRoom = null;
        TipsManager.GetInstance().AddTips($"创建房间失败：{reason}", TipsManager.TipsType.Warning);
        NetGameBootstrap.ReturnToLobbyAfterRoomPublishFailed();
    }
}
