namespace Thornveil;

/// <summary>
/// The names of views in the registry, for the layers that may not name a view's class. Views name each other with nameof.
/// </summary>
public static class ViewName
{
    // The scenes, and the way into a world.
    public const string SceneMain = nameof(SceneMain);
    public const string SceneNothing = nameof(SceneNothing);
    public const string ScenePortal = nameof(ScenePortal);
    public const string PanelMainTex = nameof(PanelMainTex);
    public const string PanelLoading = nameof(PanelLoading);
    public const string PanelChangeWorldLoading = nameof(PanelChangeWorldLoading);

    // The title.
    public const string PanelLogin = nameof(PanelLogin);
    public const string PanelGamePortal = nameof(PanelGamePortal);
    public const string PanelRoleListMain = nameof(PanelRoleListMain);
    public const string PanelCreateRole = nameof(PanelCreateRole);
    public const string PanelMapListMain = nameof(PanelMapListMain);
    public const string PanelCreateMap = nameof(PanelCreateMap);
    public const string PanelMenuSettings = nameof(PanelMenuSettings);
    public const string PanelCloudArchive = nameof(PanelCloudArchive);

    // Accounts.
    public const string PanelPassportSelect = nameof(PanelPassportSelect);
    public const string PanelPassportLogin = nameof(PanelPassportLogin);
    public const string PanelRealName = nameof(PanelRealName);
    public const string PanelHykbFirstOpenGame = nameof(PanelHykbFirstOpenGame);
    public const string PanelFcmRealNameTip = nameof(PanelFcmRealNameTip);
    public const string PanelFcmQuitTip = nameof(PanelFcmQuitTip);

    // Rooms.
    public const string PanelMultiPlayerLobby = nameof(PanelMultiPlayerLobby);
    public const string PanelMultiPlayerRoom = nameof(PanelMultiPlayerRoom);
    public const string PanelMultiPlayerMapInfo = nameof(PanelMultiPlayerMapInfo);

    // Opened from the HUD.
    public const string PanelQuestTask = nameof(PanelQuestTask);
    public const string PanelAchievement = nameof(PanelAchievement);
    public const string PanelEncyclopedia = nameof(PanelEncyclopedia);
    public const string PanelCrafting = nameof(PanelCrafting);
    public const string PanelMagic = nameof(PanelMagic);
    public const string PanelMiniMap = nameof(PanelMiniMap);
    public const string PanelHeadDetails = nameof(PanelHeadDetails);
    public const string PanelGameSettings = nameof(PanelGameSettings);
    public const string PanelChangeBtn = nameof(PanelChangeBtn);

    // Opened by a tile, and their helpers.
    public const string PanelChest = nameof(PanelChest);
    public const string PanelFurnace = nameof(PanelFurnace);
    public const string PanelFurnaceGuide = nameof(PanelFurnaceGuide);
    public const string PanelAlchemy = nameof(PanelAlchemy);
    public const string PanelEnchantment = nameof(PanelEnchantment);
    public const string PanelSetSingleItem = nameof(PanelSetSingleItem);
    public const string PanelNumberFilter = nameof(PanelNumberFilter);
    public const string PanelItemInfo = nameof(PanelItemInfo);

    // Tips and questions.
    public const string PanelTips = nameof(PanelTips);
    public const string PanelTipsBlur = nameof(PanelTipsBlur);
    public const string PanelAchievementToast = nameof(PanelAchievementToast);
    public const string PanelEncyclopediaToast = nameof(PanelEncyclopediaToast);
    public const string PanelAlert = nameof(PanelAlert);
    public const string PanelAlertLeftOk = nameof(PanelAlertLeftOk);
    public const string PanelAlertLargeLeftOK = nameof(PanelAlertLargeLeftOK);
    public const string PanelInputDialog = nameof(PanelInputDialog);
}
