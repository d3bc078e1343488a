using Engine.Entities;
using Engine.Graphics;
using Engine.Input;
using ThornveilBuffComponent;
using ThornveilCreatureComponent;
using ThornveilCreatureSystem;
using ThornveilPlayerSystem;
using ThornveilUnitComponent;
using ThornveilWorldSystem;
using static Thornveil.CreatureFigure;
using static Thornveil.CreatureIDConst;
using static ThornveilCreatureComponent.CreatureAIStateType;

namespace Thornveil.Tests;

public sealed class FightTests : CreatureStage
{
    public FightTests() => AddPlayer(20);

    [Theory]
    [InlineData(BOAR, WoodenSword, PositiveAttack), InlineData(BOAR, StoneSword, PositiveEscape), InlineData(ALPACA, 1, PositiveEscape)]
    [InlineData(SLIME, 0, PassiveAttack), InlineData(SLIME, 1, PositiveAttack), InlineData(SKELETON, 0, PositiveAttack)]
    public void WhatACreatureMakesOfThePlayerDependsOnTheBlow(int species, float damage, CreatureAIStateType expected)
    {
        var creature = Add(species, 26);
        if (damage > 0) Hit(creature, damage);
        Frames(12);
        Assert.Equal((expected, Player), (creature.State, creature.Target));
    }

    /// <summary>Nobody runs while he swings.</summary>
    [Theory, InlineData(OSTRICH), InlineData(FORTUNE_BROCADE_RABBIT)]
    public void WhoFleesGetsAwayFromSomebodyWhoWalksAndSwings(int species)
    {
        var animal = Add(species, 22);
        Hit(animal, IronSword);
        Frames(90);
        Assert.True(animal.Velocity.X > ConfigManager.Instance.PlayerData.WalkMaxVelocity);
    }

    [Fact]
    public void TheStrongestThreatInRangeWinsAndAnInvincibleOneIsDropped()
    {
        var boar = Add(BOAR, 26);
        var near = Add(ALPACA, 30).Entity;
        var far = Add(ALPACA, 70).Entity;
        boar.Threats.Replace([new(near, 900), new(Player, 900), new(far, 5000)]);
        Frames(3);
        Assert.Equal(Player, boar.Target);

        Entities.Add<UnitInvincibleComponent>(Player);
        Frames(3);
        Assert.Equal(near, boar.Target);
        Assert.Equal([near, far], boar.Threats.Select(threat => threat.entity));
    }

    [Fact]
    public void TwoLethalHitsInAFrameAreOneDeathWithOneCreditAndTheSaddleDrops()
    {
        const int Saddle = ItemIDConst.ITEM_ID_DARK_ALPACA_SADDLE;
        World.GetSystem<TaskCreateKillSystem>().Enabled = false;
        var alpaca = Add(ALPACA, new(40, Floor), info: CreatureBlob.Write(40, saddleId: Saddle));
        Hit(alpaca, 50);
        Hit(alpaca, 50);
        Frames(60);

        Assert.Equal(1, Entities.Query().All<TaskKillCreatureCpt>().Count);
        Assert.Equal(1, Piles().Where(pile => pile.itemId == Saddle).Sum(pile => pile.count));
        foreach (var drop in alpaca.Row.DropItems)
            Assert.InRange(Piles().Where(pile => pile.itemId == drop.ItemId).Sum(pile => pile.count), drop.Min, drop.Max);
        FramesUntil(() => !Entities.Exists(alpaca.Entity), 70);
    }

    [Theory, InlineData(false), InlineData(true)]
    public void AnUnwatchedBlowFallsAtItsClipsEventEvenIfAHurtClipCutsIn(bool isHurt)
    {
        var boar = Add(BOAR, 90);
        Assert.Null(Units.GetGameObject(boar.Entity));
        boar.Act(AnimationType.Attack);
        Frames(6);
        if (isHurt) Hit(boar, 1);
        Frames(6);
        Assert.False(boar.Has<SpineAnimaOnAttack>());
        FramesUntil(boar.Has<SpineAnimaOnAttack>, 12);
        FramesUntil(() => boar.Figure.actAnima == AnimationType.None, 40);
    }

