using Engine.Entities;
using Engine.Hosting;
using Thornveil.Network;
using ThornveilWorldSystem;
using ThornveilCreatureComponent;
using ThornveilPlayerComponent;
using ThornveilTileComponent;
using ThornveilUnitComponent;
using ThornveilUnitSystem;

namespace Thornveil.Tests;

/// <summary>The way into a running world, and out of it.</summary>
public class JoiningTests : RoomFixture
{
    [Fact]
    public void AGuestGetsTheWorldWithAllThatChangedWhileItTravelled()
    {
        BecomeHost();
        StandStill();
        var furniture = ConfigManager.Instance.TileDataMap.Values
            .First(tile => tile is { Type: TileTypeConst.LargeDecoration, IsCrossTile: true });
        new Footprint(Grid[31, 31], furniture).Write().Add(new TileExtraDataComponent([1, 2, 3]));
        new Footprint(Grid[20, 20], furniture).Write().Add(new TileExtraDataComponent(new byte[400]));
        uint alpaca = Units.CreateLocalCreature(Entities.Get<Position>(Player).XY, CreatureBlob.Write(hp: 7.5f), kind: 0);
        Say("ann", Introduction("ann"));

        // These sections have already been sent.
        Assert.NotEmpty(Heard<WorldInitSeg_TileSectionRle>());
        Tiles.SetTile(3, 3, TileTypeConst.NormalBlock, TileStateConst.OBSIDIAN_BLOCK);
        Grid[4, 4].WriteWall(WallTypeConst.Empty);
        new Footprint(Grid[10, 10], furniture).Write().Add(new TileExtraDataComponent([4, 5]));
        Confirm("ann");
        var cells = Cells();
        var copy = SentTo("ann");

        BeginAsGuest();
        StandStill();
        Replay(copy);
        Assert.Equal(cells, Cells());
        Assert.Equal([1, 2, 3], Footprint.For(Grid[31, 31], furniture.Id).Parts.Last().ExtraData);
        Assert.Equal([4, 5], Grid[10, 10].ExtraData);
        Assert.Empty(Grid[20, 20].ExtraData);

        NetGameBootstrap.SetRoomSimulationPaused(false);
        UntilPlaying();
        Assert.Equal(7.5f, Entities.Get<CreatureInfomationComponent>(Units.GetEntity(alpaca)).hp);
        Assert.Equal(10001u, Entities.Get<UnitIDComponent>(Player).id);

        // He comes back after a drop, to a world in which he had dug alone.
        Grid[40, 40].Write(TileTypeConst.NormalBlock, TileStateConst.OBSIDIAN_BLOCK);
        StandStill();
        Replay(copy);
        Assert.Equal(cells, Cells());
        Assert.True(Units.IsUnborn(alpaca));

        // Shapes and walls are on their way for a frame.
        static object[] Cells() =>
        [
            .. Grid.Box(0, 0, Grid.Height, Grid.Width).Select(cell => (
                cell.Effective, cell.Root.Index, cell.TryGet(out WallTypeChangeComponent wall) ? wall.type : cell.WallType)),
        ];
    }

    /// <summary>What others have left meanwhile does not stay in use, and his own bath runs on, for them as well.</summary>
    [Fact]
    public void AfterADropEverythingIsInUseThatIsAndNothingElse()
    {
        var bath = ConfigManager.Instance.GetTileDataByTypeAndState(TileTypeConst.LargeDecoration, TileStateConst.Bathtub);
        short[] columns = [20, 30];
        foreach (short column in columns) new Footprint(Grid[31, column], bath).Write();
        var copy = BecomeGuest();
        var uses = Array.ConvertAll(columns, column => new C2H_TileEvent(31, column, bath.Type, EventId: 0));
        foreach (var use in uses) Say(HostUid, new H2R_TileEvent(use));
        Assert.Equal(2, Entities.Query().All<TileInUseComponent>().ToList().Count);
        Entities.Add(Player, new InteractivingComponent(Grid[31, 20].Entity, default));
        Relay.Sent.Clear();

        Replay(copy);
        Assert.Equal([Grid[31, 20].Entity], Entities.Query().All<TileInUseComponent>().ToList());
        Assert.Equal([uses[0]], Heard<C2H_TileEvent>());
    }

    /// <summary>Or his blows would hurt it.</summary>
    [Fact]
    public void AGuestKnowsWhoseSummonsACreatureIs()
    {
        const short Bee = CreatureIDConst.BEE - UnitType.CREATURE;
        BecomeHost();
        var place = Entities.Get<Position>(Player).XY;
        uint hosts = Units.CreateLocalCreature(place, default, Bee, Player, creatorUnitId: 1);
        Frames(3);
        Admit("ann");
        var copy = SentTo("ann");
        Say("bob", Introduction("bob"));
        Frames(3);
        var bob = Room.Guests["bob"];
        uint bobs = Units.CreateLocalCreature(place, default, Bee, bob.Player, creatorUnitId: bob.UnitId);
        Confirm("bob");
        var births = Heard<H2R_EntitySpawn>();

        BeginAsGuest();
        Replay(copy);
        UntilPlaying();
        foreach (var birth in births) Say(HostUid, birth);
        Assert.Equal(Units.GetEntity(1), UnitAllegiance.GetOwnerEntity(Units.GetEntity(hosts), Entities));
        Assert.Equal(Units.GetEntity(bob.UnitId), UnitAllegiance.GetOwnerEntity(Units.GetEntity(bobs), Entities));
        Assert.False(Units.GetEntity(bob.UnitId).IsNone);
    }

