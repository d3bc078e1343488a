using Engine.Entities;
using Engine.Hosting;
using Engine.Physics;
using Thornveil.Network;
using ThornveilAudioSystem;
using ThornveilCreatureComponent;
using ThornveilFortressGuardianSystem;
using ThornveilPlayerComponent;
using ThornveilPlayerSystem;
using ThornveilTileComponent;
using ThornveilUnitComponent;
using static Thornveil.CreatureFigure;
using static ThornveilCreatureComponent.FortressGuardianState;

namespace Thornveil.Tests;

public sealed class GuardianTests : CreatureStage
{
    const float Home = 40;
    const int Planks = 110000, Snow = 110009, FortressBrick = 110017, FortressLedge = 100006;

    static readonly short Kind = KindOf(CreatureIDConst.FORTRESS_GUARDIAN);

    readonly Entity boss;

    public GuardianTests()
    {
        AddPlayer(Home + 3);
        boss = Born(Units.CreateLocalCreature(new(Home, Floor), default, Kind));
        Frames(2);
    }

    FortressGuardianSystem System => World.GetSystem<FortressGuardianSystem>();
    ref FortressGuardianComponent Guardian => ref Entities.Get<FortressGuardianComponent>(boss);
    float BossHp => Entities.Get<CreatureInfomationComponent>(boss).hp;
    uint BossId => Entities.Get<UnitIDComponent>(boss).id;
    ref CreatureSpineComponent Figure => ref Entities.Get<CreatureSpineComponent>(boss);
    float BossX => Entities.Get<Position>(boss).XY.X;

    [Theory]
    [InlineData(3, 1)]
    [InlineData(-8, -1)]
    public void ABlowHurtsOnceAndThrowsThePlayerAwayAndUp(float offset, int side)
    {
        BeginFight(playerAt: Home + offset);
        Entities.Get<PlayerInfomationComponent>(Player).hpMax = PlayerHp = 1000;
        AwaitHarmToPlayer(seconds: 2);
        var thrown = Entities.Get<Velocity>(Player).Linear;
        Assert.Equal((side, 1), (MathF.Sign(thrown.X), MathF.Sign(thrown.Y)));
        FramesUntil(() => Guardian.attackType == 0, 300);
        Assert.Equal(900, PlayerHp);
    }

    [Fact]
    public void ASplashStunsWithoutHarmAndBreaksOnlyWhatIsNotTheMountainsOrTheRuins()
    {
        int[] tiles = [Planks, Snow, Stone, Stone, FortressBrick];
        for (int n = 0; n < tiles.Length; n++) Put(Grid[Floor + 5, 45 + n], tiles[n]);
        Grid[Floor + 5, 47].Add<TileMadeByPlayerComponent>();
        BeginFight(playerAt: Home + 8);
        Entities.PlaceUnit(Player, new(Home + 12, Floor));
        FramesUntil(() => Entities.Get<PlayerTimerComponent>(Player).beStunTimer > 1, 120);
        Frames(4);
        Assert.Equal(100, PlayerHp);
        Assert.Equal([0, 0, 0, Stone, FortressBrick], Grid.Box(Floor + 5, 45, 1, tiles.Length).Select(cell => cell.TileId));
    }

    [Theory]
    [InlineData(-1)]
    [InlineData(1)]
    public void AWallThatAPlayerBuiltDoesNotHoldItUp(int side)
    {
        foreach (var cell in Grid.Box(Floor, (int)Home + 6 * side - 1, height: 8, width: 3)) Put(cell, Planks);
        BeginFight(playerAt: Home + 21 * side);
        FramesUntil(() => (BossX - Home) * side > 9, 240);
    }

    /// <summary>Stone grows moss, and sand falls.</summary>
    [Theory]
    [InlineData(Stone)]
    [InlineData(Sand)]
    public void NorDoesGroundThatHasChangedSinceHePlacedIt(int tileId)
    {
        var cell = Grid[Floor + 1, (int)Home + 8];
        Tiles.PlaceTile(cell.I, cell.J, tileId, force: true);
        Frames(4);
        FramesUntil(() => cell.TileId != tileId);
        BeginFight(playerAt: Home + 21);
        FramesUntil(() => BossX > Home + 9, 240);
    }

    /// <summary>At 30 frames a second it moves twice before it thinks again.</summary>
    [Theory]
    [InlineData(-1)]
    [InlineData(1)]
    public void NorDoesSlimeThrowItUpOrBack(int side)
    {
        foreach (var cell in Grid.Box(Floor, (int)Home + 8 * side, height: 5, width: 1)) Put(cell, ItemIDConst.ITEM_ID_Slime_Block);
        BeginFight(playerAt: Home + 21 * side);
        for (int frame = 0; frame < 60; frame++) App.Step(1.0 / 30);
        Assert.InRange((BossX - Home) * side, 9, 20);
        Assert.Equal(Floor, Entities.Get<Position>(boss).XY.Y);
    }

