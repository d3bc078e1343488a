using System.Runtime.InteropServices;
using Engine.Graphics;
using Engine.Storage;
using Thornveil.WorldGeneration;
using ThornveilWorldSystem;

namespace Thornveil.Tests;

public class WorldGeneratorTests
{
    /// <summary>Players share seeds. These sums change only when a seed comes to mean another landscape.</summary>
    [Theory]
    [InlineData(1u, 3119057083)]
    [InlineData(123456u, 2729326704)]
    public void ASeedKeepsItsTerrainCavesAndOres(uint seed, uint checksum)
    {
        using var game = new GameFixture(512, 2560);
        var generator = Begin(seed);
        while (generator.LoadingStep != LoadingStepType.MineArea) generator.RunBatch();
        Assert.Equal(checksum, CellChecksum());
    }

    [Fact]
    public void AWorldMadeOverManyFramesIsTheOneMadeAtOnceDownToTheLoot()
    {
        (uint Cells, uint Extras) atOnce;
        using (new GameFixture(512, 2560))
        {
            Begin(seed: 5).Finish();
            atOnce = (CellChecksum(), ExtraChecksum());
        }

        using var game = new GameFixture(512, 2560);
        Chance.Shared.NextUInt();
        var system = game.World.GetSystem<WorldGenerateTileSystem>();
        var progress = new List<float>();
        var endings = new List<(uint, uint)>();
        system.ScriptedBatchesAFrame = 1;
        system.onProgressChange += progress.Add;
        system.onCompleted += () => endings.Add((CellChecksum(), ExtraChecksum()));

        TileManager.Instance.BuildGrid();
        WorldCtrl.Instance.WorldInfo = new() { seed = 5 };
        game.World.GetSystem<TileInitializationSystemGroup>().Enabled = true;
        system.GenWorld();
        FramesUntil(() => endings.Count > 0, maxFrames: 5000);
        Frames(3);

        Assert.Equal([atOnce], endings);
        Assert.Equal(progress.Order(), progress);
        Assert.Equal((0, 1), (progress[0], progress[^1]));
        Assert.Equal(new Vector2(system.BirthPointJ, system.BirthPointI), CurrentWorld.Instance.GetLocalPlayerBirthPos());
    }

    [Fact]
    public void ASeedGivesTheSameGroundAfterAnotherWorldWasPlayedAndNoCameraDrawsUntilItStands()
    {
        using var game = new GameFixture(512, 700);
        ushort[] first = GroundOf("甲", seed: 3);
        Assert.NotEqual(first, GroundOf("乙", seed: 4));
        Assert.Equal(first, GroundOf("丙", seed: 3));

        static ushort[] GroundOf(string name, uint seed)
        {
            QuickStart.NewWorld(name, seed);
            FramesUntil(() => Screen.IsCovered);
            FramesUntil(() => QuickStart.IsPlaying, maxFrames: 5000);
            Assert.False(Screen.IsCovered);

            ushort[] ground = [.. TileManager.groundHeightArray];
            Facade.Instance.SendCommand(CtrlName.WorldCtrl, WorldCtrl.DESTROY_WORLD);
            FramesUntil(() => Facade.Instance.HasProxies);
            return ground;
        }
    }

