using ThornveilWorldSystem;

namespace Thornveil.Network;

/// <summary>How the world that is being entered comes to be: by the solo rule, from the host's save, or from the host.</summary>
public enum OnlineMapBootstrapMode { None, HostLoad, ClientLoad }

public enum HostingResult { Loading, NotInLobby, WorldIncomplete }

/// <summary>From the lobby into a room's world. Whatever is refused here, a tip tells the player why.</summary>
public static class MultiplayerWorldEnterHelper
{
    public const string HostMapIncompleteTip = "该地图不完整，无法作为房主世界。请先用单机进入该地图并完整保存后再创建房间。";

    [ResetWithGame]
    public static OnlineMapBootstrapMode CurrentMapBootstrapMode { get; internal set; }

    static ThornveilNetworkSession Session => ThornveilNetworkSession.Instance;

    public static void ClearMapBootstrapMode() => CurrentMapBootstrapMode = OnlineMapBootstrapMode.None;

    /// <summary>Loads the world, or generates a new one; the room opens when that is done.</summary>
    public static HostingResult Host(PendingHostRoomCreation room)
    {
        room.IsWorldSaved = !ThornveilLoadSystem.IsNew(room.HostMapName);
        if (!Session.QueueHostRoomCreation(room)) return HostingResult.NotInLobby;
        if (BeginHostMultiplayerMapLoad(room.HostMapName)) return HostingResult.Loading;

        Session.CancelPendingHostRoomCreation("host_map_invalid");
        return HostingResult.WorldIncomplete;
    }

    /// <param name="onDone">Hears whether the room's world is loading now.</param>
    public static void Join(string roomId, string password, Action<bool> onDone) => Session.JoinRoom(roomId, password, reply =>
    {
        if (!reply.Success) Warn($"加入房间失败：{reply.DisplayMessage}");
        onDone(reply.Success && BeginClientMultiplayerMapLoad(reply.Summary));
    });

    public static bool BeginHostMultiplayerMapLoad(string worldName)
    {
        if (!ThornveilLoadSystem.CanBeHosted(worldName))
        {
            ThornveilLoadSystem.LogMissingWorldSaveFiles(worldName);
            Warn(HostMapIncompleteTip);
            return false;
        }

        BeginLoad(OnlineMapBootstrapMode.HostLoad, ThornveilLoadSystem.LoadWorldSav(worldName));
        return true;
    }

    /// <summary>An empty world of the host's size. One that is too large is not built, and its room is left.</summary>
    public static bool BeginClientMultiplayerMapLoad(RoomSummary? room)
    {
        if (room is { HasWorldGridDimensions: true, WorldHeight: { } height, WorldWidth: { } width })
        {
            if (!WorldSize.TryLimitWorldSize(height, width, out _, out string refusal))
            {
                Warn($"加入房间失败：{refusal}");
                Session.AbandonRoom("world_too_large");
                return false;
            }
            WorldSize.ReconfigureWorldTileGridForMultiplayer(height, width);
        }
        else
        {
            Debug.Log("[MultiplayerWorldEnterHelper] 房间摘要未含 world_height/world_width，保持当前 MainManager 栅格；"
                + "若与房主不一致，请服务端在 room.create / room.join / 房间列表中回传上述字段。");
        }

        BeginLoad(OnlineMapBootstrapMode.ClientLoad, new());
        return true;
    }

    static void BeginLoad(OnlineMapBootstrapMode mode, WorldInfo world)
    {
        CurrentMapBootstrapMode = mode;
        Facade.Instance.SendCommand(CtrlName.WorldCtrl, WorldCtrl.SET_WORLD, world);
        OnlineViews.ShowLoading();
    }

    static void Warn(string tip) => TipsManager.GetInstance().AddTips(tip, TipsManager.TipsType.Warning);
}