    [Fact]
    public void ACreatureOfStoneHangsInTheAirAndFeelsNothing()
    {
        var boar = Add(BOAR, new Vector2(30, 20));
        boar.Add<BuffPetrificationCpt>();
        Frames();
        var place = boar.Place;
        Hit(boar, 10);
        Frames(30);
        Assert.Equal((place, boar.Row.Hp, 0), (boar.Place, boar.Vitals.hp, boar.Threats.Count));

        boar.Remove<BuffPetrificationCpt>();
        FramesUntil(() => boar.IsGrounded, 180);
        Assert.False(boar.Has<PetrifiedAnchorCpt>());
    }

    [Fact]
    public void AHealthBarRunsFromBeforeToAfterAndGoesThreeSecondsLater()
    {
        var bars = World.GetSystem<CreatureHpBarSystem>();
        var alpaca = Add(ALPACA, 22);
        FramesUntil(alpaca.Has<UnitFollowByGameObject>);
        Hit(alpaca, 10, by: Entity.None);
        Frames(170);
        Assert.Equal((1, 0.75f), bars.BarOf(alpaca.Entity)!.Change);
        Frames(20);
        Assert.Null(bars.BarOf(alpaca.Entity));
    }

    [Fact]
    public void ABarThatWasDestroyedIsReportedAndMadeAnew()
    {
        var bars = World.GetSystem<CreatureHpBarSystem>();
        var alpaca = Add(ALPACA, 22);
        FramesUntil(alpaca.Has<UnitFollowByGameObject>);
        Hit(alpaca, 10, by: Entity.None);
        Frames(5);
        bars.BarOf(alpaca.Entity)!.Object.Destroy();

        List<LogMessage> logged = [];
        Log.Message += logged.Add;
        Hit(alpaca, 10, by: Entity.None);
        Frames(5);
        Log.Message -= logged.Add;
        Assert.Single(logged, message => message.Text.Contains("命中已销毁血条缓存"));
        Assert.Equal((0.75f, 0.5f), bars.BarOf(alpaca.Entity)!.Change);
    }

    [Fact]
    public void AStatueIsNoWildlifeSoItTakesNobodysPlaceAndTheSunLeavesItAlone()
    {
        var skeleton = Add(SKELETON, 40);
        skeleton.Add<NatureCreatureComponent>();
        skeleton.Add(new DaylightUndeadBurnComponent(remainingTime: 1, damagePerSecond: 1, playerAttacked: 0, isBurning: 1));
        PetrificationTypeCasting.Petrify(World, skeleton.Entity, []);
        Frames(70);
        Assert.Equal(skeleton.Vitals.hpMax, skeleton.Vitals.hp);
        Assert.Equal(0, World.GetSystem<NatureCreateAnalysisSystem>().getTargetCreatureExistNum(SKELETON));
    }

    [Fact]
    public void ABoarEatsTheAppleItFancies()
    {
        Add(BOAR, 50);
        Units.CreateLocalItem(new(56.5f, Floor + 0.5f), UnitManager.GetDropItemInfo(Apple, 1));
        Frames(5);
        Assert.Single(Piles());
        FramesUntil(() => Piles().Count == 0, 40 * 60);
    }

    /// <summary>Even if one looks in the very frame in which the pile is born: they look every other frame.</summary>
    [Theory, InlineData(60), InlineData(61)]
    public void NobodyEatsWhatLiesAtAGrave(int framesBefore)
    {
        Add(BOAR, 50);
        Frames(framesBefore);
        PlayerDeathTombstoneUtil.LayDown(new(Apple, 30), new(56.5f, Floor + 0.5f));
        Frames(20 * 60);
        Assert.Equal([new(Apple, 30)], Piles());
    }

    [Fact]
    public void AStatueEatsNothing()
    {
        PetrificationTypeCasting.Petrify(World, Add(BOAR, 50).Entity, []);
        Units.CreateLocalItem(new(50.5f, Floor + 0.5f), UnitManager.GetDropItemInfo(Apple, 1));
        Frames(10 * 60);
        Assert.Single(Piles());
    }

