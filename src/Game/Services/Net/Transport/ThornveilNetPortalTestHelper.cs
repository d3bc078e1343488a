namespace Thornveil.Network;

/// <summary>The way online from the list of characters. It answers whatever the relay says with the right screen.</summary>
public sealed class ThornveilNetPortalTestHelper : CSharpSingle<ThornveilNetPortalTestHelper>
{
    /// <summary>The player has asked for the lobby. A connection that merely comes back must not open it.</summary>
    bool isEntering;

    bool isUpdatePromptVisible;

    public ThornveilNetPortalTestHelper()
    {
        Session.OnAuthCompleted += OnAuthCompleted;
        Session.OnSessionStateChanged += state =>
        {
            if (state != SessionState.Idle) return;
            Debug.Log("[NetPortalHelper] 联机会话已断开");
            if (OnlineViews.IsAnyRoomPanelShown) OnlineViews.ShowMainMenu();
        };
    }

    static ThornveilNetworkSession Session => ThornveilNetworkSession.Instance;

    public static ThornveilNetPortalTestHelper Ensure() => Instance;

    /// <summary>Call it after <see cref="ThornveilNetworkSession.RememberSelectedRole"/>.</summary>
    public void BeginFromPortal()
    {
        isEntering = Session is { HasSelectedRole: true, State: SessionState.Idle or SessionState.Connecting };
        if (!Session.HasSelectedRole) Tip("请先选择联机角色");
        else if (Session.State == SessionState.Idle)
            Session.StartConnect(RelayAddress.Current, ResolveLocalUid(), ResolveChannel(), Wire.VersionCode);
        else
        {
            Debug.Log($"[NetPortalHelper] 忽略重复进入联机，当前会话状态={Session.State}");
            if (Session.State == SessionState.Connecting) Tip("正在连接联机服务器，请稍候");
            if (Session.State == SessionState.InLobby) OnlineViews.OpenLobbyPanel();
        }
    }

    /// <summary>Never the publisher's id of the account: the uid is a secret, and that id is not.</summary>
    static string ResolveLocalUid() => $"dev_{DeviceId.ReadOrCreate()}";

    static string ResolveChannel() => AppData.channel == "" ? "android" : "1";

    void OnAuthCompleted(AuthCompletedArgs args)
    {
        switch (args.ResultType)
        {
            case AuthResultType.FirstOrNormal when isEntering:
                Debug.Log("[NetPortalHelper] 首次进入大厅");
                OnlineViews.OpenLobbyPanel();
                break;
            case AuthResultType.ReconnectSuccess when isEntering:
                LoadRoomWorldAgain(args);
                break;
            case AuthResultType.ReconnectExpired:
                bool wasRestarted = args.ReconnectError == ServerError.RoomNotFound;
                Tip(wasRestarted ? "联机服务器重启过，房间已经没有了，已回到游戏大厅" : "重连超时，已回到游戏大厅");
                NetGameBootstrap.OpenLobbyAtTheTitle();
                break;
            case AuthResultType.UpdateRequired:
                ShowUpdateRequiredPrompt();
                break;
        }
        isEntering = false;
    }

    /// <summary>The game was ended or crashed, and is back before the room has given up on it.</summary>
    static void LoadRoomWorldAgain(AuthCompletedArgs args)
    {
        bool isLoading = args.IsHost
            ? Session.TryGetHostReconnectMap(out string world) && MultiplayerWorldEnterHelper.BeginHostMultiplayerMapLoad(world)
            : MultiplayerWorldEnterHelper.BeginClientMultiplayerMapLoad(args.Summary);
        if (isLoading) return;

        if (args.IsHost) Tip("无法找到房主世界存档，房间将解散");
        Session.AbandonRoom("no_world");
        OnlineViews.OpenLobbyPanel();
    }

    void ShowUpdateRequiredPrompt()
    {
        if (isUpdatePromptVisible) return;
        isUpdatePromptVisible = true;
        TipsManager.GetInstance().Alert("当前版本低，请前往平台更新", "确定", null, (_, _, _) =>
        {
            isUpdatePromptVisible = false;
            if (WorldCtrl.Instance.IsWorldReady) NetGameBootstrap.ReturnToMainMenuFromDissolvedRoom();
            else OnlineViews.ShowMainMenu();
        }, disableBgClickClose: true);
    }

    static void Tip(string text) => TipsManager.GetInstance().AddTips(text);
}