    /// <summary>In his save he is alive, and would stand before the one who killed him.</summary>
    [Fact]
    public void WhoClosedTheGameWhileHeLayDeadBeginsAtHome()
    {
        BecomeHost();
        var ann = Admit("ann");
        var grave = ann.SpawnPlace + new Vector2(9, 0);
        Say("ann", new C2H_PlayerState(new(ann.UnitId, grave, default, 0, 0)));
        Frames(10);
        Assert.Equal(grave, Entities.Get<Position>(ann.Player).XY);

        Entities.Get<PlayerInfomationComponent>(ann.Player).hp = 0;
        Say("ann", Introduction("ann"));
        Assert.Equal(ann.SpawnPlace, Entities.Get<Position>(ann.Player).XY);
    }

    [Fact]
    public void AGuestWhoseCopyLacksASectionAsksAgain()
    {
        BecomeHost();
        Admit("ann");
        var copy = SentTo("ann");
        BeginAsGuest();
        Seconds(2.1f);
        Assert.Equal(2, Heard<C2H_PlayerInfo>().Count);

        Replay(copy.Except([copy.First(payload => payload is [102, 7, ..])]));
        Assert.Equal((false, 10001u), (Room.Manager.WorldInitDone, Heard<C2H_PlayerInfo>()[2].UnitId));
        Replay(copy);
        Assert.Single(Heard<C2H_WorldInitAck>());
    }

    [Theory]
    [InlineData(ControlEventName.UserOffline)]
    [InlineData(ControlEventName.UserOnline)]
    public void ACopyBeginsAnewAfterADropButNotForARepeatedQuestion(string news)
    {
        BecomeHost();
        Say("ann", Introduction("ann"));
        Relay.Post(RelayType.Host, "ann", new MessageCodec().Write(Introduction("ann")));
        Relay.Announce(news, "ann");
        Seconds(1);
        Assert.Single(Heard<WorldInitSeg_WorldBasic>());
        Assert.Empty(Heard<WorldInitSeg_Done>());

        var ann = Admit("ann");
        Assert.Equal(2, Heard<WorldInitSeg_WorldBasic>().Count);
        Assert.Equal((10001u, true, 1f), (ann.UnitId, ann.HasWorld, Entities.Get<PlayerSpineComponent>(ann.Player).opacity));

        Relay.Announce(ControlEventName.UserLeft, "ann");
        Frames(3);
        Assert.Contains(Heard<H2R_EntityDespawn>(), gone => gone.UnitIds.Contains(10001u));
        Assert.True(ann.Player.IsNone);
        Assert.Equal(20001u, Admit("ann").UnitId);
    }

    /// <summary>Ann's line is down. Whoever names another id later is told his own again, or he would ask for ever.</summary>
    [Theory]
    [InlineData(40001, 40001)]
    [InlineData(1, 20001)]
    [InlineData(10001, 20001)]
    [InlineData(10_010_001, 20001)]
    [InlineData(40002, 20001)]
    [InlineData(uint.MaxValue, 20001)]
    public void WhoNamesAnIdGetsItIfNobodyElseHasEverHadIt(uint named, uint given)
    {
        BecomeHost();
        Admit("ann");
        Relay.Announce(ControlEventName.UserOffline, "ann");
        Relay.Sent.Clear();
        Say("bob", Introduction("bob", named));
        Say("bob", Introduction("bob", 10001));
        Assert.Equal([given, given], Heard<H2P_ClientID>().Select(answer => answer.PlayerUnitId));

        Relay.Announce(ControlEventName.UserLeft, "ann");
        Say("eve", Introduction("eve", 10001));
        Assert.NotEqual(10001u, Room.Guests["eve"].UnitId);
    }

    [Fact]
    public void ASilentJoinerDelaysSavesForThreeMinutesAndTheLastSaveNotAtAll()
    {
        BecomeHost();
        Relay.Announce(ControlEventName.UserJoined, "mute");
        Frames(2);
        Assert.False(Saves.SaveGame());
        Assert.True(Saves.SaveGame(isLast: true));
        Saves.FinishNow();

        for (int second = 0; second < 179; second++) App.Step(1);
        Assert.True(Room.Manager.ShouldDeferHostWorldSave());
        App.Step(2);
        Assert.False(Room.Manager.ShouldDeferHostWorldSave());
    }

    /// <summary>As a game does when it fails to load.</summary>
    [Fact]
    public void FriendsWhoComeAndGoDelayASaveForThreeMinutesTogether()
    {
        BecomeHost();
        int saves = 0;
        Saves.onGameSaveEnd += () => saves++;
        World.GetSystem<GameAutomaticSaveSystem>().SetAutomaticTime(15);
        ComeAndGo(seconds: 170);
        Assert.Equal(0, saves);
        ComeAndGo(seconds: 60);
        Assert.Equal(1, saves);

        void ComeAndGo(int seconds)
        {
            for (int second = 0; second < seconds; second++)
            {
                if (second % 10 == 0)
                {
                    Relay.Announce(ControlEventName.UserLeft, "ann");
                    Relay.Announce(ControlEventName.UserJoined, "ann");
                }
                App.Step(1);
            }
        }
    }
}
