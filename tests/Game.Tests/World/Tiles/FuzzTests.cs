using Engine.Entities;
using ThornveilTileComponent;
using static Thornveil.Tests.TileWorld;

namespace Thornveil.Tests;

/// <summary>Ten careless players on a small grid, with a ledger of every item that goes in and comes out.</summary>
public sealed class FuzzTests : IDisposable
{
    const int Side = 64, Deeds = 100_000, DeedsAFrame = 10;

    /// <summary>What is put into chests; no tile drops it.</summary>
    const int Treasure = 7;

    /// <summary>Each of these drops exactly itself.</summary>
    static readonly int[] Tiles = [Mud, Brick, TileIds.Sand, Plank, Torch, Chest, Cabinet, Table, Door];

    readonly TileWorld world = new(Side, Side);
    readonly Dictionary<int, int> given = [], returned = [];
    XorShift32 random = new(2026);
    int crushed, obsidian;

    public void Dispose() => world.Dispose();

    [Fact]
    public void LinksItemsAndWaterStaySound()
    {
        var (changed, linked) =
            (world.Entities.Query().All<TileChangeEventComponent>(), world.Entities.Query().All<CrossTileComponent>());
        var parts = world.Entities.Query().All<TilePartComponent>();

        const int FramesToSettle = 300;
        for (int frame = 0; frame < Deeds / DeedsAFrame + FramesToSettle; frame++)
        {
            for (int deed = 0; deed < DeedsAFrame && frame < Deeds / DeedsAFrame; deed++)
                Act(world.Grid[random.NextInt(Side * Side)]);
            Frames();
            CountCrushed(changed);
            foreach (var (itemId, count) in world.TakeDrops()) Note(returned, itemId, count);

            CheckLinks(linked);
            CheckLinks(parts);
            for (int k = 0; k < Side * Side; k++)
                if (world.Grid.Water[k].volume + world.Grid.Lava[k].volume > 0 && world.Grid.IsFullBlock(k))
                    Assert.Fail($"{world.Grid[k]} is a wet block in frame {frame}.");
        }

        foreach (var cell in world.Grid.Box(0, 0, Side, Side).Where(cell => cell.Root == cell && !cell.IsEmpty))
        {
            Note(returned, cell.Data.DropItems[0].ItemId, 1);
            Note(returned, Treasure, new TileChestData(cell.ExtraData).chestDataList.Sum(slot => slot.itemCount));
        }
        Assert.All([.. Tiles, Treasure], itemId => Assert.Equal(given[itemId], returned[itemId]));

        // The run must have met what it is meant to try.
        Assert.True(given.Values.Min() > 100 && crushed > 100 && obsidian > 100, $"{given.Values.Min()}, {crushed}, {obsidian}");
    }

    void Act(Cell cell)
    {
        switch (random.NextInt(100))
        {
            case < 40: world.Tiles.DigTile(cell.I, cell.J); break;
            case < 70: Place(cell, force: false); break;
            case < 78: Place(cell, force: true); break;
            case < 81: world.Tiles.PlaceLiquid(cell.I, cell.J, LiquidTypeConst.Water, 255); break;
            case < 83: world.Tiles.PlaceLiquid(cell.I, cell.J, LiquidTypeConst.Lava, 255); break;
            case < 88: world.Tiles.RemoveLiquid(cell.I, cell.J); break;
            case < 90: world.Tiles.RepairCrossTileLinksAround(cell.I, cell.J); break;
            default: Fill(cell.Root); break;
        }
    }

    void Place(Cell cell, bool force)
    {
        int tileId = Tiles[random.NextInt(Tiles.Length)];

        // Force overrides other requests and gives up at the edge; neither is a loss that the ledger could explain.
        if (force && Footprint.For(cell, tileId).Cells.Any(covered => !covered.Exists || covered.IsSpokenFor)) return;
        if (world.Tiles.PlaceTile(cell.I, cell.J, tileId, force, playAudio: false)) Note(given, tileId, 1);
    }

    void Fill(Cell chest)
    {
        if (chest.Type != TileTypeConst.Chest || chest.IsSpokenFor) return;
        world.Store(chest, (Treasure, 3));
        Note(given, Treasure, 3);
    }

    /// <summary>
    /// The one rule by which items vanish: sand and fresh obsidian take the place of a small tile that
    /// holds nothing.
    /// </summary>
    void CountCrushed(Query changed)
    {
        foreach (var cell in changed)
        {
            var (oldId, newId) = world.Entities.Get<TileChangeEventComponent>(cell);
            if (newId == TileIds.Obsidian) obsidian++;
            var old = ConfigManager.Instance.GetTileDataByTileId(oldId);
            if (newId is not (TileIds.Sand or TileIds.Obsidian)) continue;
            if (old is { Id: 0 } or { IsFullBlock: true } or { IsCrossTile: true }) continue;
            Note(returned, old.DropItems[0].ItemId, 1);
            crushed++;
        }
    }

    void CheckLinks(Query cells)
    {
        foreach (var entity in cells)
        {
            var cell = world.Grid[entity];
            var root = world.Grid[entity].Root;
            bool isTied = root.TryGet(out TileRootComponent links) && (root == cell || links.partData.Contains(entity))
                && links.partData.All(part => world.Grid[part].Root == root && world.Grid[part].TileId == root.TileId);
            if (!isTied) Assert.Fail($"{cell} has lost its root, or its root a part.");
        }
    }

    static void Note(Dictionary<int, int> ledger, int itemId, int count) =>
        ledger[itemId] = ledger.GetValueOrDefault(itemId) + count;
}
