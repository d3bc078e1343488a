using Engine.Entities;
using Thornveil.WorldGeneration;
using ThornveilCreatureComponent;
using ThornveilPlayerSystem;
using ThornveilTileComponent;
using ThornveilUnitComponent;
using ThornveilWorldSystem;
using static Thornveil.SaveConst;

namespace Thornveil.Tests;

public class SaveRoundTripTests
{
    static string Folder => ArchiveFolder.OfWorld(WorldFixture.WorldName);

    [Fact]
    public void TheCharacterAndTheWeatherCanBeSavedWithoutTheCells()
    {
        using var game = new WorldFixture();
        game.Save();
        string weather = Path.Combine(Folder, weatherSavName);
        File.Delete(weather);
        Bag.PickItem(Apple, 7);
        int apples = Bag.GetItemCount(Apple);
        Grid[500, 10].Write(TileTypeConst.Stone, 0);

        Assert.True(game.Saves.SavePlayer() && ThornveilSaveSystem.SaveWeatherSav(WorldFixture.WorldName));
        Assert.Equal(WeatherSaveCodec.Encode(WeatherApi.CaptureSnapshot()), File.ReadAllBytes(weather));
        game.Reenter();
        Assert.Equal((apples, true), (Bag.GetItemCount(Apple), Grid[500, 10].IsEmpty));
    }

    [Fact]
    public void AGeneratedWorldIsSavedLoadedAndSavedAgainToTheSameBytes()
    {
        using var game = new WorldFixture(WorldSize.Standard.Height, WorldSize.Standard.Width);
        game.StandStill();

        // A new world is bare or fully overgrown; half-grown turf has a tag of its own that must come back.
        Grid[500, 10].Write(TileTypeConst.Mud, TurfGrowthRules.StateTurf);
        Grid[500, 10].Initialize();
        new Random(1).NextBytes(System.Runtime.InteropServices.MemoryMarshal.AsBytes(MiniMapSystem.oldWorldColorArray.AsSpan()));
        Grid[1, 1].Write(TileTypeConst.Mud, TurfGrowthRules.StateTurf);
        int waiting = WorldBuildingEntitySpawnCoordinator.PendingCreatures.Count;
        game.Save();
        var first = ReadCellFiles();
        var marks = CountMarks(game.Entities);

        LoadAndStandStill(game);
        Assert.Equal(marks, CountMarks(game.Entities));
        Assert.True(Grid[1, 1].Has<TurfLazyComponent>());
        Assert.InRange(waiting, 1, WorldBuildingEntitySpawnCoordinator.PendingCreatures.Count);
        WorldEntryWarmupGate.End();
        game.Save();
        Assert.False(Directory.Exists(SaveDamage.Folder));

        Assert.All(ReadCellFiles(), file => Assert.True(first[file.Key].SequenceEqual(file.Value), $"{file.Key} differs"));
        Assert.Equal((2560 * 512 * 8, 0, 4),
            (first[blockSavName].Length, first[fixSavName].Length, first[fixExtraSavName].Length));
        Assert.All([extraSavName, rootSavName, shapeSavName], name => Assert.Contains(first[name], value => value != 0));
    }

    [Fact]
    public void AWholeWorldsLostIndexRootsAndGroundLineAreWorkedOutAgain()
    {
        using var game = new WorldFixture(WorldSize.Standard.Height, WorldSize.Standard.Width);
        game.StandStill();
        game.Save();
        var first = ReadCellFiles();
        ushort[] ground = [.. TileManager.groundHeightArray];
        foreach (string name in (string[])[extraILSavName, rootSavName, groundHeightSavName])
            File.Delete(Path.Combine(Folder, name));

        LoadAndStandStill(game);
        WorldEntryWarmupGate.End();
        game.Save();
        Assert.All([extraSavName, rootSavName], name => Assert.True(first[name].SequenceEqual(ReadCellFiles()[name])));

        // Ponds, buildings and huge trees blur the line.
        int[] errors = [.. ground.Zip(TileManager.groundHeightArray, (then, now) => Math.Abs(then - now)).Order()];
        Assert.InRange(errors[errors.Length / 2], 0, 1);
        Assert.InRange(errors[errors.Length * 95 / 100], 0, 25);
    }

