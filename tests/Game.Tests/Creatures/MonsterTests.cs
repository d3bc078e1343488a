using Engine.Entities;
using Thornveil.Network;
using ThornveilBuffComponent;
using ThornveilBuffSystem;
using ThornveilCreatureComponent;
using ThornveilCreatureSystem;
using ThornveilUnitComponent;
using static Thornveil.CreatureFigure;
using static Thornveil.CreatureIDConst;
using static ThornveilCreatureComponent.CreatureAIStateType;

namespace Thornveil.Tests;

/// <summary>The corner cases of the monsters on the ground. What they normally do is in the scenario species.txt.</summary>
public sealed class MonsterTests : CreatureStage
{
    [Theory, InlineData("dies"), InlineData("vanishes"), InlineData("is flooded"), InlineData("turns on another")]
    [InlineData("loses its hook")]
    public void AHookedPlayerIsLetGoWhenTheOnionMonster(string mishap)
    {
        AddPlayer(20);
        var rival = Add(ALPACA, 35);
        var onion = Enraged(Add(ONIONMONSTER, 29.5f));
        FramesUntil(() => Entities.Has<UnitBeGrabComponent>(Player), 60);

        if (mishap == "dies") Hit(onion, 1000);
        else if (mishap == "vanishes") onion.Add<UnitDestroyComponent>();
        else if (mishap == "turns on another") onion.MindOnly(rival.Entity, 1000);
        else if (mishap == "loses its hook") onion.Remove<OnionMonsterHookAttackComponent>();
        else foreach (var cell in Grid.Box(Floor, 26, 4, 7)) cell.WriteLiquids(byte.MaxValue, 0);

        FramesUntil(() => !Entities.Has<UnitBeGrabComponent>(Player), 10);
        Assert.InRange(Entities.UnitBox(Player).Center.X, 20, 25);
    }

    [Fact]
    public void WhoIsRevivedOnItsHookDoesNotWakeBesideIt()
    {
        const int Home = 70;
        AddPlayer(20);
        Enraged(Add(ONIONMONSTER, 29.5f));
        FramesUntil(() => Entities.Has<UnitBeGrabComponent>(Player), 60);
        PlayerReviveApplyUtil.Apply(Entities, Player, new(Home, Floor), hp: 100, mp: 100);
        Frames(10);
        Assert.Equal(Home, Entities.Get<Position>(Player).XY.X, tolerance: 1);
    }

    [Theory]
    [InlineData(FROG), InlineData(ONIONMONSTER), InlineData(GREEDYCHEST), InlineData(BISON), InlineData(DARK_ALPACA_RIDER)]
    public void OneThatIsHitAsItWindsUpGoesOnStriking(int id)
    {
        Draw("                  #   #", "                  #   #", "                  #   #");
        AddPlayer(20);
        var me = Enraged(Add(id, 20.7f));
        FramesUntil(() => me.Figure.actAnima == AnimationType.Attack, 120);
        Hit(me, 1);
        AwaitHarmToPlayer(seconds: 3);
        AwaitHarmToPlayer(seconds: 6);
    }

    [Theory]
    [InlineData(BISON), InlineData(OSTRICH), InlineData(TREESPIRIT), InlineData(GREEDYCHEST), InlineData(GIANT_HERMITCRAB)]
    public void ItsBlowFallsBeforeItHasRunThroughHim(int id)
    {
        AddPlayer(20.5f);
        var me = Enraged(Add(id, 14));
        FramesUntil(() => me.Figure.actAnima == AnimationType.Attack, 300);
        float woundUpAt = me.Place.X;
        AwaitHarmToPlayer(seconds: 1);
        Assert.Equal(woundUpAt, me.Place.X, tolerance: 0.2);
    }

    [Theory, InlineData(HYENA), InlineData(GIANTANGORA)]
    public void NoLeapStartsAtATargetThatHasGone(int id)
    {
        AddPlayer(60);
        var me = Add(id, 3);
        Frames(10);
        var gone = Add(ALPACA, 30).Entity;
        Entities.Add<UnitDestroyComponent>(gone);
        Frames(2);
        me.Get<CreatureTargetComponent>() = new(gone, Creature.FreshThreat);
        me.State = PositiveAttack;
        Assert.True(me.IsGrounded);
        Assert.False(me.Species.Attack!.Begin(me));
    }

    [Theory, InlineData(GREEDYCHEST), InlineData(ICE_CHEST), InlineData(STONE_CHEST), InlineData(LAVA_CHEST)]
    public void AWokenChestIsAngryUntilHeHasGone(int id)
    {
        AddPlayer(20);
        var chest = Add(id, 21);
        FramesUntil(() => chest.State == PositiveAttack, 11 * 60);
        Keep(away: chest.Row.AlarmRange - 1);
        Assert.Equal(PositiveAttack, chest.State);
        Keep(away: chest.Row.AlarmRange + 1);
        Assert.NotEqual(PositiveAttack, chest.State);
        Keep(away: chest.Row.AlarmRange - 1);
        Assert.NotEqual(PositiveAttack, chest.State);

        void Keep(float away)
        {
            for (int frame = 0; frame < 12 * 60; frame++)
            {
                Entities.PlaceUnit(chest.Entity, new(20, Floor));
                Entities.PlaceUnit(Player, new(20 + away, Floor));
                Frames(1);
            }
        }
    }

