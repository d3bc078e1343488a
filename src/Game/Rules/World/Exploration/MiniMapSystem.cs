using Engine.Time;

namespace Thornveil;

/// <summary>
/// What the player knows of the world. Five times a second it takes the colours of a window of cells around him, and
/// remembers those of the cells that are near.
/// </summary>
[In<BookkeepingGroup>]
[ResetWithGame(nameof(Forget))]
public sealed class MiniMapSystem : EntitySystem
{
    /// <summary>Three bytes, as the save holds them. Black is unexplored.</summary>
    public record struct Color(byte r, byte g, byte b);

    public const int MAP_COLOR_WIDTH = 135, MAP_COLOR_HEIGHT = 45;

    const float UPDATE_INTERVAL = 0.2f;

    /// <summary>In cells: what lies further away is shown in the window, but not remembered.</summary>
    const float FACT_DISTANCE = 30;

    /// <summary>The last in each world, by its name.</summary>
    static readonly Dictionary<string, (long Player, Vector2 Place)> deaths = [];

    [Gate] readonly Query players = LocalPlayer.DeadOrAlive();

    readonly Color[] windowColors = new Color[MAP_COLOR_WIDTH * MAP_COLOR_HEIGHT];
    MapPalette? palette;
    float updateTimer;

    /// <summary>The window has been looked at anew; with the player's position.</summary>
    public event Action<Vector2>? Refreshed;

    /// <summary>By cell index.</summary>
    public static Color[] oldWorldColorArray { get; private set; } = [];

    /// <summary>Where the local player last died in this world. It is not saved, but visits elsewhere do not end it.</summary>
    public static Vector2? DeathPosition =>
        deaths.TryGetValue(WorldName, out var death) && death.Player == CurrentWorld.LocalPlayerId ? death.Place : null;

    /// <summary>In cells. It stays inside the world, and has a world that is smaller in its middle.</summary>
    public Rect Window { get; private set; }

    /// <summary>Row by row from the bottom.</summary>
    public ReadOnlyMemory<Color> WindowColors => windowColors;

    static string WorldName => CurrentWorld.Instance.WorldInfo.worldName;

    /// <summary>A new world: nothing of it is known.</summary>
    public static void ResetColors()
    {
        ClearColors();
        deaths.Remove(WorldName);
    }

    /// <summary>A known world, whose colours are about to be read.</summary>
    public static void ClearColors()
    {
        int cells = TileManager.Instance.Height * TileManager.Instance.Width;
        if (oldWorldColorArray.Length == cells) Array.Clear(oldWorldColorArray);
        else oldWorldColorArray = new Color[cells];
    }

    public static void RecordDeath(float x, float y) => deaths[WorldName] = (CurrentWorld.LocalPlayerId, new(x, y));

    public static bool IsTileExplored(Cell cell) => cell.Exists && oldWorldColorArray.ElementAtOrDefault(cell.Index) != default;

    /// <summary>Looks around in this frame or the next: a picture that was hidden still shows where he was then.</summary>
    public void RefreshNow() => updateTimer = 0;

    public void LookAround(Vector2 player)
    {
        var grid = TileManager.Instance.Grid;
        if (grid.Count != oldWorldColorArray.Length) return;
        palette ??= new(ConfigManager.Instance);
        int left = Start(player.X, MAP_COLOR_WIDTH, grid.Width), bottom = Start(player.Y, MAP_COLOR_HEIGHT, grid.Height);
        Window = new(left, bottom, MAP_COLOR_WIDTH, MAP_COLOR_HEIGHT);

        windowColors.AsSpan().Fill(MapPalette.Default);
        int firstJ = Math.Max(0, left), columns = Math.Min(grid.Width, MAP_COLOR_WIDTH);
        for (int i = Math.Max(0, bottom); i < Math.Min(grid.Height, bottom + MAP_COLOR_HEIGHT); i++)
        {
            var row = windowColors.AsSpan((i - bottom) * MAP_COLOR_WIDTH + firstJ - left, columns);
            palette.Paint(grid[i, firstJ], row);
            Remember(grid[i, firstJ], row, player);
        }
        Refreshed?.Invoke(player);
    }

    internal static void Forget()
    {
        oldWorldColorArray = [];
        deaths.Clear();
    }

    protected override void OnUpdate()
    {
        updateTimer -= Clock.Delta;
        if (updateTimer > 0 || !players.TryFirst(out var player)) return;
        updateTimer = UPDATE_INTERVAL;
        LookAround(Entities.Get<Position>(player).XY);
    }

    static int Start(float player, int window, int world) =>
        world < window ? (world - window) / 2 : Math.Clamp((int)player - window / 2, 0, world - window);

    /// <summary>Keeps the part of a row that the circle around the player covers.</summary>
    static void Remember(Cell start, ReadOnlySpan<Color> row, Vector2 player)
    {
        var way = player - start.Corner;
        if (Math.Abs(way.Y) > FACT_DISTANCE) return;
        float reach = MathF.Sqrt(FACT_DISTANCE * FACT_DISTANCE - way.Y * way.Y);
        int first = Math.Max(0, (int)MathF.Ceiling(way.X - reach));
        int end = Math.Min(row.Length, Round.Down(way.X + reach) + 1);
        if (first < end) row[first..end].CopyTo(oldWorldColorArray.AsSpan(start.Index + first));
    }
}
