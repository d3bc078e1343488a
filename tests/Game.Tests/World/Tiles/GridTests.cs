using Engine.Entities;
using ThornveilTileComponent;
using ThornveilWorldSystem;
using static Thornveil.BiomeType;

namespace Thornveil.Tests;

public sealed class GridTests
{
    [Fact]
    public void RebuildingLeavesOnlyFreshCellsAndReportsOnce()
    {
        using var world = new TileWorld(32, 40, typeof(WorldInitTileSystem));
        var oldCell = world.Put(1, 2, Chest).Entity;
        var picture = world.Entities.Create();
        world.Entities.Add(oldCell, new RenderTileSignComponent(picture));
        world.Tiles.SetTile(0, 0, TileTypeConst.Mud, 0);
        Frames();

        List<string> heard = [];
        var builder = world.World.GetSystem<WorldInitTileSystem>();
        builder.onProgressChange += progress => heard.Add($"{progress}");
        builder.onCompleted += () => heard.Add("done");
        builder.InitWorld();
        Assert.Equal(Entity.None, world.Tiles.GetTileEntityByPos(1, 2));
        Frames(5);

        Assert.Equal(["0", "1", "done"], heard);
        Assert.False(world.Entities.Exists(oldCell) || world.World.GetSystem<SimulationGroup>().Enabled);
        Assert.False(world.Entities.Exists(picture));
        Assert.Equal(new TilePosComponent(1, 2), world.Entities.Get<TilePosComponent>(world.Tiles.GetTileEntityByIndex(42)));
        Assert.All(world.Grid.Box(0, 0, 32, 40), cell => Assert.True(cell.IsEmpty));
    }

    [Fact]
    public void AnotherWorldsManagerStandsInOnlyWhileItIsPushed()
    {
        using var game = new TileWorld();
        using var editorWorld = new World();
        var own = game.Tiles;
        var editors = new TileManager();
        var cells = TileGrid.CreateCells(editorWorld.Entities, 10, 10);
        editors.AttachExternalGrid(editorWorld, 10, 10, cells);
        Assert.Throws<ArgumentException>(() => editors.AttachExternalGrid(editorWorld, 10, 11, cells));

        using (TileManager.PushScopedInstance(editors)) Assert.Equal(100, TileManager.Instance.Grid.Count);
        Assert.Same(own, TileManager.Instance);
    }

    [Theory]
    [InlineData(149, 100, Hell)]
    [InlineData(279, 100, UnderGround)]
    [InlineData(280, 100, Coast)]
    [InlineData(299, 1000, UnderGround)]
    [InlineData(300, 1000, InSideSnowMountain)]
    [InlineData(400, 1000, SnowMountain)]
    [InlineData(450, 606, SkyIsland)]
    [InlineData(450, 607, Savanna)]
    [InlineData(450, 1919, Jungle)]
    [InlineData(350, 2600, UnderGround)]
    public void Biomes(int i, int j, BiomeType expected)
    {
        ushort[] ground = [.. Enumerable.Range(0, 3000).Select(column => (ushort)(column == 1000 ? 400 : 300))];
        Assert.Equal(expected, BiomeManager.GetBiomeType(i, j, ground));
    }

    [Fact]
    public void EveryCellOfALargeTileNamesTheMiddleOfTheWhole()
    {
        using var world = new TileWorld();
        var cells = Footprint.Of(world.Put(10, 20, Bed)).Cells.ToList();
        var middle = new Vector2(cells.Min(cell => cell.J) + cells.Max(cell => cell.J) + 1,
            cells.Min(cell => cell.I) + cells.Max(cell => cell.I) + 1) / 2;

        Assert.True(cells.Count > 1);
        Assert.All(cells, cell => Assert.Equal((true, middle), (world.Tiles.LineInteractive(cell.Entity, out var at), at)));
        Assert.Equal((false, -Vector2.One), (world.Tiles.LineInteractive(Entity.None, out var nowhere), nowhere));
    }
}