    [Theory, InlineData(GREEDYCHEST), InlineData(ICE_CHEST), InlineData(STONE_CHEST), InlineData(LAVA_CHEST)]
    public void AChestThatIsShotFromAfarWaitsForTheArcher(int id)
    {
        var chest = Add(id, 20);
        AddPlayer(20 + chest.Row.AlarmRange + 2);
        Hit(chest, 1);
        Frames(25 * 60);
        Assert.NotEqual(PositiveAttack, chest.State);
        Entities.PlaceUnit(Player, new(20 + chest.Row.AlarmRange - 1, Floor));
        FramesUntil(() => chest.State == PositiveAttack, 60);
    }

    [Fact]
    public void AJumpWithoutHeightOrSpeedGoesNowhere() => Assert.All(
        [Leaps.Up(new(3, 0)), Leaps.SteeplyUp(new(3, 0)), Leaps.Across(3, speed: 0), Leaps.Skip(3, speed: 0)],
        velocity => Assert.Equal(Vector2.Zero, velocity));

    [Theory, InlineData(SLIME), InlineData(ANCIENT_SLIME)]
    public void AnAngrySlimeGurglesAgainOnlyWhenItsLastSoundHasEnded(int id)
    {
        AddPlayer(20);
        Draw([.. Enumerable.Repeat("                       #", 12)]);
        var slime = Enraged(Add(id, 28));
        int gurgles = 0;
        AudioManager.Instance.WorldPlaybackEnabled = true;
        ThornveilNetworkSession.Instance.SetSessionState(SessionState.InRoom, isHost: true);
        NetGameBootstrap.NotifyWorldPlayReady();
        NetGameManager.Instance!.On<SoundReport>(sound => gurgles += sound.AudioId == slime.Row.AttackAudio ? 1 : 0);
        Frames(180);
        Assert.InRange(gurgles, 2, 15);
    }

    [Fact]
    public void AFrogsTongueThrowsHimBackHoweverNearHeStands()
    {
        AddPlayer(20);
        Enraged(Add(FROG, 21));
        AwaitHarmToPlayer(seconds: 1);
        Frames(20);
        Assert.True(Entities.UnitBox(Player).Center.X < 20);
    }

    [Fact]
    public void AFrogThatStandsToStrikeDoesNotTakeItselfForStuck()
    {
        AddPlayer(20);
        var frog = Enraged(Add(FROG, 22.6f));
        AwaitHarmToPlayer(seconds: 1);
        Frames(60);
        Assert.True(frog.Place.X < 22);
    }

    [Theory]
    [InlineData(FROG, BuffId.FrogSuit, false), InlineData(FROG, BuffId.GhoulSuit, true)]
    [InlineData(GIANT_GHOUL, BuffId.GhoulSuit, false), InlineData(SKELETON, BuffId.GhoulSuit, true)]
    public void ASuitFoolsOnlyItsOwnKind(int id, BuffId suit, bool fightsBack)
    {
        AddPlayer(20);
        World.GetSystem<BuffCreateSystem>().AddBuffToUnit(Player, (uint)suit, 1, 100);
        var me = Add(id, 26);
        Hit(me, 1);
        Frames(6);
        Assert.Equal(fightsBack, me.State == PositiveAttack);
    }

    [Theory]
    [InlineData(SLIME_FIRE, 3, 10, 18), InlineData(SLIME_FIRE, 3.1f, 10, 10), InlineData(SLIME_FIRE, 1.5f, 30, 40), InlineData(SLIME_FIRE, 1.5f, 54, 54)]
    [InlineData(SLIME_ICE, 1.5f, 10, -14), InlineData(SLIME, 1.5f, 10, 10)]
    public void AnElementalSlimeBurstsOnce(int id, float distance, float before, float after)
    {
        AddPlayer(20);
        var slime = Add(id, 20 + distance);
        Entities.Get<TemperatureComponent>(Player).temperature = before;
        Hit(slime, 1000);
        Frames(10);
        Assert.Equal(after, Entities.Get<TemperatureComponent>(Player).temperature, tolerance: 0.01);
    }

    [Fact]
    public void AnArcherShootsAtHisPaceButNotThroughAWall()
    {
        AddPlayer(20);
        Draw([.. Enumerable.Repeat("                 ##    #", 6)]);
        var archer = Add(SKELETON_ARCHER, 27);
        Frames(180);
        Assert.Equal(0, archer.Get<SkeletonArcherUnitComponent>().isAiming);

        foreach (var cell in Grid.Box(Floor, 23, 6, 1)) Put(cell, 0);
        FramesUntil(IsReloading, 180);
        FramesUntil(() => !IsReloading(), 50);
        Frames(55);
        Assert.False(IsReloading());
        FramesUntil(IsReloading, 10);

        bool IsReloading() => archer.Get<SkeletonArcherUnitComponent>().isReloading == 1;
    }

