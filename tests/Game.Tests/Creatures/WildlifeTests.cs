using Engine.Entities;
using Engine.Graphics;
using Thornveil.WorldGeneration;
using ThornveilCreatureComponent;
using ThornveilCreatureSystem;
using ThornveilTileComponent;
using ThornveilUnitComponent;
using ThornveilWorldSystem;
using static Thornveil.CreatureIDConst;

namespace Thornveil.Tests;

/// <summary>On a long flat floor, which lies in hell like all of a world this low.</summary>
public sealed class WildlifeTests() : CreatureStage(width: 256)
{
    const int Saddle = 55000001;
    const short NewKind = 60;

    List<Entity> Wild => Entities.Query().All<NatureCreatureComponent>().ToList();

    /// <summary>Long frames, for only the clocks matter here.</summary>
    void Seconds(int seconds, Action? each = null)
    {
        for (int frame = 0; frame < seconds * 10; frame++)
        {
            World.Update(0.1f);
            each?.Invoke();
        }
    }

    void LetWildlifeCome()
    {
        Entities.Add<UnitInvincibleComponent>(AddPlayer(128));
        Frames(60);
        World.GetSystem<NatureCreateAnalysisSystem>().Enabled = true;
    }

    [Fact]
    public void CreaturesOfTheLandAppearOffTheScreenAndKeepToTheirCaps()
    {
        LetWildlifeCome();
        var table = ConfigManager.Instance.NatureCreateDataMap;
        var known = new HashSet<Entity>();
        Seconds(200, () =>
        {
            foreach (var newcomer in Wild.Where(known.Add))
            {
                var row = table[Entities.UnitIndex(newcomer)];
                float x = Camera.Main!.WorldToScreen(Entities.Get<Position>(newcomer).XY).X;
                Assert.True(x < 0 || x > Screen.Size.X, $"{row.Id} appeared on the screen");
                Assert.True(row.CanSpawnInBiome((int)BiomeType.Hell + 1));
                Assert.InRange(Wild.Count(other => Entities.UnitIndex(other) == row.Id), 1, row.MaxCreateNum);
            }
        });
        Assert.Equal(table[SLIME_FIRE].MaxCreateNum, Wild.Count(creature => Entities.UnitIndex(creature) == SLIME_FIRE));
    }

    /// <summary>Just beside one player's view may be the middle of another's.</summary>
    [Fact]
    public void NoneAppearsBeforeAFriend()
    {
        var friend = new Vector2(150, Floor);
        Born(Units.CreateRemotePlayer(10001, friend, Units.BuildLocalPlayerModelSpawnInfo()));
        LetWildlifeCome();
        var hisView = Rect.FromCenter(friend, Camera.Main!.ScreenToWorld(Screen.Size) - Camera.Main.ScreenToWorld(default));
        var known = new HashSet<Entity>();
        Seconds(200, () =>
        {
            foreach (var newcomer in Wild.Where(known.Add))
            {
                var place = Entities.Get<Position>(newcomer).XY;
                Assert.False(hisView.Contains(place), $"One appeared at {place}.");
                Entities.Add<UnitDestroyComponent>(newcomer);
            }
        });
        Assert.True(known.Count >= 20, $"Only {known.Count} appeared.");
    }

    [Fact]
    public void OnlyFishAppearInLiquid()
    {
        foreach (var cell in Grid.Box(Floor, 0, 3, Grid.Width)) cell.WriteLiquids(0, byte.MaxValue);
        LetWildlifeCome();
        var known = new HashSet<Entity>();
        Seconds(120, () =>
        {
            foreach (var newcomer in Wild.Where(known.Add))
            {
                bool isInLava = Grid.At(Entities.Get<Position>(newcomer).XY).Lava > 0;
                Assert.Equal(Entities.Has<CreatureMoveTypeSwimComponent>(newcomer), isInLava);
            }
        });
        Assert.NotEmpty(known);
    }

