namespace Thornveil;

/// <summary>
/// All access to the tile world. This file: the grid and its life. The others: what may be asked for (Requests), what
/// is written without asking (Edits), using tiles (Interaction), and the scene objects that show tiles (Views).
/// </summary>
public sealed partial class TileManager : IDisposable
{
    [ResetWithGame][ThreadStatic] static TileManager? scopedInstance;

    /// <summary>Null before the start and while a world is being left.</summary>
    [ResetWithGame]
    public static TileManager? OfGame { get; internal set; }

    /// <summary>The game's manager, unless another is pushed on this thread.</summary>
    public static TileManager? Current => scopedInstance ?? OfGame;

    public static TileManager Instance => Current ?? throw new InvalidOperationException("There is no TileManager now.");

    /// <summary>The <see cref="GroundHeights"/> of the current manager; empty without one.</summary>
    public static ushort[] groundHeightArray => Current?.GroundHeights ?? [];

    /// <summary>The ground row of each column; rows below it are underground. Whoever fills the grid fills this too.</summary>
    public ushort[] GroundHeights { get; private set; } = [];

    /// <summary>The size that the grid has, or will have once it is built.</summary>
    public short Width { get; private set; }

    /// <inheritdoc cref="Width"/>
    public short Height { get; private set; }

    public World? EcsWorld { get; private set; }

    /// <summary><see cref="TileGrid.Empty"/> until the cells are built.</summary>
    public TileGrid Grid { get; private set; } = TileGrid.Empty;

    public bool IsGridReady => Grid.Count > 0;

    /// <summary>Makes a manager the <see cref="Instance"/> of this thread until the token is disposed.</summary>
    public static IDisposable PushScopedInstance(TileManager manager) => new Scope(manager);

    public void Init(int height, int width) => Init(height, width, World.Default!);

    public void Init(int height, int width, World world)
    {
        RequireLiving(world);
        EcsWorld = world;
        Height = (short)height;
        Width = (short)width;
        GroundHeights = new ushort[width];
    }

    /// <summary>Replaces the grid with empty cells, at once.</summary>
    public void BuildGrid()
    {
        var entities = EcsWorld?.Entities ?? throw new InvalidOperationException("方块网格初始化结束时 AllTileListEntity 已失效");
        DestroyGrid();
        Grid = new(entities, TileGrid.CreateCells(entities, Height, Width), Height, Width);
    }

    public void DestroyGrid()
    {
        Reset();
        if (IsGridReady) TileGrid.DestroyCells(Grid.Entities);
        Grid = TileGrid.Empty;
    }

    /// <summary>Looks after cells that somebody else has made with <see cref="TileGrid.CreateCells"/> and will destroy.</summary>
    public void AttachExternalGrid(World world, int height, int width, EntityRange tileEntities)
    {
        RequireLiving(world);
        if (tileEntities.Count != height * width) throw new ArgumentException("外部格子数量与世界尺寸不一致", nameof(tileEntities));
        ReleaseExternalGrid();
        EcsWorld = world;
        Height = (short)height;
        Width = (short)width;
        Grid = new(world.Entities, tileEntities, height, width);
    }

    public void ReleaseExternalGrid()
    {
        Reset();
        Grid = TileGrid.Empty;
        EcsWorld = null;
        Height = 0;
        Width = 0;
    }

    public void Dispose()
    {
        DestroyGrid();
        EcsWorld = null;
        GroundHeights = [];
    }

    public bool TryGetReadyAllTileEntityData(out TileGrid allTiles)
    {
        allTiles = Grid;
        return IsGridReady;
    }

    public Entity GetTileEntityByPos(int i, int j) => Grid[i, j].Entity;

    public Entity GetTileEntityByIndex(int index) => Grid[index].Entity;

    public short GetTileType(int i, int j) => Grid[i, j].Type;

    public int GetTileIndexByPos(int i, int j) => i * Width + j;

    public void ClampTileCoordsToWorld(ref short i, ref short j)
    {
        if (Height < 1 || Width < 1) return;
        i = (short)Math.Clamp((int)i, 0, Height - 1);
        j = (short)Math.Clamp((int)j, 0, Width - 1);
    }

    static void RequireLiving(World? world)
    {
        if (world is not { IsCreated: true }) throw new ArgumentNullException(nameof(world));
    }

    sealed class Scope : IDisposable
    {
        readonly TileManager? previous = scopedInstance;
        bool isOver;

        public Scope(TileManager manager) => scopedInstance = manager;

        public void Dispose()
        {
            if (!isOver) scopedInstance = previous;
            isOver = true;
        }
    }
}