    [Theory]
    [InlineData(false), InlineData(true)]
    public void WhatAPlayerHasPlacedIsStillKnownAsHisUnlessTheSaveIsAnOlderOne(bool isOlder)
    {
        using var game = new WorldFixture();
        int stone = ConfigManager.GetTileIdByTypeAndState(TileTypeConst.Stone, 0), row = Grid.Height - 5;
        TileManager.Instance.PlaceTile(row, 10, stone, force: true);
        TileManager.Instance.PlaceTile(row, 20, stone, force: true);
        Frames(5);
        game.Saves.SaveGame();

        // The save ends before these two have come through.
        TileManager.Instance.DigTile(row, 20);
        Frames();
        TileManager.Instance.PlaceTile(row, 30, stone, force: true);
        game.Saves.FinishNow();
        if (isOlder) File.Delete(Path.Combine(Folder, playerMadeSavName));

        LoadAndStandStill(game);
        var his = Grid.Box(0, 0, Grid.Height, Grid.Width).Where(cell => cell.Has<TileMadeByPlayerComponent>());
        Assert.Equal(isOlder ? [] : [10, 30], his.Select(cell => cell.J));
        Assert.False(Directory.Exists(SaveDamage.Folder));
    }

    [Fact]
    public void HolesDugBehindTheCursorAreAllThereAfterALoad()
    {
        using var game = new WorldFixture(width: 1280);
        var tiles = TileManager.Instance;
        var random = new Random(3);
        var holes = new List<int>();
        Assert.True(game.Saves.SaveGame());
        while (game.Saves.Cursor < Grid.Count / 2)
        {
            Frames();
            foreach (var cell in Enumerable.Range(0, 40).Select(_ => Grid[random.Next(game.Saves.Cursor)]))
                if (cell is { Type: TileTypeConst.Stone } && tiles.CanDigTile(cell.I, cell.J))
                {
                    tiles.DigTile(cell.I, cell.J);
                    holes.Add(cell.Index);
                }
        }
        FramesUntil(() => !game.Saves.IsSaving);

        byte[] blocks = File.ReadAllBytes(Path.Combine(Folder, blockSavName));
        Assert.True(holes.Count > 100);
        Assert.All(holes, hole => Assert.Equal(TileTypeConst.Stone, BlockRecord.Read(blocks.AsSpan(hole * 8)).Type));
        LoadAndStandStill(game);
        Assert.All(holes, hole => Assert.NotEqual(TileTypeConst.Stone, Grid[hole].Type));
    }

    [Fact]
    public void ChestsPlacedEmptiedAndRemovedDuringASaveAreAsTheyWereAtItsEnd()
    {
        using var game = new WorldFixture();
        var chest = ConfigManager.Instance.TileDataMap.Values
            .First(tile => tile is { Type: TileTypeConst.Chest, OccupationData.MaxJ: 1 });
        byte[] before = [1, 2, 3], after = [4, 5];
        foreach (int j in (int[])[10, 20]) Build(j, before);
        Assert.True(game.Saves.SaveGame());
        Frames();
        Assert.True(game.Saves.Cursor > Grid[12, 0].Index);

        TileManager.Instance.SetTileExtraData(10, 10, after);
        foreach (var cell in Footprint.Of(Grid[10, 20]).Cells.ToList()) TileManager.Instance.SetTile(cell.I, cell.J, 0, 0);
        Build(30, after);
        FramesUntil(() => !game.Saves.IsSaving);

        LoadAndStandStill(game);
        Assert.Equal([after, [], after], new[] { 10, 20, 30 }.Select(j => Grid[10, j + 1].ExtraData));
        Assert.Equal([chest.Id, 0, chest.Id], new[] { 10, 20, 30 }.Select(j => Grid[10, j].TileId));

        void Build(int j, byte[] contents)
        {
            foreach (var cell in Grid.Box(9, j - 1, 4, 5))
            {
                cell.WriteLiquids(0, 0);
                cell.Write(ConfigManager.GetTileTypeById(Brick), 0);
            }
            var footprint = new Footprint(Grid[10, j], chest);
            foreach (var cell in footprint.Cells) cell.Write(footprint.Tile.Type, footprint.Tile.State);
            footprint.Link();
            TileManager.Instance.SetTileExtraData(10, j, contents);
        }
    }