    [Fact]
    public void NoneComesWhileTheGuardianIsFought()
    {
        LetWildlifeCome();
        var fight = Entities.Create(new FortressEncounterComponent { active = true });
        Seconds(30);
        Assert.Empty(Wild);

        Entities.Destroy(fight);
        Seconds(30);
        Assert.NotEmpty(Wild);
    }

    [Fact]
    public void TorchesKeepThemOffAlsoBeyondTheDrawnCells()
    {
        for (int j = 0; j < Grid.Width; j += 4) Put(Grid[Floor, j], Torch);
        LetWildlifeCome();
        Seconds(60, () => Assert.DoesNotContain(Wild, Entities.Has<CreatureMoveTypeNormalComponent>));
    }

    /// <summary>What hunts players may lie in wait there.</summary>
    [Fact]
    public void NoGrazerIsBornInAPitThatItCannotLeave()
    {
        const int Deep = 6;
        Draw([.. Enumerable.Repeat(string.Concat(Enumerable.Repeat("#     ", 40)), Deep)]);
        LetWildlifeCome();
        Seconds(60, () => Assert.DoesNotContain(Wild, IsGrazer));

        bool IsGrazer(Entity creature) => Entities.Has<CreatureMoveTypeNormalComponent>(creature)
            && ConfigManager.Instance.CreatureDataMap[Entities.UnitIndex(creature)].DefaultThreats.Count == 0;
    }

    /// <summary>Most walk out of it, but a chest that lies in wait stays.</summary>
    [Fact]
    public void NobodyIsBornHalfInAWall()
    {
        Draw([.. Enumerable.Repeat(string.Concat(Enumerable.Repeat("#  ", 80)), 4)]);
        LetWildlifeCome();
        var known = new HashSet<Entity>();
        Seconds(60, () => Assert.All(Wild.Where(known.Add), newcomer =>
            Assert.False(Grid.At(Entities.UnitBox(newcomer).Min + new Vector2(0.1f)).IsFullBlock)));
        Assert.NotEmpty(known);
    }

    /// <summary>White and brown ones share a cap, so one with a saddle would keep both away.</summary>
    [Theory]
    [InlineData(ALPACA, BROWNALPACA), InlineData(ICE_ALPACA, ICE_ALPACA), InlineData(LAVA_ALPACA, LAVA_ALPACA)]
    [InlineData(STONE_ALPACA, STONE_ALPACA), InlineData(FLY_ALPACA, FLY_ALPACA)]
    public void ASaddledOneMakesWayForTheNextWildOne(int saddled, int wild)
    {
        var spawning = World.GetSystem<NatureCreateAnalysisSystem>();
        var mount = Add(saddled, new(20, Floor), CreateType.NatureCreate);
        Assert.Equal(1, spawning.getTargetCreatureExistNum(wild));

        CreatureContainerUtil.EnsureSaddle(mount.Entity, Saddle);
        Add(saddled, new(30, Floor), CreateType.NatureCreate, CreatureBlob.Write(hp: 5, saddleId: Saddle));
        Add(saddled, new(40, Floor), CreateType.NatureCreate, UnitManager.GetCreatureStatueCreateInfo(2, faceLeft: true));
        Assert.Equal(0, spawning.getTargetCreatureExistNum(wild));
    }

    [Fact]
    public void AKindThatIsNewToTheGameIsCounted()
    {
        var newcomer = Add(BOAR, new(20, Floor), CreateType.NatureCreate);
        newcomer.Get<UnitKindComponent>() = new(NewKind);
        Assert.Equal(1, World.GetSystem<NatureCreateAnalysisSystem>().getTargetCreatureExistNum(UnitType.CREATURE + NewKind));
    }

    [Fact]
    public void BeesDoNotHatchInANicheThatTheirHiveShuts()
    {
        AddPlayer(30);
        var hive = Grid.At(Draw("###", "# H")['H']);
        hive.Write(TileTypeConst.BeehiveBlock, 1);
        hive.Initialize();
        hive.Add(new TileExtraDataComponent(
            new TileNestMemberData { creatureId = BEE, createNum = 1, createMaxNum = 1 }.InCode()));
        hive.Add(new TileNestMemberComponent(openCreate: true));
        var bees = Entities.Query().All<CreatureNestTileComponent, Position>();
        FramesUntil(() => !bees.IsEmpty, 10);
        Assert.True(Entities.Get<Position>(bees.ToList().Single()).XY.X > hive.J + 1);
    }

