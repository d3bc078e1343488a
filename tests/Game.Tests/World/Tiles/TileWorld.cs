using Engine.Entities;
using Engine.Hosting;
using ThornveilTileSystem;

namespace Thornveil.Tests;

/// <summary>A running game that is nothing but a small grid, the tile systems, and the systems a test adds.</summary>
public sealed class TileWorld : IDisposable
{
    /// <summary>The signs of <see cref="Paint"/> and <see cref="Picture"/>, beside '~' for water and '^' for lava.</summary>
    static readonly Dictionary<char, int> Legend = new()
    {
        ['.'] = 0, ['m'] = 10000, ['t'] = 10001, ['g'] = 10002, ['S'] = 20000, ['#'] = 110000, ['O'] = TileIds.Obsidian,
        ['s'] = TileIds.Sand, ['='] = 100000, ['\\'] = 100001, ['/'] = 100002, ['i'] = 180001, ['C'] = 50000, ['v'] = TileIds.Vine,
    };

    readonly DirectoryInfo dataFolder = Directory.CreateTempSubdirectory("thornveil-");

    public TileWorld(int height = 32, int width = 32, params IEnumerable<Type> moreSystems)
    {
        App.Start(new(dataFolder.FullName) { Seed = 1, FaultsAreFatal = true });
        var tileSystems = World.SystemsOf(typeof(TileSystem).Assembly).Where(type => type.Namespace == nameof(ThornveilTileSystem));
        World = App.CreateDefaultWorld([typeof(RandomSystem), .. tileSystems, .. moreSystems]);
        MainManager.Init();
        Tiles.Init(height, width);
        Tiles.BuildGrid();
        Entities.AddToAll<ThornveilTileComponent.TileInitedComponent>(Grid.Range);
    }

    public World World { get; }
    public EntityManager Entities => World.Entities;
    public TileManager Tiles => TileManager.Instance;
    public TileGrid Grid => Tiles.Grid;

    public Cell this[int i, int j] => Grid[i, j];

    public void Step(int frames = 1)
    {
        for (int frame = 0; frame < frames; frame++) App.Step();
    }

    /// <summary>Writes a tile, large or not, as if the world had been made with it.</summary>
    public Cell Put(int i, int j, int tileId)
    {
        var footprint = new Footprint(Grid[i, j], ConfigManager.Instance.GetTileDataByTileId(tileId));
        if (footprint.IsLarge) footprint.Link();
        foreach (var cell in footprint.Cells)
        {
            cell.Write(footprint.Tile.Type, footprint.Tile.State);
            cell.Initialize();
        }
        return footprint.Root;
    }

    /// <summary>Draws into the lower left corner of the world; the last row is row 0.</summary>
    public TileWorld Paint(params string[] rows)
    {
        foreach (var cell in Grid.Box(0, 0, rows.Length, rows[0].Length))
        {
            char sign = rows[^(cell.I + 1)][cell.J];
            if (sign is '~' or '^') Tiles.SetLiquid(cell.I, cell.J, sign == '~' ? LiquidKind.Water : LiquidKind.Lava, byte.MaxValue);
            else Put(cell.I, cell.J, Legend[sign]);
        }
        return this;
    }

    /// <summary>The lower left corner as <see cref="Paint"/> takes it; '?' is any other tile.</summary>
    public string[] Picture(int height, int width) =>
        [.. Enumerable.Range(0, height).Reverse().Select(i => string.Concat(Grid.Box(i, 0, 1, width).Select(SignOf)))];

    public void Dispose()
    {
        MainManager.Instance?.Dispose();
        App.Stop();
        dataFolder.Delete(recursive: true);
    }

    static char SignOf(Cell cell) => cell switch
    {
        { IsEmpty: true, Water: > 0 } => '~',
        { IsEmpty: true, Lava: > 0 } => '^',
        _ => Legend.FirstOrDefault(entry => entry.Value == cell.TileId, new('?', 0)).Key,
    };
}
