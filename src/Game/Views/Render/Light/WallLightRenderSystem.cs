using Engine.Graphics;
using ThornveilRenderCameraSystem;

namespace Thornveil;

/// <summary>
/// The sky shines through every cell that has no wall, or one that lets light through. Those cells are simply bright;
/// rays start only from the ones beside a closed cell. It is redone when the window moves or cells have got new pictures.
/// </summary>
[In<PictureGroup>, After<LightUpdateSystem>, After<AddRenderTileSignSystem>]
public sealed class WallLightRenderSystem : CellWindowSystem
{
    const int LightPaddingHorizontal = 3, LightPaddingVertical = 2;

    /// <summary>
    /// Daylight fades slowly, and the last tiles of a ray are nearly dark: so it is drawn longer than it is cast.
    /// </summary>
    const float Reach = 2.2f;

    /// <summary>
    /// Sources are looked for this many cells beyond the window, and over the outermost of them they grow to full strength: no
    /// light in sight may jump or fade when it moves.
    /// </summary>
    const int SourcesBeyond = 8, FadeIn = 4;

    /// <summary>Ground is drawn this far beyond its cell.</summary>
    const float EdgeOfGround = 0.1f;

    readonly Query changed = new Query().All<RenderTileSignComponent>()
        .Any<AddRenderTileSignComponent, AddRenderWallSignComponent>();

    /// <summary>Cells that wait for a picture have it in the next frame, and only then their light.</summary>
    bool hadChanged;

    /// <summary>By wall type.</summary>
    bool[] isClosed = [];

    /// <summary>The cells whose light is known.</summary>
    public CellWindow Window { get; private set; }

    /// <summary>Counts the times it was redone.</summary>
    public int Revision { get; private set; }

    /// <summary>Below this row the ground hides all of the sky.</summary>
    public int Horizon { get; private set; }

    public Mesh<LightFan> Fans { get; } = new(MeshKind.Instances);

    /// <summary>The open cells, a quad for each stretch of a row.</summary>
    public Mesh<Quad> Bright { get; } = new(MeshKind.Instances);

    /// <summary>The solid cells, which stand in front of all units, in the same way.</summary>
    public Mesh<Quad> Solid { get; } = new(MeshKind.Instances);

    protected override void OnStartRunning()
    {
        Window = default;
        var closed =
            ConfigManager.Current?.WallDataMap.Values.Where(wall => !wall.Transparent).Select(wall => wall.Type).ToList() ?? [];
        isClosed = [.. Enumerable.Range(0, closed.Append(0).Max() + 1).Select(closed.Contains)];
    }

    protected override void Update(TileGrid grid, CellWindow window)
    {
        var padded = window.Grow(LightPaddingVertical, LightPaddingHorizontal);
        window = padded.Within(grid);
        bool isDue = hadChanged;
        hadChanged = !changed.IsEmpty;
        if (window == Window && !isDue) return;

        Window = window;
        Horizon = window.MaxI;
        Revision++;
        Fans.Clear();
        Bright.Clear();
        Solid.Clear();
        for (int i = window.MinI; i < window.MaxI; i++) FindSolid(grid, i);

        var sources = padded.Grow(SourcesBeyond, SourcesBeyond);
        var (from, to, _, _) = sources.Within(grid);
        for (int i = from; i < to; i++) LightRow(grid, i, sources);
    }

    protected override void OnDestroy()
    {
        Fans.Dispose();
        Bright.Dispose();
        Solid.Dispose();
    }

    void LightRow(TileGrid grid, int i, CellWindow sources)
    {
        var (_, _, from, to) = sources.Within(grid);
        for (int j = from; j < to; j++)
        {
            int first = j;
            for (; j < to && IsOpen(grid[i, j]); j++)
            {
                if (i < Horizon && Window.Contains(grid[i, j]) && MayShowSky(grid[i, j])) Horizon = i;
                if (!IsBesideClosed(grid[i, j])) continue;
                float strength = Math.Min((float)sources.DepthOf(grid[i, j]) / FadeIn, 1);
                Fans.Add(LightFan.Of(grid[i, j], budget: 1, new Vector3(strength), Reach));
            }
            if (j > first) Bright.Add(new Quad(new Rect(first, i, j - first, 1)));
        }
    }

    void FindSolid(TileGrid grid, int i)
    {
        for (int j = Window.MinJ; j < Window.MaxJ; j++)
        {
            int first = j;
            while (j < Window.MaxJ && grid[i, j].IsFullBlock) j++;
            if (j > first) Solid.Add(new Quad(new Rect(first, i, j - first, 1).Grow(EdgeOfGround)));
        }
    }

    /// <summary>Sand that has just fallen into a hole is not seen there yet.</summary>
    static bool MayShowSky(Cell cell) => cell.Data.Transparent || cell.ShowsOldPicture();

    bool IsOpen(Cell cell) => (uint)cell.WallType >= (uint)isClosed.Length || !isClosed[cell.WallType];

    bool IsBesideClosed(Cell cell)
    {
        for (int number = 0; number < Neighbourhood.Count; number++)
            if (!IsOpen(cell.Neighbour(number))) return true;
        return false;
    }
}
