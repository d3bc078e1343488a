using Engine.Graphics;
using Engine.Time;

namespace Thornveil.MapEditor;

/// <summary>The game's camera, borrowed for as long as the editor is open, so that a map is drawn by the same passes.</summary>
public sealed class MapEditorCamera : IDisposable
{
    public const float NearestSize = 2, WidestSize = 80;

    const float FirstSize = 14;
    const float KeyboardMoveAcc = 100, KeyboardMoveSpeedMax = 15;

    /// <summary>The lower left corner of a map is in sight, and not hidden under the palette.</summary>
    static readonly Vector2 FirstPlace = new(16, 6);

    readonly Camera camera = Camera.Main!;
    Vector2 keyboardMoveSpeed;

    public MapEditorCamera() => camera.Object.Get<GameObjectFollowEntity>()?.Enabled = false;

    public static bool AllowsKeyboardCameraMove => Developer.IsOn;

    public Vector2 Place { get; set; }

    /// <summary>Half the height of the view, in cells.</summary>
    public float Size { get; set => field = Math.Clamp(value, NearestSize, WidestSize); } = FirstSize;

    public Rect View => Rect.FromCenter(Place, new Vector2(Screen.Aspect, 1) * 2 * Size);

    public float CellsPerPixel => 2 * Size / Screen.Height;

    public void ResetTo(MapDocument document)
    {
        Size = FirstSize;
        Place = Vector2.Min(new Vector2(document.Width, document.Height) / 2, FirstPlace);
    }

    /// <summary>The map follows the pointer.</summary>
    public void Pan(Vector2 pixels) => Place -= pixels * CellsPerPixel;

    /// <summary>What lies under the pixel stays there.</summary>
    public void Zoom(float factor, Vector2 pixel)
    {
        var held = PointAt(pixel);
        Size *= factor;
        Place += held - PointAt(pixel);
    }

    /// <summary>One frame of moving by keys. Without a direction the view stands at once.</summary>
    public void Steer(Vector2 direction)
    {
        var speed = direction == default ? default : keyboardMoveSpeed + direction * KeyboardMoveAcc * Clock.UnscaledDelta;
        keyboardMoveSpeed = speed / Math.Max(1, speed.Length() / KeyboardMoveSpeedMax);
        Place += keyboardMoveSpeed * Clock.UnscaledDelta;
    }

    /// <summary>It may lie outside the map.</summary>
    public MapPoint CellAt(Vector2 pixel)
    {
        var point = PointAt(pixel);
        return new(Round.Down(point.Y), Round.Down(point.X));
    }

    /// <summary>In every frame, because the game sets its own zoom again when the window changes.</summary>
    public void Aim()
    {
        camera.Object.SetLocalPosXY(Place.X, Place.Y);
        camera.OrthographicSize = Size;
    }

    public void Dispose()
    {
        camera.Object.Get<GameObjectFollowEntity>()?.Enabled = true;
        RenderManager.Current?.RefreshCameraFrustumAndRenderSize();
    }

    Vector2 PointAt(Vector2 pixel) => View.Min + pixel * CellsPerPixel;
}
