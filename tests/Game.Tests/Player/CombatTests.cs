using Engine.Entities;
using ThornveilCreatureComponent;
using ThornveilPlayerComponent;
using ThornveilPlayerSystem;
using ThornveilUnitComponent;
using static Thornveil.GameAction;
using static ThornveilCreatureComponent.CreatureAIStateType;

namespace Thornveil.Tests;

public sealed class CombatTests : PlayerAtTheControls
{
    const int Boar = 6, Bow = 50000015, Wand = 50000016, AppleTree = 30002;

    /// <summary>Its targets stand still and keep their hits, to be counted.</summary>
    public CombatTests() => World.GetSystem<ThornveilCreatureSystem.CreatureControllerSystem>().Enabled = false;

    int Bullets => Entities.Store<BulletUnitComponent>().Count;

    [Theory]
    [InlineData(1), InlineData(-1)]
    public void AHeldButtonSwingsTowardsThePointerAtTheWeaponsPace(int side)
    {
        Take(Sword);
        var ahead = Spawn(Boar, Feet + new Vector2(1.8f * side, 0));
        var behind = Spawn(Boar, Feet - new Vector2(1.8f * side, 0));
        PointAt(Feet + new Vector2(5 * side, 2));
        float pause = Data.PlayerModel!.Weapon!.ItemData.CD is > 0 and var own ? own : 0.5f;
        Hold(Dig, (int)(2.5f * 60 * pause));
        Assert.Equal([10f, 10f, 10f], Hits(ahead));
        Assert.Empty(Hits(behind));
        Assert.Equal(side < 0, Figure.faceLeft);
    }

    [Theory]
    [InlineData(AppleTree, Wander, 5, false), InlineData(AppleTree, PositiveAttack, 5, true)]
    [InlineData(AppleTree, Wander, 0, false), InlineData(AppleTree, PositiveAttack, 0, true)]
    [InlineData(Stone, Wander, 0, false), InlineData(Stone, PositiveAttack, 0, true)]
    public void OnlyAnAngryBoarTurnsDiggingIntoBlows(int tile, CreatureAIStateType mood, int framesLate, bool isStruck)
    {
        Take(Sword);
        var boar = Spawn(Boar, Feet + new Vector2(9, 0));
        var dug = tile == AppleTree ? Grid[10, 34] : Grid[9, 33];
        Put(dug.I, dug.J, tile);
        PointAt(dug.Center);
        Dig.Press();
        Frames(framesLate);

        Entities.Add(boar, new CreatureAIState(mood));
        Entities.PlaceUnit(boar, Feet + new Vector2(1.5f, 0));
        FramesUntil(() => dug.IsEmpty || Hits(boar).Length > 0);

        // Nobody lets go at the very moment when the tree falls.
        if (dug.IsEmpty) Seconds(1.5f);
        Assert.Equal((isStruck, !isStruck), (Hits(boar).Length > 0, dug.IsEmpty));
    }

    [Fact]
    public void ATreeOutOfReachIsNoReasonToStrikeWhatGrazesBeforeIt()
    {
        Take(Sword);
        var boar = Spawn(Boar, Feet + new Vector2(1.5f, 0));
        Entities.Add(boar, new CreatureAIState(Wander));
        Put(10, 40, AppleTree);
        PointAt(Grid[10, 40].Center);
        Hold(Dig, 60);
        Assert.Empty(Hits(boar));
    }

    [Fact]
    public void AKindThatIsNewToTheGameIsStruckLikeAnyOther()
    {
        Take(Sword);
        var newcomer = Spawn(Boar, Feet + new Vector2(1.5f, 0));
        Entities.Get<UnitKindComponent>(newcomer) = new(60);
        Put(10, 34, AppleTree);
        Frames(1);
        PointAt(Grid[10, 34].Center);
        Hold(Dig, 30);
        Assert.NotEmpty(Hits(newcomer));
    }

    [Theory]
    [InlineData(Bow, 14), InlineData(Wand, 17)]
    public void AShotHitsOnceAndIsGone(int weapon, float damage)
    {
        Take(weapon);
        var boar = Spawn(Boar, new(38, 10));
        PointAt(new(38, 10.5f));
        Hold(Dig, 5);
        Assert.Equal((1, 60 - Data.Weapon.StaffMpCost), (Bullets, Vitals.mp));
        FramesUntil(() => Bullets == 0, 40);
        Assert.Equal([damage], Hits(boar));
        Assert.Equal(100, Vitals.hp);
    }

    [Theory]
    [InlineData(0, 1), InlineData(Stone, 0)]
    public void ARiderShootsFromTheSaddleUnlessHisHeadIsInTheCeiling(int above, float higher)
    {
        var onFoot = Shoulder();
        Entities.Add<PlayerNetMountPersistComponent>(Player);
        Put(Grid.At(onFoot + Vector2.UnitY).I, Grid.At(onFoot).J, above);
        Assert.Equal(onFoot + new Vector2(0, higher), Shoulder());

        Vector2 Shoulder() => StaffWeaponBulletUtil.ShoulderOf(Entities, Player);
    }