    [Theory, InlineData(false), InlineData(true)]
    public void AWildSkeletonThatTheSunBurnsDropsOnlyIfAPlayerHitIt(bool isHit)
    {
        // A world this low lies in hell, where the sun never shines: it is lit by hand.
        var skeleton = Add(SKELETON, new(60, Floor), CreateType.NatureCreate);
        Frames(30);
        Assert.False(skeleton.Has<DaylightUndeadBurnComponent>());
        skeleton.Add(new DaylightUndeadBurnComponent(3, 20, playerAttacked: 0, isBurning: 1));
        if (isHit) Hit(skeleton, 1);
        FramesUntil(() => !Entities.Exists(skeleton.Entity), 190);
        Frames(5);
        Assert.Equal(isHit, Piles().Count > 0);
    }

    [Theory, InlineData(12, 0, true), InlineData(22, 0, false), InlineData(12, 1000, false)]
    public void TheSunBurnsWildSkeletonsByDayAndWithinTheWorld(float hour, int columnsAway, bool burns)
    {
        World.GetSystem<WorldTimeSystem>().WorldTime = hour * WorldTimeSystem.SecondsAnHour;
        var skeleton = Add(SKELETON, new(60, Floor), CreateType.NatureCreate);
        Entities.PlaceUnit(skeleton.Entity, new(60 + columnsAway, BiomeManager.HELL_HEIGHT));

        // Too short for a step of the physics, which would put it back into the world.
        World.Update(0.0001f);
        Assert.Equal(burns, skeleton.Has<DaylightUndeadBurnComponent>());
    }

    [Fact]
    public void AGiantBelowHalfItsHealthCallsHelpersOnceAndTheyGoForThePlayer()
    {
        var giant = Add(GIANT_SKELETON, 30);
        int expected = ConfigManager.Instance.CreatureSkillDataMap[giant.Row.SkillId].SummonCount;
        List<Entity> Helpers() => Entities.Query().All<CreatureUnitComponent>().ToList().FindAll(unit => unit != giant.Entity);
        Frames(10);
        Assert.Empty(Helpers());

        giant.Vitals.hp = 0.4f * giant.Vitals.hpMax;
        Frames(10);
        giant.Get<CreatureSkillRuntimeComponent>().cooldownTimer = 0;
        Frames(10);
        Assert.Equal(Enumerable.Repeat(Player, expected),
            Helpers().Select(unit => Entities.Get<CreatureTargetComponent>(unit).entity));
    }

    [Theory, InlineData(Stone), InlineData(Platform)]
    public void NoHelperIsBornInTheFloorOrBelowIt(int floor)
    {
        const int Upstairs = Floor + 5;
        foreach (var cell in Grid.Box(Upstairs - 1, 0, 1, Grid.Width)) Put(cell, floor);
        for (int x = 20; x <= 52; x += 8) Add(ANCIENT_SLIME, new Vector2(x, Upstairs)).Vitals.hp = 1;
        Frames(10);
        var helpers = Entities.Query().All<SlimeUnitComponent>().ToList();
        Assert.Equal(15, helpers.Count);
        Assert.All(helpers, helper => Assert.True(Entities.UnitBox(helper).Center.Y > Upstairs));
    }

    [Theory, InlineData(false, false, 1), InlineData(true, false, 0), InlineData(true, true, 1)]
    public void AWraithLeavesExactlyOneOfTheUndeadUnlessOnlyTheSunKillsIt(bool isBurning, bool isHit, int expected)
    {
        var wraith = Add(WRAITH, new(80, Floor + 1), CreateType.NatureCreate);
        if (isBurning) wraith.Add(new DaylightUndeadBurnComponent(3, 60, playerAttacked: 0, isBurning: 1));
        else wraith.Vitals.hp = 0;
        if (isHit) Hit(wraith, 1);
        FramesUntil(() => !Entities.Exists(wraith.Entity), 320);
        Assert.Equal(expected, Entities.Query().Any<SkeletonUnitComponent, SkeletonArcherUnitComponent>().Count);
    }