    /// <summary>A minute after they were last seen, and the hurt ones after a day.</summary>
    [Fact]
    public void OnlyTheUnseenAndUnkeptVanish()
    {
        Draw([.. Enumerable.Repeat(new string(' ', 30) + "#" + new string(' ', 60) + "#", 6)]);
        AddPlayer(20);
        Creature Wild(float x) => Add(ALPACA, new(x, Floor), CreateType.NatureCreate);
        Creature seen = Wild(25), unseen = Wild(110), hurt = Wild(110), kept = Wild(110), tame = Add(ALPACA, 110);
        Creature seenByAGuest = Wild(200);
        Born(Units.CreateRemotePlayer(10001, new(200, Floor), Units.BuildLocalPlayerModelSpawnInfo()));
        kept.Add<CreatureMarkedForeverComponent>();
        foreach (var victim in new[] { seen, seenByAGuest, hurt, kept, tame }) victim.Vitals.hp--;

        Seconds(58);
        Assert.True(Entities.Exists(unseen.Entity));
        Seconds(4);
        Assert.False(Entities.Exists(unseen.Entity));
        Assert.True(Entities.Exists(hurt.Entity));

        World.GetSystem<WorldTimeSystem>().WorldTime += WorldTimeSystem.SecondsADay - 70;
        Seconds(4);
        Assert.True(Entities.Exists(hurt.Entity));
        Seconds(8);
        Assert.False(Entities.Exists(hurt.Entity));
        Assert.All([seen, seenByAGuest, kept, tame], creature => Assert.True(Entities.Exists(creature.Entity)));
    }

    /// <summary>It sleeps while nobody is near, and sinks.</summary>
    [Fact]
    public void AMountThatWaitsInAPondIsWellWhenItsOwnerComesBack()
    {
        Draw([.. Enumerable.Repeat("#~~~~~~~~#", 6)]);
        AddPlayer(200);
        var mount = Add(ALPACA, 5);
        CreatureContainerUtil.EnsureSaddle(mount.Entity, Saddle);
        Seconds(100);
        Entities.PlaceUnit(Player, new(30, Floor));
        Seconds(5);
        Assert.Equal(mount.Row.Hp, mount.Vitals.hp);
    }

    /// <summary>Or the next land would have none.</summary>
    [Theory, InlineData(SLIME), InlineData(SLIME_FIRE)]
    public void AHurtSlimeInALandFarBehindDoesNotWaitForADay(int slime)
    {
        AddPlayer(20);
        var hurt = Add(slime, new(200, Floor), CreateType.NatureCreate);
        hurt.Vitals.hp--;
        Seconds(64);
        Assert.False(Entities.Exists(hurt.Entity));
    }
}

public sealed class WildHoursTests() : CreatureStage(height: 200)
{
    const int Beach = 170;
    const byte Easy = 1, Hard = 3;

    /// <summary>
    /// The beach has ostriches by day and skeletons from the first midnight; ghouls come only on later days. An easy world
    /// is spared the ostriches too at first.
    /// </summary>
    [Theory]
    [InlineData(Hard, 0, 12, OSTRICH, GHOUL), InlineData(Easy, 0, 12, HERMITCRAB, OSTRICH)]
    [InlineData(Easy, 0, 22, SLIME, SKELETON)]
    [InlineData(Easy, 1, 1, SKELETON, OSTRICH), InlineData(Easy, 1, 1, SKELETON, GHOUL)]
    [InlineData(Easy, 20, 12, OSTRICH, SKELETON), InlineData(Easy, 20, 22, GHOUL, OSTRICH)]
    public void HourAndDayDecideWhoComes(byte difficulty, int day, float hour, int comes, int staysAway)
    {
        LetWildlifeCome(difficulty);
        var met = new HashSet<int>();
        for (int tick = 0; tick < 100; tick++)
        {
            World.GetSystem<WorldTimeSystem>().WorldTime = (24 * day + hour) * WorldTimeSystem.SecondsAnHour;
            World.Update(3.1f);
            foreach (var wild in Entities.Query().All<NatureCreatureComponent>().ToList())
            {
                met.Add(Entities.UnitIndex(wild));
                Entities.Add<UnitDestroyComponent>(wild);
            }
        }

        Assert.Contains(comes, met);
        Assert.DoesNotContain(staysAway, met);
    }

