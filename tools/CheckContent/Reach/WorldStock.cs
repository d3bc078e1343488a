using Thornveil.MapEditor;
using Thornveil.WorldGeneration;

namespace CheckContent;

/// <summary>What a newly generated world really holds.</summary>
public sealed class WorldStock
{
    /// <summary>Not every structure finds a site in every world, and an account sees several.</summary>
    const uint Seeds = 4;

    const int Anywhere = 0, OnGround = 1, InWater = 2, InLava = 3;

    WorldStock(uint seed) => Seed = seed;

    public uint Seed { get; }

    /// <summary>The ids of its tiles, and of the walls that can be dug.</summary>
    public HashSet<int> Cells { get; } = [];

    /// <summary>In chests, on stands and on the floor.</summary>
    public HashSet<int> Items { get; } = [];

    /// <summary>Those that live in its structures.</summary>
    public HashSet<int> Creatures { get; } = [];

    /// <summary>A biome that is nothing but empty sky has none.</summary>
    internal HashSet<(BiomeType Biome, int Place)> Habitats { get; } = [];

    internal bool HasWater => Habitats.Any(habitat => habitat.Place == InWater);
    internal bool HasLava => Habitats.Any(habitat => habitat.Place == InLava);

    /// <summary>The game must have started with a grid of the usual size.</summary>
    public static WorldStock[] OfSomeWorlds() => [.. Enumerable.Sequence(1u, Seeds, 1u).Select(Of)];

    internal bool Has(BiomeType biome) => Habitats.Contains((biome, OnGround));

    internal bool CanSpawn(NatureCreateData species) => Habitats.Any(habitat =>
        species.CanSpawnInBiome((int)habitat.Biome + 1)
        && (species.SpecialType == Anywhere || species.SpecialType == habitat.Place));

    static WorldStock Of(uint seed)
    {
        // The ground line would otherwise depend on that of the world before.
        Array.Clear(TileManager.groundHeightArray);
        TileManager.Instance.BuildGrid();
        var grid = TileManager.Instance.Grid;
        var generator = new WorldGenerator(grid, seed);
        generator.Finish();

        var stock = new WorldStock(seed);
        foreach (var cell in grid.Box(0, 0, grid.Height, grid.Width)) stock.Note(cell);
        foreach (var entity in generator.Structures.SelectMany(structure => structure.entities))
            (entity.kind == MapEntityKind.Creature ? stock.Creatures : stock.Items).Add(entity.typeId);
        return stock;
    }

    void Note(Cell cell)
    {
        if (!cell.IsEmpty) Cells.Add(cell.TileId);
        if (cell.HasBuiltWall) Cells.Add(cell.WallId);
        if (cell.OwnExtraData is { } bytes && TileExtraDataBase.CreateTileExtraData(cell.Type, bytes) is { } contents)
            Items.UnionWith(contents.GetItemIdAndItemCountArray().Select(stack => stack.itemId));
        if (cell.IsFullBlock) return;

        int place = PlaceIn(cell);
        if (place != Anywhere) Habitats.Add((BiomeManager.GetBiomeType(cell.I, cell.J), place));
    }

    static int PlaceIn(Cell cell) => cell switch
    {
        { Lava: > 0 } => InLava,
        { Water: > 0 } => InWater,
        { Below.IsFullBlock: true } => OnGround,
        _ => Anywhere,
    };
}
