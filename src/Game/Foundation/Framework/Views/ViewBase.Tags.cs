using Engine.Interface;
using Engine.Scene;
using Vesk.Utils.Components;

namespace Vesk.Framework;

// Tags in the names of a skin's nodes: clicks, dragging, and things filed for the view. Also the hint "touch to close".
public partial class ViewBase
{
    const int MaxHintsKept = 20;

    static readonly (string Tag, Func<SceneObject, object?> Filed)[] FilingTags =
    [
        ("[GameObject]", node => node), ("[Transform]", node => node.Box()),
        ("[Image]", node => node.Get<Image>()), ("[Text]", node => node.Get<Label>()),
    ];

    [ResetWithGame] static (OriginalPool Pool, Vector3 Position)? clickCloseTips;

    readonly Dictionary<string, object?> finder = [];
    Vector2 offsetOnDragStart;

    public bool isDraging { get; private set; }

    public SceneObject? clickCloseTipsGameObject { get; private set; }

    /// <summary>From now on views that close on a touch beside them show a copy of this hint, at this world position.</summary>
    public static void SetClickCloseTips(SceneObject template, Vector3 position) =>
        clickCloseTips = (OriginalPoolFacade.Instance.CreatePool("viewbase.clickclosetips", template, MaxHintsKept), position);

    /// <param name="key">A node's name from its last "]" on: "[Text]Title" is filed under "]Title".</param>
    public T? FindInTag<T>(string key) where T : class => finder.GetValueOrDefault(key) as T;

    public void OnClickEvent(SceneObject target) => OnCLK(target);

    void InitTag()
    {
        if (!attri.tag) return;
        foreach (var node in skin.Walk().Where(node => node.Name.Contains(']')))
        {
            if (node.Name.Contains("[OnClick]") || node.Name.Contains("[CLK]"))
                EventTriggerListener.Get(node).onClick += OnClickEvent;
            if (node.Name.Contains("[Drag]"))
            {
                var drag = DragEventTriggerListener.Get(node);
                drag.onBeginDrag = OnBeginDrag;
                drag.onDrag = OnDrag;
                drag.onEndDrag = (_, _) => isDraging = false;
            }
            foreach (var (tag, filed) in FilingTags)
                if (node.Name.Contains(tag)) finder.TryAdd(node.Name[node.Name.LastIndexOf(']')..], filed(node));
        }
    }

    void OnBeginDrag(SceneObject target, PointerEvent pointer)
    {
        isDraging = true;
        offsetOnDragStart = OnView(pointer.Position) - skin.LocalPosition.AsVector2();
    }

    void OnDrag(SceneObject target, PointerEvent pointer)
    {
        var place = OnView(pointer.Position) - offsetOnDragStart;
        var canvas = Object.Box().Rect;
        var own = skin.Box().Rect;
        if (!attri.dragOut) place = Vector2.Clamp(place, canvas.Min - own.Min, canvas.Max - own.Max);
        skin.SetLocalPosXY(place.X, place.Y);
    }

    Vector2 OnView(Vector2 screenPoint) => Object.Box().ScreenToLocal(screenPoint) ?? Vector2.Zero;

    void ShowClickCloseTips()
    {
        if (clickCloseTips is not (var pool, var position)) return;
        if (clickCloseTipsGameObject is null
            && attri.bgStyle is (BgStyle.None_Close or BgStyle.BlackAlpha_Close or BgStyle.Blur_Close))
        {
            clickCloseTipsGameObject = pool.Get(Object);
            clickCloseTipsGameObject?.Get<LayoutBox>()?.Stretch();
            clickCloseTipsGameObject?.Position = position;
        }
        clickCloseTipsGameObject?.Active = true;
    }

    void ReturnClickCloseTips()
    {
        if (clickCloseTipsGameObject.Alive()) clickCloseTips?.Pool.Push(clickCloseTipsGameObject);
        clickCloseTipsGameObject = null;
    }
}
