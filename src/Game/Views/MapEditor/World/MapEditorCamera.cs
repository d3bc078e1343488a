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

    /// <summary>To the lower left corner, or to the spawn point or the ground if that lies far from it.</summary>
    public void ResetTo(MapDocument document)
    {
        Size = FirstSize;
        var whole = new Vector2(document.Width, document.Height);
        Place = Vector2.Min(whole / 2, FirstPlace);
        var start = document.Markers.Find(marker => marker.type == MapMarkerType.SpawnPoint) is { } spawn
            ? new Vector2(spawn.j, spawn.i)
            : new Vector2(Place.X, GroundOf(document));
        if (start.X <= Place.X + Size && start.Y <= Place.Y + Size / 2) return;
        Place = Vector2.Clamp(start, Place, Vector2.Max(Place, whole - View.Size / 2));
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

    /// <summary>One frame of moving by keys. Without a direction the view stops at once.</summary>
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

    /// <summary>The highest row that is filled along most of what is first in view. A roof is not as wide.</summary>
    static int GroundOf(MapDocument document)
    {
        int columns = Math.Min(document.Width, 2 * (int)FirstPlace.X);
        for (int i = document.Height - 1; i > 0; i--)
        {
            int filled = 0;
            for (int j = 0; j < columns; j++)
                if (document.GetCell(i, j) is not { tileType: TileTypeConst.Empty, waterVolume: 0 }) filled++;
            if (filled > columns * 3 / 4) return i;
        }
        return 0;
    }

    Vector2 PointAt(Vector2 pixel) => View.Min + pixel * CellsPerPixel;
}