    [Theory]
    [InlineData(Easy), InlineData(Hard)]
    public void DifficultyDecidesHowManySlimesLiveAtOnce(byte difficulty)
    {
        LetWildlifeCome(difficulty);
        int most = 0;
        for (int tick = 0; tick < 100; tick++)
        {
            World.Update(3.1f);
            most = Math.Max(most, World.GetSystem<NatureCreateAnalysisSystem>().getTargetCreatureExistNum(SLIME));
        }

        var row = ConfigManager.Instance.NatureCreateDataMap[SLIME];
        Assert.Equal(difficulty == Easy ? row.MaxCreateNumWhenEasy : row.MaxCreateNum, most);
    }

    /// <summary>Its lowest rows lie below the ground row, as caves do.</summary>
    [Fact]
    public void AHollowUnderTheOpenSkyHasTheWildlifeOfTheSurface()
    {
        const int FirstRowOfTheCoast = Beach + 4;
        foreach (var cell in Grid.Box(0, 0, Beach, Grid.Width)) Put(cell, Stone);
        Array.Fill<ushort>(TileManager.groundHeightArray, FirstRowOfTheCoast + 20);
        LetWildlifeCome(Easy);
        World.GetSystem<WorldTimeSystem>().WorldTime = 12 * WorldTimeSystem.SecondsAnHour;
        for (int tick = 0; tick < 100; tick++) World.Update(3.1f);
        var met = Entities.Query().All<NatureCreatureComponent>().ToList().Select(Entities.UnitIndex).Distinct();
        Assert.Equal([SLIME, HERMITCRAB], met.Order());
    }

    void LetWildlifeCome(byte difficulty)
    {
        foreach (var cell in Grid.Box(Beach - 1, 0, 1, Grid.Width)) Put(cell, Stone);
        CurrentWorld.Instance.WorldInfo = CurrentWorld.Instance.WorldInfo with { difficult = difficulty };
        Entities.Add<UnitInvincibleComponent>(AddPlayer(new Vector2(48, Beach)));
        Frames(60);
        World.GetSystem<NatureCreateAnalysisSystem>().Enabled = true;
    }

    /// <summary>Its flight may carry it over the border for a moment, but it finds its way back.</summary>
    [Fact]
    public void ABatDoesNotRoamOutOfItsCaves()
    {
        const int Minutes = 5, CaveFloor = 153, FirstRowOfTheCoast = 170;
        Array.Fill<ushort>(TileManager.groundHeightArray, FirstRowOfTheCoast + 20);
        foreach (var cell in Grid.Box(CaveFloor - 1, 0, 1, Grid.Width)) Put(cell, Stone);
        World.GetSystem<WorldTimeSystem>().WorldTime = 20 * WorldTimeSystem.SecondsAnHour;
        AddPlayer(new Vector2(48, CaveFloor));
        var bat = Add(BAT, new Vector2(44, CaveFloor + 1), CreateType.NatureCreate);
        bat.Add<CreatureMarkedForeverComponent>();
        int secondsOutside = 0;
        for (int second = 0; second < Minutes * 60; second++)
        {
            Frames(60);
            secondsOutside += bat.Place.Y > FirstRowOfTheCoast + 1 ? 1 : 0;
        }

        Assert.InRange(secondsOutside, 0, Minutes);
    }

