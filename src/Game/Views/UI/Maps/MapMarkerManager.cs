using System.Runtime.InteropServices;
using Engine.Graphics;
using Engine.Interface;

namespace Thornveil;

/// <summary>A kind of marker, and how it looks.</summary>
public sealed class MapMarkerKind(string label, string icon)
{
    public static readonly MapMarkerKind
        Spawn = new("出生点", "marker_spawn"),
        Death = new("死亡点", "marker_death"),
        RuneStone = new("符文石碑", "marker_rune"),
        Sign = new("路标", "marker_sign"),
        StoneOfRecall = new("回城石", "marker_recall");

    public static readonly MapMarkerKind[] All = [Spawn, Death, RuneStone, Sign, StoneOfRecall];

    public string Label => label;
    public Sprite Icon => field ??= Pictures.Named(icon);
}

/// <param name="Position">In cells.</param>
public readonly record struct MapMarker(MapMarkerKind Kind, Vector2 Position);

/// <summary>Finds the points that the maps mark. Searching the whole world is so quick that nothing is kept.</summary>
public static class MapMarkerManager
{
    /// <summary>Of two stones or two signs that stand this close, only the first is marked.</summary>
    const float ClusterDistance = 3;

    /// <summary>Fills the list with the markers on the explored cells of an area.</summary>
    public static void CollectAllMarkers(Rect area, List<MapMarker> markers)
    {
        var grid = TileManager.Instance.Grid;
        var world = CurrentWorld.Instance;
        markers.Clear();

        var own = world.GetLocalPlayerBirthPos();
        var spawn = world.birthPosMap.TryGetValue(CurrentWorld.DefaultSpawnKey, out var common) ? common : own;
        if (world.birthPosMap.Count > 0) Add(MapMarkerKind.Spawn, CurrentWorld.FootOf(spawn));
        if (MiniMapSystem.DeathPosition is { } death) Add(MapMarkerKind.Death, death);
        if (own != spawn) Add(MapMarkerKind.StoneOfRecall, CurrentWorld.FootOf(own));

        var inWorld = area.Intersect(new(0, 0, grid.Width, grid.Height));
        for (int i = (int)inWorld.Bottom; i < inWorld.Top; i++) SearchRow(grid[i, (int)inWorld.Left], (int)inWorld.Width);

        void SearchRow(Cell first, int columns)
        {
            var types = MemoryMarshal.Cast<TileTypeComponent, short>(grid.Types.AsSpan(first.Index, columns));
            for (int j = 0; ; j++)
            {
                int skipped = types[j..].IndexOfAny(TileTypeConst.Rune, TileTypeConst.Sign);
                if (skipped < 0) return;
                j += skipped;
                var cell = first.Offset(0, j);
                if (cell.Root != cell) continue;
                Add(cell.Type == TileTypeConst.Rune ? MapMarkerKind.RuneStone : MapMarkerKind.Sign, MiddleOf(cell));
            }
        }

        void Add(MapMarkerKind kind, Vector2 position)
        {
            if (!area.Contains(position) || !MiniMapSystem.IsTileExplored(grid.At(position))) return;
            foreach (var other in markers)
                if (other.Kind == kind && Vector2.Distance(other.Position, position) <= ClusterDistance) return;
            markers.Add(new(kind, position));
        }
    }

    static Vector2 MiddleOf(Cell root) => root.Corner + (root.Data.OccupationData is { } cells
        ? new Vector2(cells.MinJ + cells.MaxJ + 1, cells.MinI + cells.MaxI) / 2
        : new Vector2(0.5f, 0));
}