    [Theory, InlineData(26, 1, 0), InlineData(24, 2, 0), InlineData(25, 2, 1), InlineData(24, 2, 2), InlineData(26, 3, 2)]
    public void AnArcherGetsHisArrowOrHimselfOverABump(int column, int height, int archersRow)
    {
        foreach (var cell in Grid.Box(Floor, column, height, 1).Concat(Grid.Box(Floor, 27, archersRow, 6))) Put(cell, Stone);
        AddPlayer(20.4f);
        Frames(60);
        Add(SKELETON_ARCHER, new Vector2(27.5f, Floor + archersRow));
        AwaitHarmToPlayer(seconds: 8);
    }

    [Theory, InlineData(Door, 0, 2, 1, 0), InlineData(Plank, 2, 1, 12, 3)]
    public void AnArcherWastesNoArrowOnWhatHeOnlySeesThrough(int tile, int row, int height, int width, int archersRow)
    {
        foreach (var cell in Grid.Box(Floor + row, 21, height, width)) Put(cell, tile);
        AddPlayer(20);
        var archer = Add(SKELETON_ARCHER, new Vector2(27.5f, Floor + archersRow));
        Frames(30);
        Assert.Equal(PositiveAttack, archer.State);
        Assert.Equal(0, archer.Get<SkeletonArcherUnitComponent>().isAiming);
    }

    [Fact]
    public void AWanderingSpiderArrives()
    {
        AddPlayer(60);
        var spider = Add(SPIDER, 20);
        spider.State = Idle;
        spider.Timers.stateKeepTimer = 100;
        spider.HeadFor(new(Floor, 28));
        Frames(360);
        Assert.Empty(spider.Path);
        Assert.InRange(spider.Place.X, 27, 30.5f);
    }

    [Fact]
    public void ASpiderThatHasLeaptOverItsPreyTurnsRoundBeforeItLeapsAgain()
    {
        AddPlayer(20);
        var spider = Enraged(Add(SPIDER, 26));
        for (int frame = 0; frame < 600; frame++)
        {
            Frames(1);
            if (spider.Figure.actAnima != AnimationType.Jump || spider.Velocity.X != 0) continue;
            Assert.Equal(Entities.Get<Position>(Player).XY.X < spider.Place.X, spider.Figure.faceLeft);
        }
    }

    [Fact]
    public void AHerdThatHasFledOutOfRangeForgetsTheKillerAndFightsAgain()
    {
        AddPlayer(20);
        var survivor = Add(BISON, 60);
        Hit(Add(BISON, 25), 1000);
        Frames(610);
        Entities.PlaceUnit(Player, survivor.Place + new Vector2(5, 0));
        Hit(survivor, 1);
        FramesUntil(() => survivor.State == PositiveAttack, 12);
    }

    [Fact]
    public void ACrabComesOutOfItsShellAgainAndFightsOverAHeavyBlow()
    {
        AddPlayer(20);
        var crab = Add(HERMITCRAB, 24);
        Hit(crab, BareHand);
        Frames(590);
        Assert.Equal(PassiveAvoid, crab.State);
        FramesUntil(() => crab.Figure.loopAnima != AnimationType.Hided, 600);

        Hit(crab, WoodenPickaxe);
        AwaitHarmToPlayer(seconds: 5);
    }

    [Fact]
    public void AGiantCrabRunsWhenItIsWeakAndWithdrawsWhenItIsCaught()
    {
        AddPlayer(20);
        var crab = Add(GIANT_HERMITCRAB, 26);
        Hit(crab, 147);
        Frames(60);
        Assert.Equal(15, crab.Vitals.hp);
        Assert.Equal(crab.Row.RunMaxVelocity, crab.Velocity.X, tolerance: 0.4);

        Entities.PlaceUnit(Player, crab.Place - new Vector2(3, 0));
        Frames(40);
        var shelter = crab.Place;
        Hit(crab, 100);
        Frames(1);
        Assert.False(crab.Figure.injured);
        Frames(180);
        Assert.Equal(4, crab.Vitals.hp);
        Assert.Equal(shelter, crab.Place);
    }

    /// <summary>As many as 300 health would take without a shell.</summary>
    [Fact]
    public void AGiantCrabLastsFifteenBlowsOfAnIronSword()
    {
        const int BetweenBlows = 24;
        AddPlayer(20);
        var crab = Add(GIANT_HERMITCRAB, 22);
        int blows = 0;
        for (; crab.Vitals.hp > 0; blows++)
        {
            Hit(crab, IronSword);
            Frames(BetweenBlows);
        }

        Assert.InRange(blows, 14, 16);
    }

    [Fact]
    public void AnAngoraRunsToTheGiantOnItsSafeSideNotToTheNearestAndIsAvenged()
    {
        AddPlayer(28);
        Add(GIANTANGORA, 26);
        var protector = Add(GIANTANGORA, 38);
        var angora = Add(ANGORA, 30);
        Hit(angora, IronSword);
        Frames(6);
        Assert.Equal(protector.Entity, angora.Get<FollowGiantAngoraComponent>().giantAngoraEntity);
        FramesUntil(() => protector.Target == Player, 12 * 60);
    }
}