    /// <summary>Four worlds in a row, and the four that a player gets by typing their seeds at the title.</summary>
    [Fact]
    public void BehindEachGateLiesTheNewWorldOfAnotherSeed()
    {
        using var game = new WorldFixture(512, 2560, seed: 5);
        var chain = new List<(uint Seed, string Sites, ushort[] Ground)> { Land() };
        while (chain.Count < 4)
        {
            Facade.Instance.SendCommand(CtrlName.WorldCtrl, WorldCtrl.CHANGE_WORLD);
            FramesUntil(() => !QuickStart.IsPlaying);
            WorldFixture.UntilPlaying();
            chain.Add(Land());
        }
        game.Save();
        Assert.Equal(chain[^1].Seed, ThornveilLoadSystem.LoadWorldSav(WorldFixture.WorldName).seed);
        Assert.Distinct(chain.Select(land => land.Seed));

        foreach (var (seed, sites, ground) in chain)
        {
            game.Relaunch();
            QuickStart.NewWorld($"{seed}", seed);
            WorldFixture.UntilPlaying();
            Assert.Equal((seed, sites), (Land().Seed, Land().Sites));
            Assert.Equal(ground, Land().Ground);
        }

        (uint Seed, string Sites, ushort[] Ground) Land()
        {
            var generator = game.World.GetSystem<WorldGenerateTileSystem>();
            var sites = generator.Structures.Select(place => $"{place.resourcePath} {place.originI} {place.originJ}");
            return (WorldCtrl.Instance.WorldInfo.seed, string.Join('\n', sites), [.. TileManager.groundHeightArray]);
        }
    }

    [Theory]
    [InlineData(32, 32)]
    [InlineData(128, 700)]
    [InlineData(600, 2700)]
    public void GridsOfOtherSizesGetAWorldToo(short height, short width)
    {
        using var game = new GameFixture(height, width);
        var generator = Begin(seed: 3);
        generator.Finish();
        Assert.Equal(TileStateConst.Stone_of_Recall, Grid[generator.World.BirthPointI, generator.World.BirthPointJ].State);
        Assert.DoesNotContain(game.Complaints, complaint => complaint.Contains("异常"));
    }

    [Fact]
    public void AGuestGetsAnEmptyWorldWithTheBirthPointInItsMiddle()
    {
        using var game = new GameFixture(64, 96);
        TileManager.Instance.BuildGrid();
        game.World.GetSystem<WorldGenerateTileSystem>().PrepareNetworkClientEmptyWorldFromHostRelay();
        Assert.Equal(new Vector2(48, 32), CurrentWorld.Instance.GetLocalPlayerBirthPos());
        Assert.All(TileManager.groundHeightArray, row => Assert.Equal(63, row));
    }

    [Fact]
    public void TheSkyIslandIsRaisedIntoARunningWorldWithTurfCavesOreAndWholePlantsButNoWalls()
    {
        using var game = new GameFixture(512, 640);
        game.EnterEmptyWorld();
        Grid[450, 300].WriteWall(WallTypeConst.Wood);
        game.World.GetSystem<WorldGenerateTileSystem>().GenSkyIslands();
        Frames(5);
        var island = Grid.Box(400, 266, 80, 341).ToList();

        Assert.Equal(341, island.Count(cell =>
            cell is { Type: TileTypeConst.MudIce, State: TileStateConst.MUD_ICE_TURF, I: >= 472 and <= 476 }));
        Assert.Contains(island, cell => cell.IsEmpty && cell.I < 460);
        Assert.Contains(island, cell => cell.Type == TileTypeConst.OreBlock);
        Assert.InRange(island.Count(cell => cell.Type == TileTypeConst.Tree && cell.Root == cell), 60, 130);
        Assert.DoesNotContain(island, cell => cell.Data.IsCrossTile && !CrossTileLinks.IsWhole(cell.Root));
        Assert.DoesNotContain(island, cell => cell.HasWall);
    }

    static WorldGenerator Begin(uint seed)
    {
        TileManager.Instance.BuildGrid();
        return new(Grid, seed);
    }

    static uint CellChecksum() =>
        Crc32.Of([.. Bytes(Grid.Types), .. Bytes(Grid.States), .. Bytes(Grid.WallTypes), .. Bytes(Grid.Water)]);

    static uint ExtraChecksum() =>
        Crc32.Of([.. Grid.Box(0, 0, Grid.Height, Grid.Width).SelectMany(cell => cell.OwnExtraData ?? [])]);

    static ReadOnlySpan<byte> Bytes<T>(ReadOnlySpan<T> column) where T : struct => MemoryMarshal.AsBytes(column);
}
