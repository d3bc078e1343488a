using Engine.Entities;
using Engine.Hosting;
using ThornveilTileComponent;
using ThornveilRenderCameraSystem;
using ThornveilTileSystem;
using ThornveilUnitComponent;

namespace Thornveil.Tests;

/// <summary>A running game that is nothing but a small grid, the tile systems, and the systems a test adds.</summary>
public sealed class TileWorld : RunningApp
{
    /// <summary>Two cells by two, and two wide.</summary>
    public const int Cabinet = 50003, Table = 190006;

    /// <summary>A placement waits until these have taken the tags of the last change off its cell.</summary>
    static readonly Type[] MarkAnswerers = [typeof(ReRenderTileSystem), typeof(ReRenderWallSystem)];

    /// <summary>The signs of <see cref="Paint"/> and <see cref="Picture"/>, besides '~' for water and '^' for lava.</summary>
    static readonly Dictionary<char, int> Legend = new()
    {
        ['.'] = 0,
        ['m'] = Mud,
        ['t'] = Mud + 1,
        ['g'] = Mud + 2,
        ['S'] = 20000,
        ['#'] = Brick,
        ['O'] = TileIds.Obsidian,
        ['s'] = TileIds.Sand,
        ['='] = Plank,
        ['\\'] = Plank + 1,
        ['/'] = Plank + 2,
        ['i'] = Torch,
        ['C'] = Chest,
        ['v'] = TileIds.Vine,
    };

    public TileWorld(int height = 32, int width = 32, params IEnumerable<Type> moreSystems)
    {
        var tileSystems =
            World.SystemsOf(typeof(TileSystem).Assembly).Where(type => type.Namespace == nameof(ThornveilTileSystem));
        World = App.CreateDefaultWorld([typeof(RandomSystem), .. tileSystems, .. MarkAnswerers, .. moreSystems]);
        MainManager.Init();
        Tiles.Init(height, width);
        Tiles.BuildGrid();
        Entities.AddToAll<TileInitedComponent>(Grid.Range);
    }

    public World World { get; }
    public EntityManager Entities => World.Entities;
    public TileManager Tiles => TileManager.Instance;
    public TileGrid Grid => Tiles.Grid;

    public Cell this[int i, int j] => Grid[i, j];

    /// <summary>Takes the requests for units out of the world; without the units' systems they stay until then.</summary>
    public List<UnitCreateComponent> TakeUnitRequests()
    {
        var entities = Entities.Query().All<UnitCreateComponent>().ToList();
        var requests = entities.ConvertAll(Entities.GetOrDefault<UnitCreateComponent>);
        entities.ForEach(Entities.Destroy);
        return requests;
    }

    /// <summary>The stacks that were thrown out since the last call, ordered by item.</summary>
    public List<(int ItemId, int Count)> TakeDrops() =>
    [
        .. TakeUnitRequests().Where(request => request.unitType == UnitType.ITEM)
            .Select(request => request.info.Read()).Select(info => (info.ReadInt(), info.ReadInt())).Order(),
    ];

    /// <summary>Leaves the stacks in a chest, waiting to be applied as after a player's visit.</summary>
    public void Store(Cell chest, params (int ItemId, int Count)[] stacks)
    {
        var contents = new TileChestData(chest.ExtraData);
        foreach (var (itemId, count) in stacks) contents.AddItem(itemId, count, contents.chestDataList.Count);
        Tiles.SetTileExtraData(chest.I, chest.J, contents.InCode());
    }

    /// <summary>Writes a tile, large or not, as if the world had been made with it.</summary>
    public Cell Put(int i, int j, int tileId) => Footprint.For(Grid[i, j], tileId).Write();

    /// <summary>Draws into the lower left corner of the world; the last row is row 0.</summary>
    public TileWorld Paint(params string[] rows)
    {
        foreach (var cell in Grid.Box(0, 0, rows.Length, rows[0].Length))
        {
            char sign = rows[^(cell.I + 1)][cell.J];
            if (sign is '~' or '^')
                Tiles.SetLiquid(cell.I, cell.J, sign == '~' ? LiquidKind.Water : LiquidKind.Lava, byte.MaxValue);
            else Put(cell.I, cell.J, Legend[sign]);
        }
        return this;
    }

    /// <summary>The lower left corner as <see cref="Paint"/> takes it; '?' is any other tile.</summary>
    public string[] Picture(int height, int width) =>
        [.. Enumerable.Range(0, height).Reverse().Select(i => string.Concat(Grid.Box(i, 0, 1, width).Select(SignOf)))];

    public override void Dispose()
    {
        MainManager.Instance?.Dispose();
        base.Dispose();
    }

    static char SignOf(Cell cell) => cell switch
    {
        { IsEmpty: true, Water: > 0 } => '~',
        { IsEmpty: true, Lava: > 0 } => '^',
        _ => Legend.FirstOrDefault(entry => entry.Value == cell.TileId, new('?', 0)).Key,
    };
}
