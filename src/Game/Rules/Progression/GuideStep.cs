namespace Thornveil;

/// <summary>The steps of the guide for new players, in order. The number is kept in the preferences.</summary>
public static class GuideStep
{
    public const int NOT_BEGUN = -1;
    public const int MAIN_GUIDE_MOVE_JOY = 0;
    public const int MAIN_GUIDE_JUMP = 1;
    public const int MAIN_GUIDE_ATTACK_JOY = 2;
    public const int MAIN_GUIDE_TILE_JOY = 3;
    public const int MAIN_GUIDE_DIG_MODE = 4;
    public const int MAIN_GUIDE_SHOW_INVENTORY = 5;
    public const int MAIN_GUIDE_SORT_INVENTORY = 6;
    public const int MAIN_GUIDE_ITEM_JOY = 7;
    public const int MAIN_GUIDE_SHOW_CRAFTING_PANEL = 8;
    public const int MAIN_GUIDE_CRAFTING_TAG = 9;
    public const int MAIN_GUIDE_CRAFTING_ITEM = 10;
    public const int MAIN_GUIDE_CRAFTING_MAT = 11;
    public const int MAIN_GUIDE_CRAFTING_CLS = 12;
    public const int MAIN_GUIDE_CHARACTOR_INFO = 13;
    public const int MAIN_GUIDE_MINIMAP = 14;
    public const int MAIN_GUIDE_TASK = 15;
    public const int MAIN_GUIDE_TOP_LEFT = 16;
    public const int MAIN_GUIDE_BUILDMODE = 17;
    public const int MAIN_GUIDE_PINCH_ZOOM = 18;
    public const int MAIN_GUIDE_FINISHED = 19;

    /// <summary>Call it whenever the player does the thing: the guide ignores all but its current step.</summary>
    public static void Complete(int step)
    {
        if (Facade.HasInstance) Facade.Instance.PostNotification(NotifName.COMPLETE_MAIN_GUIDE_STEP_MAIN, step);
    }
}

/// <summary>What a guide to chests would teach. It is switched off: the panels tell of these steps, and nobody listens.</summary>
public static class ChestGuideStep
{
    public const int CHEST_GUIDE_SELECT_INVENTORY_ITEM = 0;
    public const int CHEST_GUIDE_SELECT_INVENTORY_NUMBER = 1;
    public const int CHEST_GUIDE_SELECT_INVENTORY_NUMBER_OK = 2;
    public const int CHEST_GUIDE_SELECT_CHEST_ITEM = 3;
    public const int CHEST_GUIDE_SELECT_CHEST_NUMBER = 4;
    public const int CHEST_GUIDE_SELECT_CHEST_NUMBER_OK = 5;
    public const int CHEST_GUIDE_SELECT_CHEST_BTNRECT = 6;

    public static void Complete(params ReadOnlySpan<int> steps)
    {
        foreach (int step in steps) Facade.Instance.PostNotification(NotifName.COMPLETE_CHEST_GUIDE_STEP, step);
    }
}
