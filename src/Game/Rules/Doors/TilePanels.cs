namespace Thornveil;

/// <summary>Opens the panel of a chest or workplace. The player gets an answer also when that panel is lacking.</summary>
public static class TilePanels
{
    public const string UnavailableTip = "暂时无法使用";

    public static void Open(string panel, params object?[] args)
    {
        var views = Facade.Instance.ViewCore;
        if (views.CanShow(panel)) views.ShowView(panel, args);
        else TipsManager.GetInstance().AddTips(UnavailableTip);
    }
}
