namespace Thornveil.Network;

/// <summary>The screens that going online leads through, by their names in the registry.</summary>
static class OnlineViews
{
    const string MainMenu = ViewName.PanelGamePortal, Loading = ViewName.PanelLoading;
    const string Lobby = ViewName.PanelMultiPlayerLobby, RoomForm = ViewName.PanelMultiPlayerRoom;

    static readonly string[] RoomPanels = [Lobby, RoomForm, ViewName.PanelMultiPlayerMapInfo];
    static readonly string[] Menus =
        [MainMenu, ViewName.PanelRoleListMain, ViewName.PanelMapListMain, ViewName.PanelCreateMap, .. RoomPanels];

    static ViewCore Views => Facade.Instance.ViewCore;

    public static bool IsAnyRoomPanelShown => RoomPanels.Any(IsShown);

    public static void OpenLobbyPanel() => ShowInPlaceOfMenus(Lobby);

    public static void OpenRoomPanel() => ShowInPlaceOfMenus(RoomForm);

    public static void ShowMainMenu() => ShowInPlaceOfMenus(MainMenu);

    public static void ShowLoading() => ShowInPlaceOfMenus(Loading);

    public static void HideRoomPanels()
    {
        foreach (string name in RoomPanels) Views.HideView(name);
    }

    /// <summary>One that is sliding away is not.</summary>
    static bool IsShown(string name) => Views.GetActiveView(name) is { state: < VState.disappearing };

    static void ShowInPlaceOfMenus(string wanted)
    {
        foreach (string name in Menus.Where(name => name != wanted)) Views.HideView(name);
        if (!IsShown(wanted)) Views.ShowView(wanted);
    }
}