    /// <summary>A pond lies as deep as the caves, and seems like home to what flies in them.</summary>
    [Theory, InlineData(GHOST), InlineData(WRAITH), InlineData(BAT)]
    public void WhatFliesLeavesAPondAndStaysOutOfIt(int species)
    {
        const int Shore = 178, FirstRowOfTheCoast = Shore - 20, Left = 20, Width = 8, Depth = 4, Seconds = 120;
        Array.Fill<ushort>(TileManager.groundHeightArray, Shore);
        TileManager.groundHeightArray.AsSpan(Left, Width).Fill(Shore + Shore - FirstRowOfTheCoast);
        foreach (var cell in Grid.Box(Shore - Depth - 1, 0, Depth + 1, Grid.Width)) Put(cell, Stone);
        foreach (var cell in Grid.Box(Shore - Depth, Left, Depth, Width))
        {
            Put(cell, 0);
            cell.WriteLiquids(byte.MaxValue, 0);
        }
        World.GetSystem<WorldTimeSystem>().WorldTime = 20 * WorldTimeSystem.SecondsAnHour;
        AddPlayer(new Vector2(Left + 25, Shore));
        var flyer = Add(species, new Vector2(Left + Width / 2, Shore - 2), CreateType.NatureCreate);

        int secondsInIt = 0;
        for (int second = 0; second < Seconds; second++)
        {
            Frames(60);
            secondsInIt += flyer.TouchesLiquid ? 1 : 0;
        }

        Assert.InRange(secondsInIt, 0, Seconds / 6);
    }
}

public sealed class HomesTests : WorldFixture
{
    const byte Inhabited = 1;

    [Fact]
    public void AfterALoadANestCountsOnlyTheCreaturesThatCameBack()
    {
        Frames(2);
        var hive = Grid.At(Entities.Get<Position>(Player).XY).Offset(6, 0);
        foreach (var cell in Grid.Box(hive.I - 1, hive.J - 1, 3, 3)) cell.Write(TileTypeConst.BeehiveBlock, 0);
        hive.Write(TileTypeConst.BeehiveBlock, Inhabited);
        hive.Initialize();
        hive.Add(new TileExtraDataComponent(
            new TileNestMemberData { creatureId = BEE, creatureNum = 3, createNum = 3, createMaxNum = 5 }.InCode()));
        hive.Add(new TileNestMemberComponent(openCreate: true));
        Frames(10);
        Assert.Equal((2, 5), Census());
        Assert.All(Entities.Query().All<CreatureNestTileComponent>().ToList(),
            bee => Assert.False(Grid.At(Entities.UnitBox(bee).Center).IsFullBlock));

        Save();
        Reenter();
        Frames(10);
        Assert.Equal((2, 2), Census());

        (int Living, int Counted) Census() => (
            Entities.Query().All<CreatureNestTileComponent>().Count,
            new TileNestMemberData(Grid[hive.I, hive.J].ExtraData).creatureNum);
    }

    [Fact]
    public void AfterALoadAFarDwellerWaitsUntilSomebodyComes()
    {
        var here = Entities.Get<Position>(Player).XY;
        var home = new Vector2(here.X > 160 ? 40 : 280, 450);
        Units.MarkMapEntityPersistent(Units.CreateLocalCreature(home, CreatureBlob.Write(7), BAT - UnitType.CREATURE));
        Save();
        for (int load = 0; load < 2; load++)
        {
            Reenter();
            Frames(30);
            Assert.Empty(Bats());
            Save();
        }

        var waiting = WorldBuildingEntitySpawnCoordinator.PendingCreatures.Single(one => one is { typeId: BAT, y: > 440 });
        Entities.PlaceUnit(Player, new(waiting.x + 20, waiting.y));
        FramesUntil(() => Bats().Any(), 30);

        IEnumerable<Entity> Bats() => Entities.Query().All<BatUnitComponent>().ToList()
            .Where(bat => Entities.Get<Position>(bat).XY.Y > 440);
    }
}