    [Fact]
    public void CharacterUnitsSpawnPointWeatherAndClockComeBack()
    {
        using var game = new WorldFixture();
        var units = UnitManager.Instance;
        var place = game.Entities.Get<Position>(Player).XY + new Vector2(12, 20);
        short kind = (short)UnitManager.GetUnitKind(ConfigManager.Instance.CreatureDataMap.Values.First().Id);
        units.MarkMapEntityPersistent(units.CreateLocalCreature(place, CreatureBlob.Write(hp: 3), kind));
        units.MarkMapEntityPersistent(units.CreateLocalItem(place, UnitManager.GetDropItemInfo(Brick, 17)));
        ItemProxy.Instance.SetItem(34, ItemProxy.CreateItem(Brick, 99));
        var magic = ConfigManager.Instance.MagicDataMap.Values.First();
        MagicProxy.Instance.Restore([new(magic.Kind, magic.Id, Charges: 2, RechargeTime: 5)]);
        game.Entities.Get<ThornveilPlayerComponent.PlayerInfomationComponent>(Player).hpMax = 777;
        CurrentWorld.Instance.SetLocalPlayerSpawnPointTiles(400, 9000);
        WeatherApi.ApplySaveSnapshot(
            new() { active = 1, profileId = WeatherProfileId.Thunderstorm, seed = 5, durationSeconds = 600 });
        game.World.GetSystem<WorldTimeSystem>().WorldTime = 5000;
        Frames(3);
        game.Save();

        LoadAndStandStill(game);
        Assert.Equal((Brick, 99), (ItemProxy.Instance.Items[34].ItemId, ItemProxy.Instance.Items[34].ItemCount));
        Assert.Equal([new(magic.Kind, magic.Id, 2, 5)], MagicProxy.Instance.Capture());
        Assert.Equal(777, game.World.GetSystem<PlayerDataSystem>().PlayerModel!.HPMax);
        Assert.Equal(new(319.5f, 400), CurrentWorld.Instance.GetLocalPlayerSpawnPointWorldPos());
        Assert.Equal((WeatherSource.SaveRestore, 5u), (WeatherApi.CaptureSnapshot().source, WeatherApi.CaptureSnapshot().seed));
        Assert.Equal(5000, game.World.GetSystem<WorldTimeSystem>().WorldTime, tolerance: 1f);

        game.World.GetSystem<SimulationGroup>().Enabled = true;
        WorldFixture.UntilPlaying();
        game.Entities.PlaceUnit(Player, place);
        Frames(20);
        var lasting = game.Entities.Query().All<MapEntityPersistentComponent>().ToList();
        Assert.Contains(lasting, unit => game.Entities.GetOrDefault<ItemUnitComponent>(unit) is { itemId: Brick, count: 17 });
        Assert.Contains(lasting, unit => game.Entities.GetOrDefault<CreatureInfomationComponent>(unit).hp == 3);
    }

