using Engine.Graphics;
using ThornveilRenderCameraSystem;

namespace Thornveil;

/// <param name="Depth">Tiles below the surface of its lake, for the colour.</param>
/// <param name="BelowCrest">Tiles below its own cell's crest; large where the cell has none.</param>
public readonly record struct LiquidVertex(Vector2 Position, float Depth, float BelowCrest);

/// <summary>The quads of one liquid in the window. A cell at the surface is three columns, so that waves can bend it.</summary>
public sealed class LiquidMesh(int layer, Func<Material> material, Func<Cell, byte> volumeOf, Func<Cell, LiquidShape?> shapeOf)
    : IDrawable
{
    const int Columns = 3;

    /// <summary>Flowing water splashes in every step; added up freely, its waves would be spikes and holes a tile high.</summary>
    const float HighestWave = 0.35f;

    /// <summary>No trough leaves less of a cell than its crest needs.</summary>
    const float CrestHeight = 0.2f;

    /// <summary>So far below its crest that a cell shows none.</summary>
    const float NoCrest = 4;

    readonly LiquidDepths depths = new(volumeOf);

    public Mesh<LiquidVertex> Mesh { get; } = new(MeshKind.Quads);

    /// <summary>Points along the crests, at rest.</summary>
    public List<Vector2> Surface { get; } = [];

    public int Layer => layer;
    public DrawStage Stages { get => Mesh.Count > 0 ? field : default; init; } = DrawStage.Matter;
    public SortKey SortKey => new(GameLayers.LIQUID_LAYER, layer);

    /// <param name="wet">The cells that hold it, row by row.</param>
    public void Build(TileGrid grid, Query wet, ReadOnlySpan<RenderLiquidWaveBufferData> waves)
    {
        KeepWhatBlocksWillCover(grid);
        Surface.Clear();
        depths.Measure(grid, wet);
        foreach (var entity in wet)
        {
            var cell = grid[entity];
            if (volumeOf(cell) == 0 || shapeOf(cell) is not (var top, var hasSurface)) continue;
            if (hasSurface) AddSurface(cell, top, waves);
            else AddBody(cell, top);
        }
    }

    /// <summary>Fills a cell below one that is drawn, as if it held the liquid too.</summary>
    public void AddBelow(Cell cell)
    {
        depths.AddBelow(cell);
        AddBody(cell, top: 1);
    }

    public void AddStream(Rect stream)
    {
        Mesh.Add(
            Corner(stream.Left, stream.Bottom), Corner(stream.Right, stream.Bottom),
            Corner(stream.Right, stream.Top), Corner(stream.Left, stream.Top));

        static LiquidVertex Corner(float x, float y) => new(new(x, y), Depth: 1, NoCrest);
    }

    public void Draw(Batch batch)
    {
        batch.Use(batch.Stage == DrawStage.Light ? LiquidArt.OwnLight : material());
        batch.Draw(Mesh);
    }

    /// <summary>
    /// A block drives the liquid out at once, but is seen only a few frames later. Until then the liquid stays, or the cell
    /// would flash empty.
    /// </summary>
    void KeepWhatBlocksWillCover(TileGrid grid)
    {
        const int Corners = 4;
        var before = Mesh.Vertices;
        Mesh.Clear();
        for (int quad = 0; quad < before.Length; quad += Corners)
        {
            var cell = grid.At(before[quad].Position);
            if (cell.IsFullBlock && cell.ShowsOldPicture()) Mesh.Add(before.Slice(quad, Corners));
        }
    }

    void AddBody(Cell cell, float top) => Mesh.Add(
        new(cell.Corner, depths.AtCorner(cell), NoCrest),
        new(cell.Right.Corner, depths.AtCorner(cell.Right), NoCrest),
        new(cell.Corner + new Vector2(1, top), depths.AtCorner(cell.Above.Right), NoCrest),
        new(cell.Corner + new Vector2(0, top), depths.AtCorner(cell.Above), NoCrest));

    void AddSurface(Cell cell, float top, ReadOnlySpan<RenderLiquidWaveBufferData> waves)
    {
        var leftDepth = depths.AtCorner(cell);
        var rightDepth = depths.AtCorner(cell.Right);
        var leftTop = TopAt(cell, 0, RestBeside(cell.Left, top), waves);
        for (int column = 0; column < Columns; column++)
        {
            float from = column / (float)Columns, to = (column + 1f) / Columns;
            float rest = to < 1 ? top : RestBeside(cell.Right, top);
            float rightTop = TopAt(cell, to, rest, waves);
            Mesh.Add(
                new(cell.Corner + new Vector2(from, 0), float.Lerp(leftDepth, rightDepth, from), BelowCrest: leftTop),
                new(cell.Corner + new Vector2(to, 0), float.Lerp(leftDepth, rightDepth, to), BelowCrest: rightTop),
                new(cell.Corner + new Vector2(to, rightTop), Depth: 0, BelowCrest: 0),
                new(cell.Corner + new Vector2(from, leftTop), Depth: 0, BelowCrest: 0));
            Surface.Add(cell.Corner + new Vector2(from, top));
            leftTop = rightTop;
        }
    }

    /// <summary>Two crests meet half way, so that the surface of running water has slopes and no steps.</summary>
    float RestBeside(Cell side, float top)
    {
        if (side.IsFullBlock) return top;
        int rows = -1;
        if (volumeOf(side) != 0 && shapeOf(side) is { } level) rows = level.HasSurface ? 0 : 1;
        var crest = side.Offset(rows, 0);
        return volumeOf(crest) > 0 && shapeOf(crest) is { HasSurface: true } shape ? (top + rows + shape.Top) / 2 : top;
    }

    float TopAt(Cell cell, float across, float top, ReadOnlySpan<RenderLiquidWaveBufferData> waves)
    {
        float lift = 0;
        foreach (var wave in waves)
        {
            if (Math.Abs(wave.waveCenterPos.Y - (cell.I + top)) > 1) continue;
            float share = wave.LiftAt(cell.J + across);
            if (share != 0 && !IsBlocked(cell.J, cell.Grid.At(wave.waveCenterPos))) lift += share;
        }
        return Math.Max(Math.Min(top, CrestHeight), top + HighestWave * MathF.Tanh(lift / HighestWave));
    }

    /// <summary>A wave does not pass a dry, solid block in its row.</summary>
    bool IsBlocked(int column, Cell splash)
    {
        for (int j = Math.Min(column, splash.J) + 1; j < Math.Max(column, splash.J); j++)
            if (splash.Grid[splash.I, j] is { IsFullBlock: true } between && volumeOf(between) == 0) return true;
        return false;
    }
}