    /// <summary>It strikes while it is above the pit, and then goes on.</summary>
    [Fact]
    public void NorDoesAPitThatHeDug()
    {
        foreach (var cell in Grid.Box(Floor - 2, (int)Home + 5, height: 2, width: 10)) Put(cell, 0);
        BeginFight(playerAt: Home + 21);
        Entities.Get<PlayerInfomationComponent>(Player).hpMax = PlayerHp = 1000;
        FramesUntil(() => BossX > Home + 15, 10 * 60);
    }

    [Fact]
    public void ItFallsIntoThePaceOfWhoWalksAwayFromIt()
    {
        BeginFight(playerAt: Home + 15);
        Guardian.attackCooldown = 3;
        float start = BossX + 4;
        List<AnimationType> clips = [];
        for (float way = 0; way < 8; way += ConfigManager.Instance.PlayerData.WalkMaxVelocity / 60)
        {
            Entities.PlaceUnit(Player, new(start + way, Floor));
            Frames(1);
            if (clips.LastOrDefault() != Figure.loopAnima) clips.Add(Figure.loopAnima);
        }
        Assert.Equal([AnimationType.Idle, AnimationType.Walk], clips);
    }

    /// <summary>The hall ends at the arena's left edge, and a tile beyond the right one.</summary>
    [Theory]
    [InlineData(-1, 0.4f, 0)]
    [InlineData(1, 0.4f, 0)]
    [InlineData(1, -0.6f, 0)]   // in a niche
    [InlineData(-1, 6, 8)]
    [InlineData(1, 6, 8)]
    public void NoWallOfTheHallHidesItAndNoPlaceBesideOneIsSafe(int side, float fromWall, int height)
    {
        BeginFight(playerAt: Home + 10 * side);
        float wall = side < 0 ? Guardian.leftMost : Guardian.rightMost + 1;
        var place = new Vector2(wall - fromWall * side, Floor + height);
        if (height > 0)
            foreach (var cell in Grid.Box(Floor + height - 1, (int)place.X - 1, height: 1, width: 3)) Put(cell, FortressLedge);
        else Put(Grid[Floor, (int)place.X + side], Stone);   // a niche that he cannot be thrown out of
        Entities.PlaceUnit(boss, new(wall - 5 * side, Floor));
        Entities.PlaceUnit(Player, place);
        float nearest = 5;
        FramesUntil(() =>
        {
            nearest = MathF.Min(nearest, MathF.Abs(wall - BossX));
            return PlayerHp < 100;
        }, 10 * 60);
        Assert.InRange(nearest, 3.3f, 5);
    }

    [Fact]
    public void LeftAloneItGoesHomeWholeEvenIfRockBarsTheWay()
    {
        BeginFight(playerAt: 90);
        Entities.Get<CreatureInfomationComponent>(boss).hp = 4000;
        Frames(9 * 60);
        Assert.Equal(Phase1, Guardian.state);
        foreach (var cell in Grid.Box(Floor, 50, height: 12, width: 2)) Put(cell, Stone);
        FramesUntil(() => Guardian.state == Returning, 70);
        Assert.False(System.TryActivateLocalPlayer(BossId));
        FramesUntil(() => Guardian.state == Dormant, 20 * 60);
        Assert.Equal((Home, 5000), (BossX, BossHp));
    }

    [Fact]
    public void ALedgeOverItsHeadIsNoSafePlace()
    {
        foreach (var cell in Grid.Box(Floor + 5, (int)Home + 2, height: 1, width: 3)) Put(cell, Stone);
        BeginFight(playerAt: Home + 3.5f);
        Entities.PlaceUnit(Player, new(Home + 3.5f, Floor + 6));
        AwaitHarmToPlayer(seconds: 5);
    }

    [Fact]
    public void WhoIsCloseBehindItAtTheArenasEdgeHasNotLeft()
    {
        BeginFight(playerAt: Home + 20);
        Entities.PlaceUnit(boss, new(Guardian.rightMost, Floor));
        Entities.PlaceUnit(Player, new(Guardian.rightMost + 2, Floor));
        Entities.Get<CreatureInfomationComponent>(boss).hp = 2500;
        FramesUntil(() => Guardian.state == Phase2, 13 * 60);
    }

    [Fact]
    public void WhatItSpillsFromAChestWaitsForItsOwner()
    {
        var chest = Grid[Floor, 46];
        Put(chest, Chest);
        var contents = new TileChestData();
        contents.AddItem(IronIngot, 12, index: 0);
        Tiles.SetTileExtraData(chest.I, chest.J, contents.InCode());
        BeginFight(playerAt: Home + 8);
        FramesUntil(() => chest.IsEmpty, 120);
        Entities.PlaceUnit(Player, new(90, Floor));
        Frames(62 * 60);
        Assert.Equal([new(IronIngot, 12)], Piles());
    }