    [Fact]
    public void ASpawnPointInTheLowestRowIsNotTakenForDamage()
    {
        using var game = new WorldFixture();
        CurrentWorld.Instance.SetLocalPlayerSpawnPointTiles(tileI: 0, tileJ: 8);
        game.Save();

        LoadAndStandStill(game);
        Assert.Equal(new(8.5f, 0), CurrentWorld.Instance.GetLocalPlayerSpawnPointWorldPos());
    }

    /// <summary>The layouts that stored worlds rely on, written out by hand.</summary>
    [Fact]
    public void RecordsHaveTheirStoredLayout()
    {
        var block = new byte[8];
        new BlockRecord(0x0102, 3, 0x0405, 6, 7, 8).Write(block);
        AssertBytes("0102 03 0405 06 07 08", block);
        AssertBytes("00000009 02 00000003 43CB0000 0140",
            WorldFiles.EncodeInfo(new() { seed = 9, difficult = 2, mapType = 3, worldTime = 300, worldGroundI = 320 })[..^4]);
        AssertBytes("0000000000000005 40400000 43CB0000", WorldFiles.EncodeSpawnPoints(new() { [5] = new(2, 300) }));
        var creature = new SavedCreature(new(1, 2), Kind: 44, Hp: 1.5f, IsPersistent: true)
        {
            Origin = CreateType.NatureCreate,
            Stable = (7, 8),
            SaddleId = 9,
        };
        AssertBytes("3FC00000 40400000 01 002C 3FE00000 FFFF FFFF 0007 0008 01 00000009 01",
            BytePackage.Encode(file => SavedCreature.Write(file, creature)));
        AssertBytes("3FC00000 40400000 0000 00000005 00000006 0000 00 00 00000000 01", BytePackage.Encode(file => SavedItem.Write(
            file, new(new(1, 2), Kind: 0, ItemBlob.Write(new(5, 6)), IsPersistent: true))));

        byte[] role =
            RoleFiles.EncodeRole(new() { characterName = "a", useTime = 4, hp = 1, hpMax = 2, mp = 0.5f, accessoryCount = 9 });
        AssertBytes("00000004 3FC00000 40400000 3F400000 00000000" + new string('0', 79) + "9", role[22..]);
        AssertBytes("57544852 0100 1000 28000000", WeatherSaveCodec.Encode(default)[..12]);
        AssertBytes("01 03 00 00 07000000",
            WeatherSaveCodec.Encode(new() { active = 1, profileId = WeatherProfileId.Thunderstorm, revision = 7 })[16..24]);

        static void AssertBytes(string hex, byte[] bytes) => Assert.Equal(hex.Replace(" ", ""), Convert.ToHexString(bytes));
    }

    /// <summary>Starts again and loads, but lets no rule run on what was loaded.</summary>
    static void LoadAndStandStill(WorldFixture game)
    {
        game.Relaunch();
        game.World.GetSystem<ThornveilLoadSystem>().onCompleted += () => game.World.GetSystem<SimulationGroup>().Enabled = false;
        QuickStart.EnterWorld(WorldFixture.WorldName);
        FramesUntil(() => WorldCtrl.Instance.IsWorldReady);
    }

    static Dictionary<string, byte[]> ReadCellFiles() =>
        CellBatch.Files.Select(file => file.Name).Concat([extraSavName, fixSavName, fixExtraSavName, groundHeightSavName])
            .ToDictionary(name => name, name => File.ReadAllBytes(Path.Combine(Folder, name)));

    /// <summary>What no file holds and the load must work out: without these nothing would grow, fall or be seen.</summary>
    static string CountMarks(EntityManager entities)
    {
        return $"{Count<TileInitedComponent>()} {Count<TilePartComponent>()} {Count<UpdateInterval>()} "
            + $"{Count<CanDropComponent>()} {Count<HaveGameObject>()} {Count<TileShapeComponent>()} {Count<HaveEcsObject>()}";

        string Count<T>() where T : struct, IComponent => $"{typeof(T).Name}={entities.Store<T>().Count}";
    }
}
