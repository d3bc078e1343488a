using Engine.Input;
using Engine.Interface;
using Engine.Scene;

namespace Thornveil;

/// <summary>The map of all that has been explored, to be dragged and zoomed. One unit of its content is one cell.</summary>
public sealed class PanelMiniMap : ViewBase
{
    /// <summary>This many columns fill the view at the closest, unless the world itself has hardly more.</summary>
    const float MinColumns = 2560f / 15;

    const float ZoomPerNotch = 1.25f, ZoomPerClick = 1.5f;

    LayoutBox content = null!;
    MapPicture picture = null!;
    Slider zoomSlider = null!;

    /// <summary>The player may resize the window under the open map.</summary>
    Vector2 viewSize;

    /// <summary>Canvas units for each cell.</summary>
    float MapScale => content.Object.LocalScale.X;

    /// <summary>The place of the world that lies in the middle of the view.</summary>
    Vector2 Middle
    {
        get => (viewSize / 2 - content.AnchoredPosition) / MapScale;
        set => content.AnchoredPosition = viewSize / 2 - value * MapScale;
    }

    static Vector2 PlayerPosition => UnitManager.Instance.LocalPlayerPosition;

    protected override void OnInitDone()
    {
        content = Find("MapScrollView/Viewport/Content").Box();
        picture = content.Object.GetInChildren<MapPicture>()!;
        zoomSlider = Find<Slider>("ZoomSlider");
        zoomSlider.ValueChanged += scale => Zoom(scale, around: Middle);
        Find("MapScrollView/Viewport").Add(new WheelListener { onNotches = OnWheel });
        FillLegend();
    }

    protected override void OnAppearStart()
    {
        var grid = TileManager.Instance.Grid;
        var world = new Rect(0, 0, grid.Width, grid.Height);
        bool isAnotherSize = content.Size != world.Size;
        content.Size = world.Size;
        FitView();
        if (isAnotherSize) Zoom(zoomSlider.Max, around: Middle);
        picture.Show(world, MiniMapSystem.oldWorldColorArray);
        Location();
    }

    // The world goes on behind the map, and the map must not be dragged out of sight.
    protected override void OnLateUpdate()
    {
        if (!skinActive) return;
        if (viewSize != skin.Box().Size) FitView();
        picture.ShowPlayer(PlayerPosition);
        var inside = Vector2.Clamp(Middle, Vector2.Zero, content.Size);
        if (inside != Middle) Middle = inside;
    }

    protected override void OnCLK(SceneObject target)
    {
        if (target.Name == "[CLK]cls") HideSelf();
        if (target.Name == "[CLK]location") Location();
        if (target.Name == "[CLK]minus") Zoom(MapScale / ZoomPerClick, around: Middle);
        if (target.Name == "[CLK]plus") Zoom(MapScale * ZoomPerClick, around: Middle);
    }

    void FitView()
    {
        var middle = Middle;
        viewSize = skin.Box().Size;
        zoomSlider.Min = viewSize.X / content.Size.X;
        zoomSlider.Max = Math.Max(2 * zoomSlider.Min, viewSize.X / MinColumns);
        Zoom(MapScale, around: middle);
        Middle = middle;
    }

    void Location()
    {
        Find<ScrollRect>("MapScrollView").Velocity = Vector2.Zero;
        Middle = PlayerPosition;
    }

    void OnWheel(int notches) =>
        Zoom(MapScale * MathF.Pow(ZoomPerNotch, notches), around: content.ScreenToLocal(Mouse.Position) ?? Middle);

    /// <param name="around">The place of the world that stays where it is.</param>
    void Zoom(float scale, Vector2 around)
    {
        zoomSlider.SetQuietly(scale);
        content.AnchoredPosition += around * (MapScale - zoomSlider.Value);
        content.Object.LocalScale = new(zoomSlider.Value);
        picture.IconScale = 1 / MapScale;
    }

    void FillLegend()
    {
        var template = Find("markerLegend/entry");
        foreach (var kind in MapMarkerKind.All)
        {
            var entry = template.Instantiate(template.Parent);
            entry.Find("label")!.Get<Label>()!.Text = kind.Label;
            entry.Find("icon")!.Get<Image>()!.Sprite = kind.Icon;
        }
        template.Active = false;
    }
}
