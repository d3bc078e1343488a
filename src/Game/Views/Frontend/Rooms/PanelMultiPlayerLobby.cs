using Engine.Scene;
using Thornveil.Network;

namespace Thornveil;

/// <summary>The rooms that the relay lists, and the way to open one's own.</summary>
public sealed class PanelMultiPlayerLobby : ViewBase
{
    RowList<RoomSummary> list = null!;

    static ThornveilNetworkSession Session => ThornveilNetworkSession.Instance;

    protected override void OnInitDone() =>
        list = new(Find("Content/Scroll/Scroll View/Viewport/Content/roomItemTemplate"), TextsOf, OpenRoomInfo);

    protected override void OnAppearStart()
    {
        Listen(Session.RoomList, nameof(RoomListHandler.OnRoomListUpdated), list.Show);
        list.Show(Session.RoomList.RoomList);
    }

    protected internal override void OnEscape() => GoBack();

    protected override void OnCLK(SceneObject target)
    {
        switch (target.Name)
        {
            case "[CLK]BtnBack": GoBack(); break;
            case "[CLK]BtnRefresh": Session.RoomList.RequestRoomList(); break;
            case "[CLK]BtnCreate": OnlineViews.OpenRoomPanel(); break;
        }
    }

    static (string, string)[] TextsOf(RoomSummary room) =>
    [
        ("txtRoomName", room.ShownName()),
        ("txtDesc", room.ShownDescription()),
        ("txtPlayerCount", $"{room.OnlineCount}/{room.MaxCount}"),
        ("txtPrivacy", room.HasPassword ? "私密" : "公开"),
    ];

    static void OpenRoomInfo(RoomSummary room)
    {
        if (room.IsFull) TipsManager.GetInstance().Alert("房间已满", null);
        else new RoomInfoArgs(room).Show();
    }

    static void GoBack()
    {
        Session.Disconnect();
        OnlineViews.ShowMainMenu();
    }
}
