namespace Thornveil.Network;

/// <summary>The screens between which going online leads, by their names in the registry.</summary>
static class OnlineViews
{
    const string MainMenu = "PanelGamePortal", Loading = "PanelLoading", Lobby = "PanelMultiPlayerLobby";
    const string RoomForm = "PanelMultiPlayerRoom";

    static readonly string[] RoomPanels = [Lobby, RoomForm, "PanelMultiPlayerMapInfo"];
    static readonly string[] Menus = [MainMenu, "PanelRoleListMain", "PanelMapListMain", .. RoomPanels];

    static ViewCore Views => Facade.Instance.ViewCore;

    public static bool IsAnyRoomPanelShown => RoomPanels.Any(name => Views.GetActiveView(name) is not null);

    public static void ShowLobby() => ShowInPlaceOfMenus(Lobby);

    public static void OpenRoomPanel() => ShowInPlaceOfMenus(RoomForm);

    public static void ShowMainMenu() => ShowInPlaceOfMenus(MainMenu);

    public static void ShowLoading() => ShowInPlaceOfMenus(Loading);

    static void ShowInPlaceOfMenus(string wanted)
    {
        foreach (string name in Menus.Where(name => name != wanted)) Views.HideView(name);
        if (Views.GetActiveView(wanted) is null) Views.ShowView(wanted);
    }
}