    [Theory]
    [InlineData(1.5f, -1), InlineData(62.5f, 1)]
    public void HeAimsBeyondTheEdgeOfTheWorldToo(float column, int side)
    {
        Entities.PlaceUnit(Player, new(column, 10));
        Take(Bow);
        PointAt(Feet + new Vector2(side, 1.2f));
        Hold(Dig, 5);
        var view = Units.GetLocalPlayerSurfaceController()!;
        Assert.False(view.IsAiming);
        Dig.Press();
        Frames(40);
        Assert.Equal((true, side), (view.IsAiming, view.Facing));
        Assert.Equal(0, view.ArmAngle, 5f);
    }

    [Fact]
    public void TheBodyDissolvesInDeathAndIsWholeAfterTheRevival()
    {
        var view = Units.GetLocalPlayerSurfaceController()!;
        Vitals.hp = 0;
        Seconds(4);
        Assert.True(view.Disove > 0);
        FramesUntil(() => Vitals.hp > 0);
        Assert.Equal(0, view.Disove);
    }

    [Fact]
    public void EveryWeaponThatShootsDoesSoAndNoShotLasts()
    {
        foreach (var weapon in ConfigManager.Instance.EquipmentDataMap.Values.Where(row => row.BulletId > 0))
        {
            Take(weapon.Id);
            PointAt(Feet + new Vector2(3, 8));
            Hold(Dig, 5);
            Assert.Equal(1, Bullets);
            FramesUntil(() => Bullets == 0);
            Seconds(1);
        }
    }

    [Fact]
    public void WithoutManaNothingFliesUntilItReturnsEightSecondsAfterTheLastShot()
    {
        Take(Wand);
        Vitals.mp = Data.Weapon.StaffMpCost;
        PointAt(Feet + new Vector2(0, 8));
        Hold(Dig, 7 * 60);
        Assert.Equal((0, 0f), (Bullets, Vitals.mp));
        Seconds(2.1f);
        Assert.Equal(4, Vitals.mp);
    }

    [Fact]
    public void TheLifeBranchHealsAndWearsWithATapIntoTheAir()
    {
        Take(LifeBranch);
        int durability = Data.PlayerModel!.Weapon!.ItemCount;
        Vitals.hp = 50;
        Hub.OnAttackJoyStickDown();
        Seconds(3);
        Assert.Equal((65f, durability - 1), (Vitals.hp, Data.PlayerModel.Weapon.ItemCount));
    }

    [Theory]
    [InlineData(DamageType.Physical, false, 85), InlineData(DamageType.Fixed, false, 80), InlineData(DamageType.Fixed, true, 100)]
    public void AHitHurtsThroughArmourThrowsHimBackAndStuns(DamageType type, bool isInGrace, float hp)
    {
        Vitals.def = 0.25f;
        if (isInGrace) Entities.Add(Player, new ReviveGraceComponent(1));
        Hit(new() { damageType = type, damage = 20, force = new(100, 0), direction = Vector2.UnitX, stunTime = 0.5f });
        Assert.Equal((hp, isInGrace ? 0 : -40f), (Vitals.hp, Speed.X));
        Hold(Up, 5);
        Assert.Equal(isInGrace, Feet.Y > 10);
    }

    [Fact]
    public void TheArrowOfAnArcherWhoIsGoneIsSomeMonsters()
    {
        Hit(new() { attackerUnitId = 999, damage = 500 });
        Frames(2);
        Assert.EndsWith(" 被 怪物 杀死了", Assert.Single(ConsoleCtrl.Instance.Messages).Content);
    }

    [Fact]
    public void TheDeadDoNothingUntilTheyComeBackWhole()
    {
        Hit(new() { damageType = DamageType.Fixed, damage = 500, deathCause = PlayerDeathCause.Drop });
        Assert.Equal((0f, PlayerDeathCause.Drop), (Vitals.hp, Entities.Get<PlayerLastDamageSourceComponent>(Player).deathCause));
        PointAt(Grid[9, 32].Center);
        Right.Press();
        Hold(Dig, 4 * 60);
        Right.Release();
        Assert.Equal((32.5f, false), (Feet.X, Grid[9, 32].IsEmpty));

        FramesUntil(() => !Entities.Has<UnitDieComponent>(Player), 70);
        Hold(Right, 5);
        Assert.Equal((100f, false), (Vitals.hp, Entities.Has<UnitDieComponent>(Player)));
    }

    void Hit(UnitBeAttackBufferData hit)
    {
        Entities.GetList<UnitBeAttackBufferData>(Player).Add(hit);
        Frames();
    }

    float[] Hits(Entity victim) => [.. Entities.GetList<UnitBeAttackBufferData>(victim).Select(hit => hit.damage)];
}
