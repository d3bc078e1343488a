using Engine.Scene;

namespace Engine.Graphics;

/// <summary>Looks straight at the plane from where its object stands, and draws its passes into its target.</summary>
public sealed class Camera : Behaviour
{
    public const string MainName = "Main Camera";

    static readonly List<Camera> running = [];

    float drawnSize;

    /// <summary>The running camera on the object called <see cref="MainName"/>.</summary>
    public static Camera? Main => running.Find(static camera => camera.Object.Name == MainName);

    /// <summary>Half the height of the view, in world units.</summary>
    public float OrthographicSize { get; set; } = 5;

    public int CullingMask { get; set; } = DrawList.AllLayers;

    /// <summary>Null draws over what is there.</summary>
    public Color? ClearColor { get; set; }

    /// <summary>Cameras draw in this order.</summary>
    public int Order { get; set; }

    /// <summary>Null is the screen.</summary>
    public RenderTarget? Target { get; set; }

    /// <summary>In the next frame it leaves its target as it is, and only the passes that show the target run.</summary>
    public bool KeepsPicture { get; set; }

    /// <summary>What it draws, in this order.</summary>
    public List<RenderPass> Passes { get; } =
        [new DrawPass(DrawStage.Backdrop), new DrawPass(DrawStage.Matter), new DrawPass(DrawStage.Glow)];

    /// <summary>The screen's: a target is stretched over it, whatever its own size.</summary>
    public float Aspect => Screen.Aspect;

    public Vector2 PixelSize => Target?.Size ?? Screen.Size;

    /// <summary>What it sees, in world units.</summary>
    public Rect View => Rect.FromCenter(Object.LocalToWorld.Translation, new Vector2(Aspect, 1) * 2 * OrthographicSize);

    /// <summary>
    /// The view of the frame being drawn: on whole pixels unless it is zooming, so that scrolling never shimmers.
    /// </summary>
    public Rect DrawnView { get; private set; }

    public Vector2 ScreenToWorld(Vector2 pixel) => View.Min + pixel / Screen.Size * View.Size;

    public Vector2 WorldToScreen(Vector2 point) => (point - View.Min) / View.Size * Screen.Size;

    public RenderPass? FindPass(string name) => Passes.Find(pass => pass.Name == name);

    internal static void DrawAll(Batch batch)
    {
        running.Sort(static (a, b) => a.Order.CompareTo(b.Order));
        foreach (var camera in running) camera.Draw(batch);
    }

    protected override void OnEnable() => running.Add(this);

    protected override void OnDisable() => running.Remove(this);

    protected override void OnDestroy() => Passes.ForEach(pass => pass.Dispose());

    void Draw(Batch batch)
    {
        var view = View;
        var pixel = View.Size / PixelSize;
        DrawnView = drawnSize == OrthographicSize ? new Rect(Vector2.Round(view.Min / pixel) * pixel, view.Size) : view;
        drawnSize = OrthographicSize;

        bool keepsPicture = KeepsPicture && Target is not null;
        KeepsPicture = false;
        if (!keepsPicture) batch.Begin(Target, DrawnView, ClearColor);
        foreach (var pass in Passes)
        {
            if (!pass.Active || (keepsPicture && !pass.ShowsTarget)) continue;
            batch.Begin(Target, DrawnView);
            try { pass.Draw(this, batch); }
            catch (Exception fault) when (Log.Survives(fault, pass)) { }
        }
    }
}