    [Fact]
    public void SomeRidersLeaveADarkSaddledAlpacaThatIsKeptForGood()
    {
        var riders = Enumerable.Range(0, 40).Select(_ => Add(DARK_ALPACA_RIDER, 80)).ToList();
        foreach (var rider in riders) rider.Vitals.hp = 0;
        FramesUntil(() => !Entities.Exists(riders[^1].Entity), 130);

        var alpacas = Entities.Query().All<CreatureUnitComponent>().ToList();
        Assert.InRange(alpacas.Count, 1, 19);
        Assert.All(alpacas.Select(unit => World.GetSystem<CreatureScene>().Find(unit)!.Value), alpaca =>
        {
            Assert.Equal(ItemIDConst.ITEM_ID_DARK_ALPACA_SADDLE, alpaca.Get<MountableCreatureComponent>().saddleId);
            Assert.Equal(alpaca.Row.Hp, alpaca.Vitals.hp);
            Assert.True(alpaca.Has<DarkAlpacaAppearanceComponent>() && alpaca.Has<MapEntityPersistentComponent>());
        });
    }

    [Theory, InlineData(20, 49, 20), InlineData(120, 49, 30), InlineData(120, 51, 10)]
    public void MindsWorkThirtyTimesASecondNearAPlayerAndNeverCatchUp(int framesASecond, float x, int passes)
    {
        Add(ALPACA, x);
        var rate = new CreatureAIAdaptiveRateManager(Entities);
        var steps = new List<float>();
        for (int frame = 0; frame < framesASecond; frame++)
            for (int taken = 0; rate.TryStep(new((double)frame / framesASecond, 1f / framesASecond), taken,
                out var step); taken++)
                steps.Add(step.Delta);
        Assert.Equal(passes, steps.Count);
        Assert.Equal(rate.Timestep, steps.Max(), 0.0001f);
    }

    [Fact]
    public void TheRidersBlinkCarriesHimAndCanBeUsedAgain()
    {
        var unit = Born(Units.CreateLocalCreature(new(50, Floor), default, KindOf(DARK_ALPACA_RIDER)));
        var row = ConfigManager.Instance.CreatureDataMap[DARK_ALPACA_RIDER];
        var rider = new Creature(World.GetSystem<CreatureScene>(), unit, Bestiary.Find(BOAR)!, row);
        foreach (int blink in (int[])[1, 2])
        {
            FramesUntil(() => rider.IsGrounded && !rider.Has<DarkAlpacaBlinkMotionComponent>(), 30);
            float from = rider.Place.X;
            rider.Get<CreatureTargetComponent>() = new(Player, 1);
            Assert.True(Blink.TryBegin(rider));
            Frames(7);
            Assert.InRange(from - rider.Place.X, 3, 7);
            Frames(7);
            Assert.Equal(from - 10, rider.Place.X, 0.2f);
        }
    }

    /// <summary>The player stands at 20 and points at the middle of a block in column 22. The creature is angry.</summary>
    [Theory]
    [InlineData(BOAR, 21.1f, true), InlineData(SLIME, 21.1f, true)]
    [InlineData(BOAR, 18.9f, false), InlineData(BOAR, 25, false), InlineData(ALPACA, 21.1f, false)]
    public void TheMouseStrikesAFoeOnTheWayToThePointerAndOtherwiseDigs(int species, float x, bool isStruck)
    {
        var wall = Grid[Floor, 22];
        Put(wall, Mud);
        var creature = Add(species, x);
        creature.Add(new UnitStunCounterCpt(1));
        Frames(120);
        creature.Add(new CreatureAIState(CreatureAIStateType.PositiveAttack));
        InputFeed.MoveMouse(Camera.Main!.WorldToScreen(wall.Center));
        InputFeed.Press(MouseButton.Left);
        FramesUntil(() => creature.Vitals.hp < creature.Row.Hp || wall.IsEmpty, 180);
        Assert.Equal((isStruck, !isStruck), (creature.Vitals.hp < creature.Row.Hp, wall.IsEmpty));
    }
}
