using Engine.Input;
using Engine.Storage;

namespace Thornveil;

/// <summary>The pages that the game opens in the browser. The address of each is the preference "‹name›Url".</summary>
public enum WebPage
{
    Privacy, Services, PassportPrivacy, PassportServices, Filing, Help, Community, TapTapStore, HykbStore, HykbForum,
}

public static class WebPages
{
    public const string NoSuchPage = "该页面暂未开放，请稍后关注。";

    public static string Address(this WebPage page) => Preferences.GetString($"{page}Url");

    /// <summary>A page without an address answers with a tip, so that no button seems dead.</summary>
    public static void Open(this WebPage page, string otherwise = NoSuchPage)
    {
        if (!Desktop.OpenWebAddress(page.Address())) TipsManager.GetInstance().AddTips(otherwise, TipsManager.TipsType.Warning);
    }
}
