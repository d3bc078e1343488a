using Thornveil.MapEditor;

namespace Thornveil.WorldGeneration;

/// <summary>A search for level ground: it begins at a column drawn from [JStart, JRandomEnd) and only goes right.</summary>
/// <param name="OriginIOffset">How many of the structure's rows lie below the surface.</param>
public readonly record struct SurfaceScan(int JStart, int JRandomEnd, int JScanEnd, int MaxSlope = 3, int OriginIOffset = 2);

// The ways to find a site.
public sealed partial class WorldBuildingInserter
{
    const int HighestCanopy = 146, LowestCanopy = 20;
    const int HighestFooting = 6;
    const int GiantTreeRootInset = 10, GiantTreeRootDepth = 5, GiantTreeSinking = 3, GiantTreeSlack = 4;

    public bool TryInsertOnFlatSurface(Structure structure, SurfaceScan scan, ref XorShift32 random, out string error)
    {
        var sites = LevelSites(structure, scan, DrawStart(scan, ref random), j => world.G(j));
        if (!TryInsertAtFirst(structure, sites, "指定区间内没有足够平坦的地面", out error)) return false;
        Underpin(Results[^1]);
        return true;
    }

    public bool TryInsertOnJungleTreeSurface(Structure structure, SurfaceScan scan, ref XorShift32 random, out string error)
    {
        var sites = LevelSites(structure, scan, DrawStart(scan, ref random), FindHighestTreeSupportI)
            .Where(site => Fits(structure, site.I, site.J));
        return TryInsertAtFirst(structure, sites, "指定区间内没有足够平坦的树冠", out error);
    }

    /// <summary>A tree whose two roots must both reach into ground that has a wall.</summary>
    public bool TryInsertSavannaGiantTree(
        Structure structure, int rangeJMin, int rangeJMax, ref XorShift32 random, out string error)
    {
        int end = rangeJMax - structure.Width;
        if (rangeJMin >= end - GiantTreeSlack) return Refuse("草原巨木放置区间过窄", out error);
        int start = random.NextInt(rangeJMin, end - GiantTreeSlack);
        var sites =
            from j in Enumerable.Range(start, end - start)
            let ground = world.G(j + GiantTreeRootInset)
            let leftRoot = world.Grid[ground - GiantTreeRootDepth, j + GiantTreeRootInset]
            where leftRoot.HasWall && leftRoot.Offset(0, structure.Width - 2 * GiantTreeRootInset).HasWall
            where !OverlapsOccupied(ground - GiantTreeSinking, j, structure.Height, structure.Width)
            select (ground - GiantTreeSinking, j);
        return TryInsertAtFirst(structure, sites, "草原巨木未找到根部有墙的位置", out error);
    }

    /// <summary>At the nearest stretch that is level enough, or else the most level one; its anchor on the ground.</summary>
    public bool TryInsertNearSpawn(Structure structure, int spawnJ, int spawnDistance, int distanceTolerance,
        int maxGroundSlope, bool preferRight, out string error)
    {
        int width = structure.Width;
        var candidates = Enumerable.Range(Math.Max(0, spawnDistance), Math.Max(0, distanceTolerance) + 1)
            .Select(distance => preferRight ? spawnJ + distance : spawnJ - distance - width + 1)
            .Where(j => IsOffTheEdges(j, width)).ToList();
        if (candidates is []) return Refuse("出生点附近没有可容纳建筑的地面", out error);

        int originJ = candidates.MinBy(j => Math.Max(maxGroundSlope, Unevenness(j, width)));
        int anchorI = structure.Document.Markers.Find(marker => marker.type == MapMarkerType.SectionAnchor)?.i ?? 0;
        int originI = (world.G(originJ) + world.G(originJ + width - 1)) / 2 + 1 - anchorI;
        return Fits(structure, originI, originJ)
            ? TryInsertAbsolute(structure, originI, originJ, out error)
            : Refuse("建筑垂直范围超出世界边界", out error);
    }

    static int DrawStart(SurfaceScan scan, ref XorShift32 random) =>
        random.NextInt(scan.JStart, Math.Max(scan.JRandomEnd, scan.JStart + 1));

    /// <summary>Free and dry sites whose surface is about as high at the left edge as just beyond the right one.</summary>
    IEnumerable<(int I, int J)> LevelSites(Structure structure, SurfaceScan scan, int start, Func<int, int?> surfaceOf)
    {
        for (int j = start; j < scan.JScanEnd; j++)
        {
            if (!IsOffTheEdges(j, structure.Width)) continue;
            if (surfaceOf(j) is not { } left || surfaceOf(j + structure.Width) is not { } right) continue;
            int i = (left + right) / 2 - scan.OriginIOffset;
            if (Math.Abs(left - right) <= scan.MaxSlope && !OverlapsOccupied(i, j, structure.Height, structure.Width)
                && !PlacementConflictsWithLiquid(structure, i, j))
                yield return (i, j);
        }
    }

    bool TryInsertAtFirst(Structure structure, IEnumerable<(int I, int J)> sites, string whenThereIsNone, out string error)
    {
        error = whenThereIsNone;
        foreach (var (i, j) in sites)
            if (TryInsertAbsolute(structure, i, j, out error)) return true;
        return false;
    }

    /// <summary>
    /// Only the two edges of a site were measured, and on the coast the ground line runs through the air above the
    /// shells. Where little is missing, the ground rises to meet the foundation.
    /// </summary>
    void Underpin(WorldBuildingInsertionResult place)
    {
        foreach (var foundation in world.Grid.Box(place.originI, place.originJ, 1, place.width).Where(cell => cell.IsFullBlock))
        {
            var gap = Enumerable.Range(1, HighestFooting).Select(down => foundation.Offset(-down, 0))
                .TakeWhile(cell => !cell.IsFullBlock && !world.HasLiquid(cell.I, cell.J)).ToList();
            var ground = foundation.Offset(-gap.Count - 1, 0);
            var footing = ground.Type == TileTypeConst.Mud ? Blocks.Mud : world.TileAt(ground.I, ground.J);
            if (footing != Blocks.Mud && footing != Blocks.Snow) continue;

            // The old surface too, which loses its turf.
            foreach (var cell in gap.Append(ground)) world.Replace(cell.I, cell.J, Fill.Earth with { Tile = footing });
        }
    }

    int? FindHighestTreeSupportI(int j)
    {
        for (int i = world.G(j) + HighestCanopy; i >= world.G(j) + LowestCanopy; i--)
            if (world.TypeAt(i, j) is TileTypeConst.Platform or TileTypeConst.LivingWood || world.TileAt(i, j) == Blocks.Canopy)
                return i;
        return null;
    }

    bool IsOffTheEdges(int originJ, int width) => originJ > 0 && originJ + width < world.Width - 1;

    int Unevenness(int originJ, int width)
    {
        var rows = Enumerable.Range(originJ, width).Select(world.G).ToList();
        return rows.Max() - rows.Min();
    }
}
