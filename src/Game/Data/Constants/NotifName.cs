namespace Thornveil;

/// <summary>The notifications that cross from one subject of the game to another.</summary>
public static class NotifName
{
    /// <summary>The panels over the running world close. The HUD sees to it.</summary>
    public const string HIDE_ALL_PANEL = "HideAllPanel";

    /// <summary>With the number of a step of the tutorial; the guide ignores all but its current one.</summary>
    public const string COMPLETE_MAIN_GUIDE_STEP_MAIN = "CompeleteMainGuideStep";

    /// <summary>With the number of a step of the guide to chests.</summary>
    public const string COMPLETE_CHEST_GUIDE_STEP = "CompeleteChestGuideStep";

    /// <summary>With whether the player could mount or dismount now.</summary>
    public const string UPDATE_MOUNT_BTN = nameof(UPDATE_MOUNT_BTN);
}
