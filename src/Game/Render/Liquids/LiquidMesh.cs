using Engine.Graphics;
using ThornveilRenderCameraSystem;

namespace Thornveil;

/// <param name="Depth">Tiles below the surface of its lake, for the colour.</param>
/// <param name="BelowCrest">Tiles below its own cell's crest; large where the cell has none.</param>
public readonly record struct LiquidVertex(Vector2 Position, float Depth, float BelowCrest);

/// <summary>The quads of one liquid in the window. A cell at the surface is three columns, so that waves can bend it.</summary>
public sealed class LiquidMesh(int layer, Func<Material> material, Func<Cell, byte> volumeOf, Func<Cell, LiquidShape?> shapeOf) : IDrawable
{
    const int Columns = 3;

    /// <summary>From here down the colour stays the same.</summary>
    const int Deep = 4;

    readonly List<Cell> stretch = [];

    public Mesh<LiquidVertex> Mesh { get; } = new(MeshKind.Quads);

    /// <summary>Points along the crests, at rest.</summary>
    public List<Vector2> Surface { get; } = [];

    public int Layer => layer;
    public DrawStage Stages { get => Mesh.Count > 0 ? field : default; init; } = DrawStage.Matter;
    public SortKey SortKey => new(GameLayers.LIQUID_LAYER, layer);

    /// <param name="wet">The cells that hold it, row by row.</param>
    public void Build(TileGrid grid, Query wet, ReadOnlySpan<RenderLiquidWaveBufferData> waves)
    {
        Mesh.Clear();
        Surface.Clear();
        foreach (var entity in wet)
        {
            var cell = grid[entity];
            if (stretch.Count > 0 && cell != stretch[^1].Right) AddStretch(waves);
            if (volumeOf(cell) > 0) stretch.Add(cell);
        }
        AddStretch(waves);
    }

    public void Draw(Batch batch)
    {
        batch.Use(batch.Stage == DrawStage.Light ? LiquidArt.OwnLight : material());
        batch.Draw(Mesh);
    }

    /// <summary>Cells side by side share the depth of the shallowest, or a rock above one would paint a dark stripe below it.</summary>
    void AddStretch(ReadOnlySpan<RenderLiquidWaveBufferData> waves)
    {
        float depth = Deep + 1;
        foreach (var cell in stretch) depth = Math.Min(depth, DepthOfFloor(cell));
        foreach (var cell in stretch)
        {
            if (shapeOf(cell) is not var (top, hasSurface)) continue;
            if (hasSurface) AddSurface(cell, top, depth, waves);
            else AddQuad(cell, 0, 1, top, top, depth, crest: Deep);
        }
        stretch.Clear();
    }

    float DepthOfFloor(Cell cell)
    {
        for (int rows = 0; rows <= Deep; rows++, cell = cell.Above)
            if (volumeOf(cell.Above) == 0) return cell.Above.IsFullBlock ? Deep + 1 : rows + volumeOf(cell) / (float)byte.MaxValue;
        return Deep + 1;
    }

    void AddSurface(Cell cell, float top, float depth, ReadOnlySpan<RenderLiquidWaveBufferData> waves)
    {
        float left = TopAt(cell, 0, top, waves);
        for (int column = 0; column < Columns; column++)
        {
            float from = column / (float)Columns, to = (column + 1f) / Columns, right = TopAt(cell, to, top, waves);
            AddQuad(cell, from, to, left, right, depth, crest: 0);
            Surface.Add(cell.Corner + new Vector2(from, top));
            left = right;
        }
    }

    void AddQuad(Cell cell, float from, float to, float leftTop, float rightTop, float depth, float crest) => Mesh.Add(
        new(cell.Corner + new Vector2(from, 0), depth, crest + leftTop),
        new(cell.Corner + new Vector2(to, 0), depth, crest + rightTop),
        new(cell.Corner + new Vector2(to, rightTop), depth - rightTop, crest),
        new(cell.Corner + new Vector2(from, leftTop), depth - leftTop, crest));

    float TopAt(Cell cell, float across, float top, ReadOnlySpan<RenderLiquidWaveBufferData> waves)
    {
        float lift = 0;
        foreach (var wave in waves)
            if (Math.Abs(wave.waveCenterPos.Y - (cell.I + top)) <= 1 && wave.LiftAt(cell.J + across) is not 0 and var share
                && !IsBlocked(cell.J, cell.Grid.At(wave.waveCenterPos)))
                lift += share;
        return Math.Max(0, top + Math.Clamp(lift, -1, 1));
    }

    /// <summary>A wave does not pass a dry, solid block in its row.</summary>
    bool IsBlocked(int column, Cell splash)
    {
        for (int j = Math.Min(column, splash.J) + 1; j < Math.Max(column, splash.J); j++)
            if (splash.Grid[splash.I, j] is { IsFullBlock: true } between && volumeOf(between) == 0) return true;
        return false;
    }
}

static class LiquidArt
{
    public static readonly Material OwnLight = new("liquid/own-light", Blend.Screen);

    public static Material Water => field ??= WithPatterns("liquid/water", ("ripples", "water-noise"));

    public static Material Lava => field ??= WithPatterns("liquid/lava", ("_LavaTexture", "lava-base"), ("_DotTex1", "lava-dots-1"), ("_DotTex2", "lava-dots-2"));

    static Material WithPatterns(string shader, params (string Uniform, string Picture)[] patterns)
    {
        var material = new Material(shader);
        foreach (var (uniform, picture) in patterns) material.Values.Set(uniform, GroundArt.Pattern(picture));
        return material;
    }
}