    [Fact]
    public void OnlyInItsPhasesCanItBeHurtAndADeathGivesOneBook()
    {
        Assert.Equal(5000, HealthAfterHit(100));
        BeginFight(playerAt: Home + 20);
        Assert.Equal(2500, HealthAfterHit(2500));
        Assert.Equal(Switching, Guardian.state);
        Assert.Equal(2500, HealthAfterHit(100));
        FramesUntil(() => Guardian.state == Phase2, 13 * 60);
        HealthAfterHit(9999);
        HealthAfterHit(9999);
        FramesUntil(() => Guardian.state == Dormant, 15 * 60);
        var book = Assert.Single(Piles());
        Assert.Equal((FortressGuardianConfig.PetrificationMagicId, "100%"),
            (book.boundMagicId, NormalUIItem.CountText(ItemProxy.CreateItem(book))));

        float HealthAfterHit(float damage)
        {
            Entities.GetList<UnitBeAttackBufferData>(boss).Add(new() { attackerEntity = Player, damage = damage });
            Frames(1);
            return BossHp;
        }
    }

    [Fact]
    public void TheWholeRoomHearsItCryWhenItIsHitAndWhenItDies()
    {
        World.GetSystem<AudioCreateEventCollectSystem>().Enabled = false;
        var row = ConfigManager.Instance.CreatureDataMap[CreatureIDConst.FORTRESS_GUARDIAN];
        BeginFight(playerAt: Home + 20);
        Hit(100);
        Assert.Equal([row.BeAttackAudio], Cries());
        Hit(9999);
        Hit(9999);
        Assert.Equal([row.BeAttackAudio, row.DieAudio], Cries());

        void Hit(float damage)
        {
            Entities.GetList<UnitBeAttackBufferData>(boss).Add(new() { attackerEntity = Player, damage = damage });
            Frames(1);
        }

        IEnumerable<int> Cries() => Entities.Query().All<Sound3DCreateEvent>().ToList()
            .Select(sound => Entities.Get<Sound3DCreateEvent>(sound)).Where(sound => sound.netSync).Select(sound => sound.audioId);
    }

    [Theory, InlineData(true), InlineData(false)]
    public void ThePlayerHasBeatenItAlsoWhenHisSummonsOrLavaStrikesTheLastBlow(bool isSummons)
    {
        World.GetSystem<TaskCreateKillSystem>().Enabled = false;
        BeginFight(playerAt: Home + 20);
        var killer = isSummons ? Entities.Create(new UnitOwnerComponent(Player, ownerUnitId: 0)) : Entity.None;
        Entities.GetList<UnitBeAttackBufferData>(boss).Add(new() { attackerEntity = killer, damage = 9999 });
        Frames(1);
        Assert.Equal(1, Entities.Query().All<TaskKillCreatureCpt>().Count);
    }

    [Fact]
    public void AGuestAsksAndMirrorsAndTheNextWorldKnowsNothingOfTheFight()
    {
        List<GuardianReport> reports = [];
        ThornveilNetworkSession.Instance.SetSessionState(SessionState.InRoom, isHost: true);
        NetGameBootstrap.NotifyWorldPlayReady();
        NetGameManager.Instance!.On<GuardianReport>(reports.Add);
        NetGameManager.Role = NetRole.Joined;
        uint bossId = BossId;

        System.TryActivateLocalPlayer(bossId);
        Frames(1);
        Assert.Equal(Dormant, Guardian.state);
        System.ApplyNetworkEncounter(bossId, active: true);
        Frames(1);
        Assert.Equal([new GuardianReport.WakeWanted(bossId)], reports);
        Assert.Single(Fights());

        Units.ClearRegisteredUnits();
        Assert.Empty(Fights());
        Born(Units.CreateRemoteCreature(bossId, Kind, new(Home, Floor), default, default, 0));
        Frames(2);
        Assert.True(System.TryGetEncounterSnapshot(out _, out bool active));
        Assert.False(active);

        IEnumerable<Entity> Fights() =>
            Entities.Query().All<FortressEncounterComponent>().ToList()
                .Where(one => Entities.Get<FortressEncounterComponent>(one).active);
    }

    /// <summary>A guest has only its clips to go by. They come from the host, as do the moments at which it sleeps.</summary>
    [Fact]
    public void AGuestIsOfferedItOnlyWhileItSleepsOnTheHost()
    {
        BeginFight(playerAt: Home + 3);
        Entities.GetList<UnitBeAttackBufferData>(boss).Add(new() { attackerEntity = Player, damage = 9999 });
        Frames(1);
        PlayerHp = 100;
        var sleeps = new Dictionary<(AnimationType, AnimationType), bool>();
        FramesUntil(() => sleeps[(Figure.loopAnima, Figure.actAnima)] = Guardian.state == Dormant, 15 * 60);

        NetGameManager.Role = NetRole.Joined;
        Entities.PlaceUnit(Player, new(Home + 3, Floor));
        var nearby = World.GetSystem<PlayerInteractiveGetSystem>();
        foreach (var (clips, isAsleep) in sleeps)
        {
            (Figure.loopAnima, Figure.actAnima) = clips;
            Frames(3);
            Assert.Equal((clips, isAsleep), (clips, nearby.IsFortressGuardianInteraction(0)));
        }
        Assert.Equal(3, sleeps.Count);
    }

    void BeginFight(float playerAt)
    {
        Assert.True(System.TryActivateLocalPlayer(BossId));
        Guardian.stateElapsed = FortressGuardianConfig.IntroSeconds;
        Entities.PlaceUnit(Player, new(playerAt, Floor));
        Frames(2);
    }
}
