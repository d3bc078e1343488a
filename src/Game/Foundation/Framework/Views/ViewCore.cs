using System.Xml.Linq;
using Engine.Animation;
using Engine.Interface;
using Engine.Resources;
using Engine.Scene;

namespace Vesk.Framework;

/// <summary>
/// The one place where views are made, shown, hidden and found by name. One scene is current at a time; any number of
/// panels lie over it. This file: the registry and the view objects.
/// </summary>
public sealed partial class ViewCore
{
    /// <summary>With the panel's name.</summary>
    public const string NOTI_SHOW_PANEL = nameof(NOTI_SHOW_PANEL), NOTI_HIDE_PANEL = nameof(NOTI_HIDE_PANEL);

    /// <summary>With the name of the scene left, or null, and that of the new one.</summary>
    public const string NOTI_SWITCH_SCENE = nameof(NOTI_SWITCH_SCENE);

    /// <summary>With the view's name and the view.</summary>
    public const string
        NOTI_VIEW_PREINIT_START = nameof(NOTI_VIEW_PREINIT_START), NOTI_VIEW_INIT_FAIL = nameof(NOTI_VIEW_INIT_FAIL),
        NOTI_VIEW_APPEAR_START = nameof(NOTI_VIEW_APPEAR_START), NOTI_VIEW_APPEAR_DONE = nameof(NOTI_VIEW_APPEAR_DONE),
        NOTI_VIEW_DISAPPEAR_START = nameof(NOTI_VIEW_DISAPPEAR_START),
        NOTI_VIEW_DISAPPEAR_DONE = nameof(NOTI_VIEW_DISAPPEAR_DONE), NOTI_VIEW_DESTROY_START = nameof(NOTI_VIEW_DESTROY_START);

    /// <summary>As a layer: the one that the registry names.</summary>
    public const int OwnLayer = -1;

    const float BlurSeconds = 0.5f;

    readonly Facade facade;
    readonly Dictionary<string, ViewAttri> attris = [];

    /// <summary>Those that are shown, and those that are hidden and kept.</summary>
    readonly OrderedDictionary<string, ViewBase> views = [];
    readonly HashSet<ViewBase> blurring = [];

    internal ViewCore(Facade facade) => this.facade = facade;

    public Canvas UIRootCanvas { get; private set; } = null!;
    public SceneObject UIRoot => UIRootCanvas.Object;
    public Vector2 UIRootScale => UIRoot.LocalScale;
    public ViewLayers Layers { get; private set; } = null!;

    /// <summary>Off, the views are drawn in the order of the tree and only their <see cref="Sorting"/> parts stand out.</summary>
    public bool sortingCanvasEnable
    {
        get => Layers.SortsViews;
        set => Layers.SortsViews = value;
    }

    /// <summary>How many <see cref="Sorting"/> parts are enabled.</summary>
    public int sortingCanvasCount { get; internal set; }

    public void Init(Canvas canvas, string viewsPath)
    {
        UIRootCanvas = canvas;
        ImportAttrisFromResource(viewsPath);
        Layers = new(canvas.Object);
        facade.AddObserver(NOTI_VIEW_APPEAR_DONE, OnViewAppeared);
        facade.AddObserver(NOTI_VIEW_INIT_FAIL, OnViewFailed);
        if (!ScreenAdapt.HasInstance) Log.Warning("Facade.View.Init时，ScreenAdapt未初始化。");
    }

    /// <summary>Replaces the registry. Without a file it stays empty, and every view is unknown.</summary>
    public void ImportAttrisFromResource(string viewsPath)
    {
        attris.Clear();
        if (Assets.Find<XDocument>(viewsPath) is { } registry) ReadAttris(registry);
        else Log.Warning($"[ViewCore] 未找到视图配置 {viewsPath}，未启用界面。");
    }

    /// <summary>The root's first child lists scenes, its second panels. If a name recurs, the later entry counts.</summary>
    public void ReadAttris(XDocument registry)
    {
        foreach (var (index, list) in registry.Root!.Elements().Take(2).Index())
            foreach (var attri in list.Elements().Select(entry => new ViewAttri(entry, isScene: index == 0)))
                attris[attri.name] = attri;
    }

    public ViewAttri GetViewAttri(string name) =>
        attris.GetValueOrDefault(name) ?? throw new KeyNotFoundException($"The view registry has no \"{name}\".");

    public void ShowView(string name, params object?[]? args) => ShowViewToLayer(name, OwnLayer, args);

    public void ShowView<T>(params object?[]? args) where T : ViewBase => ShowView(typeof(T).Name, args);

