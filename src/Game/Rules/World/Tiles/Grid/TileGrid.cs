using System.Runtime.CompilerServices;

namespace Thornveil;

/// <summary>
/// The cells of one world: <c>grid[i, j]</c> gives a <see cref="Cell"/>. The arrays are the component stores
/// themselves, by cell index i × Width + j, for loops over many cells. A rebuilt world has a new grid.
/// </summary>
public sealed class TileGrid
{
    /// <summary>Stands in while there is no world: all its cells are missing.</summary>
    public static readonly TileGrid Empty = new(new EntityManager(), default, 0, 0);

    public readonly int Height, Width;
    public readonly EntityManager Entities;
    public readonly EntityRange Range;

    public readonly TileTypeComponent[] Types;
    public readonly TileStateComponent[] States;
    public readonly WallTypeComponent[] WallTypes;
    public readonly WallStateComponent[] WallStates;

    readonly TileShapeComponent[] shapes;
    readonly LiquidWaterComponent[] water;
    readonly LiquidLavaComponent[] lava;

    /// <summary>The tile table by type and state, so that a cell finds its record without hashing.</summary>
    readonly TileData?[]?[] records;

    /// <param name="range">Entities that have a position, a tile and a wall.</param>
    internal TileGrid(EntityManager entities, EntityRange range, int height, int width)
    {
        Entities = entities;
        Range = range;
        Height = height;
        Width = width;
        Types = entities.Column<TileTypeComponent>();
        States = entities.Column<TileStateComponent>();
        WallTypes = entities.Column<WallTypeComponent>();
        WallStates = entities.Column<WallStateComponent>();
        shapes = entities.Column<TileShapeComponent>();
        water = entities.Column<LiquidWaterComponent>();
        lava = entities.Column<LiquidLavaComponent>();
        records = range.Count == 0 ? [] : ByTypeAndState(ConfigManager.Instance.TileDataMap.Values);
    }

    /// <summary>Null unless somebody must hear of every change, as the guests of a room must.</summary>
    public CellJournal? Journal { get; set; }

    public int Count => Range.Count;

    // Only some cells have these three, so they are written through a Cell. They read as zero where they are absent.
    public ReadOnlySpan<TileShapeComponent> Shapes => shapes;
    public ReadOnlySpan<LiquidWaterComponent> Water => water;
    public ReadOnlySpan<LiquidLavaComponent> Lava => lava;

    public Cell this[int i, int j] => new(this, i, j);

    public Cell this[int index] => (uint)index < (uint)Count ? new(this, index / Width, index % Width) : new(this, -1, -1);

    public Cell this[Entity entity] => this[Range.Contains(entity) ? Range.OffsetOf(entity) : -1];

    /// <summary>The cell that holds a point of the world.</summary>
    public Cell At(Vector2 point) => this[Round.Down(point.Y), Round.Down(point.X)];

    /// <summary>The existing cells of a box, row by row from the bottom.</summary>
    public IEnumerable<Cell> Box(int firstI, int firstJ, int height, int width)
    {
        for (int i = Math.Max(firstI, 0); i < Math.Min(firstI + height, Height); i++)
            for (int j = Math.Max(firstJ, 0); j < Math.Min(firstJ + width, Width); j++)
                yield return this[i, j];
    }

    /// <summary>Null when the table has no such tile.</summary>
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public TileData? FindRecord(short type, byte state) => (uint)type < (uint)records.Length ? records[type]?[state] : null;

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public bool IsFullBlock(int index) => FindRecord(Types[index].type, States[index].state) is { IsFullBlock: true };

    /// <summary>Makes the range of an entity world into empty cells.</summary>
    public static EntityRange CreateCells(EntityManager entities, int height, int width)
    {
        var cells = entities.CreateRange(height * width);
        entities.AddToAll<TilePosComponent>(cells);
        entities.AddToAll<TileTypeComponent>(cells);
        entities.AddToAll<TileStateComponent>(cells);
        entities.AddToAll<WallTypeComponent>(cells);
        entities.AddToAll<WallStateComponent>(cells);

        var positions = entities.Column<TilePosComponent>();
        for (short i = 0; i < height; i++)
            for (short j = 0; j < width; j++)
                positions[i * width + j] = new(i, j);
        return cells;
    }

    /// <summary>Destroys the cells of an entity world, and the entities that showed them.</summary>
    public static void DestroyCells(EntityManager entities)
    {
        foreach (var cell in entities.Query().Any<RenderTileSignComponent, RenderWallSignComponent>().Snapshot())
        {
            entities.Destroy(entities.GetOrDefault<RenderTileSignComponent>(cell).entity);
            entities.Destroy(entities.GetOrDefault<RenderWallSignComponent>(cell).entity);
        }
        entities.DestroyRange();
    }

    static TileData?[]?[] ByTypeAndState(IReadOnlyCollection<TileData> table)
    {
        var records = new TileData?[]?[table.Select(tile => tile.Type + 1).Append(0).Max()];
        foreach (var tile in table.Where(tile => tile.Type >= 0))
            (records[tile.Type] ??= new TileData?[byte.MaxValue + 1])[tile.State] = tile;
        return records;
    }
}
