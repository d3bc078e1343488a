namespace Vesk.Framework;

// Panels come and go as they are told and do not hide one another.
public sealed partial class ViewCore
{
    public void HideView(string name, bool forceDestroy = false)
    {
        if (GetViewAttri(name).isScene) Log.Error("Scene，不能调用ViewCore.HideView方法.只能通过Show方法实现切换场景");
        else Hide(GetActiveView(name), forceDestroy);
    }

    public void Hide(ViewBase? view, bool forceDestroy = false, HideStyle hideStyle = HideStyle.Undefined)
    {
        if (view is null or { state: VState.disappeared }) return;
        if (view.attri.isScene)
        {
            Log.Error("Scene，不能调用ViewCore.Hide方法.只能通过Show方法实现切换场景");
            return;
        }

        bool keep = view.attri.cache && !forceDestroy && views.ContainsValue(view);
        if (!keep) Unregister(view);
        view.Hide(keep, hideStyle);
        facade.PostNotification(NOTI_HIDE_PANEL, view.attri.name);
    }

    public ViewBase[] GetPanelViews_Active() => [.. views.Values.Where(view => view is { attri.isScene: false, active: true })];

    public ViewBase? GetPanelView_Active_AdaptiveScreen() =>
        Array.Find(GetPanelViews_Active(), view => view.attri.adaptiveScreen);

    /// <param name="includeUI">Also those that the registry marks as staying.</param>
    public void HideAllPanelViews(bool includeUI = false, params string[]? excludeViewNames)
    {
        foreach (var view in ActivePanelsExcept(excludeViewNames))
            if (includeUI || !view.attri.isUI) HideView(view.attri.name);
    }

    public ViewBase? GetTopVIew(params string[]? excludeViewNames) =>
        ActivePanelsExcept(excludeViewNames).Where(view => view.inited).MaxBy(view => view.Object.Get<ViewLayerChild>()?.Rank);

    public void HideTopView(params string[]? excludeViewNames) => GetTopVIew(excludeViewNames)?.HideSelf();

    /// <summary>One step back. The topmost panel that does not pass it on decides, or else the scene.</summary>
    public void Escape()
    {
        var top = GetPanelViews_Active()
            .Where(view => view.state < VState.disappearing && view.attri.escape != EscapeRule.Pass)
            .MaxBy(view => view.Object.Get<ViewLayerChild>()?.Rank) ?? currentScene;
        if (top is { inited: true, attri.escape: not EscapeRule.Hold }) top.OnEscape();
    }

    IEnumerable<ViewBase> ActivePanelsExcept(string[]? names) =>
        GetPanelViews_Active().Where(view => names?.Contains(view.attri.name) != true);

    void ShowPanel(ViewAttri attri, int appointLayer, object?[] args)
    {
        Load(attri, appointLayer).Show(args);
        facade.PostNotification(NOTI_SHOW_PANEL, attri.name);
    }
}
