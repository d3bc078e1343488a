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

    /// <summary>The blur works on a copy of this many rows, so it is equally strong on every screen.</summary>
    const int BlurredHeight = 188;

    static readonly List<Canvas> running = [];

    readonly Showing showing = new();
    readonly CanvasMesh mesh = new();
    readonly Blur blur = new();

    /// <summary>Oldest first, which is the order of drawing.</summary>
    public static IReadOnlyList<Canvas> All => running;

    /// <summary>How strongly everything that is not above the blur is blurred, 0 to 1.</summary>
    public float Blur { get; set; }

    /// <summary>The pixels it is spread over; all of the screen unless set. What lies beside them is covered in black.</summary>
    public Rect? Viewport { get; set; }

    Rect ScreenArea => Viewport ?? new(Vector2.Zero, Screen.Size);

    Matrix3x2 WorldToScreenMatrix
    {
        get
        {
            var area = Box.Rect.Bounds(Object.LocalToWorld);
            return Matrix3x2.CreateTranslation(-area.Min) * Matrix3x2.CreateScale(ScreenArea.Size / area.Size)
                * Matrix3x2.CreateTranslation(ScreenArea.Min);
        }
    }

    public Vector2 WorldToScreen(Vector2 world) => Vector2.Transform(world, WorldToScreenMatrix);

    public Vector2 ScreenToWorld(Vector2 screen) =>
        Object.ToWorld(Box.Rect.Min + Box.Size * (screen - ScreenArea.Min) / ScreenArea.Size);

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
        mesh.Update(showing, new(WorldToScreenMatrix, Density: ScreenArea.Height / Box.Size.Y, SnapsToPixels: true));
        mesh.Draw(batch, aboveBlur: false);
        if (Blur > 0) blur.Apply(batch, new Vector2(Screen.Aspect, 1) * BlurredHeight, Blur);
        mesh.Draw(batch, aboveBlur: true);
        if (Viewport is { } shown) CoverAround(batch, shown);
    }

    static void CoverAround(Batch batch, Rect shown)
    {
        batch.Use(Material.Sprite);
        foreach (var towards in (ReadOnlySpan<Vector2>)[Vector2.UnitX, -Vector2.UnitX, Vector2.UnitY, -Vector2.UnitY])
            batch.Fill(Rect.FromCenter(shown.Center + towards * (shown.Size + Screen.Size) / 2, Screen.Size), Color.Black);
    }
}