    public void ShowViewToLayer(string name, int appointLayer, params object?[]? args)
    {
        var attri = GetViewAttri(name);
        if (attri.isScene) ShowScene(attri, appointLayer, args ?? []);
        else ShowPanel(attri, appointLayer, args ?? []);
    }

    /// <summary>Whether it is shown or only kept.</summary>
    public T? GetView<T>(string? name = null) where T : ViewBase =>
        views.GetValueOrDefault(GetViewAttri(name ?? NameOf.Type<T>()).name) as T;

    public T? GetActiveView<T>(string? name = null) where T : ViewBase => GetView<T>(name) is { active: true } view ? view : null;

    public ViewBase? GetActiveView(string name) => GetActiveView<ViewBase>(name);

    /// <summary>A panel that is shown is hidden first; a scene that is shown is left alone.</summary>
    public void DestroyView(string name)
    {
        if (GetView<ViewBase>(name) is not { } view) return;
        if (!view.active) view.DisposeImmediate();
        else if (!view.attri.isScene) Hide(view, forceDestroy: true);
    }

    /// <summary>Ends at once all views that the registry does not mark as staying, before their managers are gone.</summary>
    public void DestroyPassingViews()
    {
        // A panel that is sliding away has left the registry, but still runs.
        foreach (var view in UIRoot.Walk().Select(node => node.Get<ViewBase>()).OfType<ViewBase>().Reverse().ToArray())
            if (!view.attri.isUI) view.DisappearAndDispose();
    }

    internal void OnGC()
    {
        var idle = views.Values.Where(view => view is { active: false, attri.cacheType: ViewCacheType.CacheView_ClearOnGC });
        foreach (var view in ScenesFirst(idle.Except(stack).Reverse())) DestroyView(view.attri.name);
    }

    /// <summary>
    /// Everything behind the blurring views is blurred while there is one. Higher layers stay sharp until it has faded.
    /// </summary>
    internal void WantBlur(ViewBase view, bool wanted)
    {
        bool hasChanged = wanted ? blurring.Add(view) : blurring.Remove(view);
        if (!hasChanged) return;
        var canvas = UIRootCanvas;
        Tweens.Kill(canvas);
        var fade = Tween.To(canvas.Blur, Math.Min(1, blurring.Count), BlurSeconds, blur => canvas.Blur = blur)
            .Eased(wanted ? Ease.OutQuad : Ease.InQuad).Unscaled().BoundTo(canvas);
        if (blurring.Count == 0) fade.OnComplete(() => Layers.KeepSharpAbove(ViewLayers.LayerTop));
        else Layers.KeepSharpAbove(blurring.Min(each => ViewLayers.GetLayerByChild(each.Object)!.index));
    }

    /// <summary>The view is being destroyed, by the core or by anybody else.</summary>
    internal void Forget(ViewBase view)
    {
        Unregister(view);
        stack.Remove(view);
        if (previous == view) previous = null;
        if (currentScene == view) FallBackOnPreviousScene();
    }

    internal void Dispose()
    {
        foreach (var view in ScenesFirst(views.Values)) view.DisposeImmediate();
        Layers?.Dispose();
    }

    static ViewBase[] ScenesFirst(IEnumerable<ViewBase> some) => [.. some.OrderBy(view => !view.attri.isScene)];

    /// <summary>Makes the view unless it is kept, and puts it on top of its layer.</summary>
    ViewBase Load(ViewAttri attri, int appointLayer)
    {
        var layer = Layers.GetLayer(appointLayer == OwnLayer ? attri.layerIndex : appointLayer);
        if (!views.TryGetValue(attri.name, out var view)) views[attri.name] = view = CreateView(attri, layer);
        layer.AddChild(view.Object, attri.zSpace, attri.sortingOrderSpace);
        return view;
    }

    static ViewBase CreateView(ViewAttri attri, ViewLayer layer)
    {
        var type = attri.isLua ? typeof(ViewBase)
            : TypeRegistry.Find<ViewBase>(attri.name)
                ?? throw new InvalidOperationException($"There is no view class {attri.name}.");
        var view = TypeRegistry.Create<ViewBase>(type);
        view.attri = attri;
        var node = new SceneObject(attri.name, layer.Object) { Layer = Canvas.OrdinaryLayer }.Box().Stretch().Object;
        node.Add<Page>();
        return node.Add(view);
    }

    /// <summary>A view on its way out may have a successor of the same name already.</summary>
    void Unregister(ViewBase view)
    {
        if (views.GetValueOrDefault(view.attri.name) == view) views.Remove(view.attri.name);
    }
}
