using Engine.Graphics;
using Engine.Scene;

namespace Engine.Interface;

/// <summary>
/// The root of an interface: its rectangle is spread over the whole screen. Nodes on <see cref="AboveBlurLayer"/>, with
/// all below them, are drawn last; everything before them can be blurred.
/// </summary>
public sealed class Canvas : Widget
{
    public const int OrdinaryLayer = 5, AboveBlurLayer = 16;

    static readonly List<Canvas> running = [];

    readonly Showing showing = new();
    readonly CanvasMesh mesh = new();
    readonly ScreenBlur blur = new();

    /// <summary>Oldest first, which is the order of drawing.</summary>
    public static IReadOnlyList<Canvas> All => running;

    /// <summary>How strongly all is blurred that is not above the blur, 0 to 1.</summary>
    public float Blur { get; set; }

    Matrix3x2 WorldToScreenMatrix
    {
        get
        {
            var area = RectTransform.Rect.Bounds(Object.LocalToWorld);
            return Matrix3x2.CreateTranslation(-area.Min) * Matrix3x2.CreateScale(Screen.Size / area.Size);
        }
    }

    public Vector2 WorldToScreen(Vector2 world) => Vector2.Transform(world, WorldToScreenMatrix);

    public Vector2 ScreenToWorld(Vector2 screen) => Object.ToWorld(RectTransform.Rect.Min + RectTransform.Size * screen / Screen.Size);

    /// <summary>Adds the nodes that catch a pointer at this screen point, topmost first.</summary>
    public void Raycast(Vector2 screenPoint, List<SceneObject> hits)
    {
        LayOut();
        showing.Raycast(ScreenToWorld(screenPoint), hits);
    }

    /// <summary>Lays out what has changed.</summary>
    public void LayOut() => showing.Update(Object);

    protected override void OnEnable()
    {
        running.Add(this);
        Screen.Overlay += Draw;
    }

    protected override void OnDisable()
    {
        running.Remove(this);
        Screen.Overlay -= Draw;
    }

    protected override void OnDestroy()
    {
        mesh.Dispose();
        blur.Dispose();
    }

    void Draw(Batch batch)
    {
        LayOut();
        mesh.Update(showing, new(WorldToScreenMatrix, Density: Screen.Height / RectTransform.Size.Y, SnapsToPixels: true));
        mesh.Draw(batch, aboveBlur: false);
        if (Blur > 0) blur.Apply(batch, Blur);
        mesh.Draw(batch, aboveBlur: true);
    }
}
