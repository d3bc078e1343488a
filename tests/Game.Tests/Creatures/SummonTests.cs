using Engine.Entities;
using ThornveilCreatureComponent;
using ThornveilUnitComponent;
using static Thornveil.CreatureIDConst;

namespace Thornveil.Tests;

public class SummonTests : CreatureStage
{
    [Theory]
    [InlineData(HAWK)]
    [InlineData(BEE)]
    [InlineData(GHOST)]
    [InlineData(TREESPIRIT)]
    [InlineData(SKELETON)]
    [InlineData(SKELETON_ARCHER)]
    [InlineData(GHOUL)]
    public void ItFollowsItsOwnerFightsWhatHurtsHimAndComesBack(int species)
    {
        AddPlayer(20);
        var summon = Summon(species);
        var bystander = Add(ALPACA, 38);
        Entities.Add(bystander.Entity, new UnitStunCounterCpt(1));
        Entities.PlaceUnit(Player, new(34, Floor));
        FramesUntil(() => DistanceToOwner(summon) < 5, maxFrames: 12 * 60);
        Frames(180);
        Assert.InRange(DistanceToOwner(summon), 0, 6);
        Assert.Equal(1, HealthShareOf(bystander.Entity));

        var foe = Add(BOAR, 28);
        Entities.Add(foe.Entity, new UnitStunCounterCpt(1));
        Entities.Add(Player, new OwnerCombatIntent { lastCombatTarget = foe.Entity });
        FramesUntil(() => HealthShareOf(foe.Entity) < 1, maxFrames: 12 * 60);

        Entities.Add<UnitDestroyComponent>(foe.Entity);
        Entities.PlaceUnit(Player, new(44, Floor));
        FramesUntil(() => DistanceToOwner(summon) < 5, maxFrames: 15 * 60);
        Assert.Equal(100, PlayerHp);
    }

    /// <summary>He strikes nobody himself.</summary>
    [Fact]
    public void ItHelpsAnOwnerWhoIsBitten()
    {
        AddPlayer(20);
        Summon(SKELETON);
        var boar = Add(BOAR, 28);
        boar.MindOnly(Player, 1_000_000);
        AwaitHarmToPlayer(seconds: 8);
        FramesUntil(() => HealthShareOf(boar.Entity) < 1, maxFrames: 4 * 60);
    }

    [Fact]
    public void AnArcherHitsAFoeThatIsLowerThanHisChest()
    {
        AddPlayer(20);
        Summon(SKELETON_ARCHER);
        var foe = Add(HERMITCRAB, 30);
        Entities.Add(foe.Entity, new UnitStunCounterCpt(1));
        Entities.Add(Player, new OwnerCombatIntent { lastCombatTarget = foe.Entity });
        FramesUntil(() => HealthShareOf(foe.Entity) < 1, maxFrames: 4 * 60);
    }

    /// <summary>He saddles it after the blow, when his companion is after it already.</summary>
    [Fact]
    public void ItSparesTheMountThatItsOwnerHasGrazed()
    {
        AddPlayer(20);
        var summon = Summon(TREESPIRIT);
        var mount = Add(ALPACA, 28).Entity;
        Entities.Add(mount, new UnitStunCounterCpt(1));
        Entities.Add(Player, new OwnerCombatIntent { lastCombatTarget = mount });
        FramesUntil(() => Entities.Get<CreatureTargetComponent>(summon).entity == mount);
        CreatureContainerUtil.EnsureSaddle(mount, ItemIDConst.ITEM_ID_DARK_ALPACA_SADDLE);
        Frames(10 * 60);
        Assert.Equal(1, HealthShareOf(mount));
    }

    [Fact]
    public void ItLeavesAGuardianWhoHasGoneBackToSleep()
    {
        AddPlayer(20);
        var summon = Summon(SKELETON);
        var guardian = Born(Units.CreateLocalCreature(new(15, Floor), default, KindOf(FORTRESS_GUARDIAN)));
        Entities.Add(Player, new OwnerCombatIntent { lastCombatTarget = guardian });
        Entities.PlaceUnit(Player, new(36, Floor));
        FramesUntil(() => DistanceToOwner(summon) < 5, maxFrames: 12 * 60);
    }

    Entity Summon(int species) => Born(CreatureSummonUtil.Spawn(
        species, new(22, Floor + 1), riseFromGround: false, Player, Entities.Get<UnitIDComponent>(Player).id));

    float DistanceToOwner(Entity summon) =>
        Vector2.Distance(Entities.Get<Position>(summon).XY, Entities.Get<Position>(Player).XY);

    float HealthShareOf(Entity creature)
    {
        var vitals = Entities.Get<CreatureInfomationComponent>(creature);
        return vitals.hp / vitals.hpMax;
    }
}
