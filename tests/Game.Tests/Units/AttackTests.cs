using Engine.Entities;
using Thornveil.Network;
using ThornveilBuffComponent;
using ThornveilCreatureComponent;
using ThornveilPlayerComponent;
using ThornveilUnitComponent;
using ThornveilUnitSystem;

namespace Thornveil.Tests;

public class AttackTests : UnitStage
{
    readonly Dictionary<string, Entity> cast = [];

    public AttackTests()
    {
        cast["hero"] = Player(2, 1);
        cast["friend"] = Player(5, 1);
        cast["pet"] = Creature(8, 1, owner: cast["hero"]);
        cast["twin"] = Creature(11, 1, owner: cast["hero"]);
        cast["frog"] = Creature(14, 1, CreatureIDConst.FROG);
        cast["boar"] = Creature(17, 1, CreatureIDConst.BOAR);
    }

    [Theory]
    [InlineData("hero", TargetType.All, "friend frog boar")]
    [InlineData("hero", TargetType.WithOutPlayer, "frog boar")]
    [InlineData("hero", TargetType.HaveThreat, "friend frog boar")]
    [InlineData("pet", TargetType.All, "friend frog boar")]
    [InlineData("boar", TargetType.PlayerTeam, "hero friend")]
    [InlineData("boar", TargetType.HaveThreat, "friend twin")]
    [InlineData("frog", TargetType.All, "friend pet twin boar")]
    [InlineData("nobody", TargetType.All, "hero friend pet twin frog boar")]
    public void ABlowHitsOnceWhomItsRuleMeansAndNeverAnAlly(string attacker, TargetType targets, string victims)
    {
        Entities.GetList<CreatureThreatData>(cast["boar"]).Replace([new(cast["friend"], 1), new(cast["twin"], 1)]);
        Entities.EnsureList<BuffComponent_Local>(cast["hero"]).Add(new() { id = (uint)BuffId.FrogSuit });
        Assert.Equal(victims, Strike(attacker, new(0, 0, 32, 9), targets));
    }

    [Theory]
    [InlineData("hero", "frog boar"), InlineData("pet", "friend frog boar")]
    public void InAPeacefulRoomPlayersSpareEachOtherButTheirSummonsDoNot(string attacker, string victims)
    {
        ThornveilNetworkSession.Instance.SetSessionState(SessionState.InRoom, isHost: true);
        Assert.Equal(victims, Strike(attacker, new(0, 0, 32, 9)));
        Assert.False(UnitAllegiance.CanTarget(cast["pet"], cast["friend"], Entities));
    }

    [Fact]
    public void AnEdgeIsEnoughAndEachHitWearsTheWeaponAndNamesTheEnemy()
    {
        Assert.Equal("friend frog", Strike("hero", new(5, 0, 10, 1)));
        Assert.Equal(2, Entities.Query().All<UseWeaponEquipmentCpt>().Count);
        Assert.Equal(new(default, default, cast["frog"]), Entities.Get<OwnerCombatIntent>(cast["hero"]));
        Assert.Equal(cast["hero"], Entities.Get<OwnerCombatIntent>(cast["friend"]).lastCombatTarget);
        Assert.True(Hits(cast["frog"])[0].direction is { X: < -0.9f, Y: < 0 });
    }

    [Fact]
    public void OfHitsThatNobodyAppliesOnlyTheLatestAreKept()
    {
        for (int blow = 1; blow <= 100; blow++)
        {
            Entities.Add(cast["hero"],
                new UnitAttackTargetArrayComponent { targetArray = Targets.Of(cast["boar"]), damage = blow });
            Frames();
        }
        Frames();
        Assert.Equal(UnitHitBacklogSystem.MaxWaiting, Hits(cast["boar"]).Count);
        Assert.Equal(100, Hits(cast["boar"]).Last().damage);
    }

    [Fact]
    public void ATouchEntersStaysExitsAndGoes()
    {
        var pile = Pile(25, 1.4f);
        var touches = Entities.GetList<UnitTriggerEventBufferData>(pile);
        List<string> seen = [];
        foreach (float x in (float[])[24.2f, 24.2f, 24, 24.2f, 20, 20])
        {
            Entities.PlaceUnit(cast["boar"], new(x, 1));
            Frames();
            seen.Add(string.Concat(touches.Select(touch => touch.state)));
        }
        Assert.Equal(["Enter", "Stay", "Exit", "Enter", "Exit", ""], seen);
    }

    [Fact]
    public void BulletsTouchCreaturesAndEachOther()
    {
        var arrow = Bullet(300054, new(22, 1.6f), 180);
        var other = Bullet(300054, new(19, 1.6f), 0);
        HashSet<Entity> touched = [];
        for (int frame = 0; frame < 15; frame++)
        {
            Frames();
            touched.UnionWith(Entities.GetList<UnitTriggerEventBufferData>(arrow).Select(touch => touch.otherEntity));
        }
        Assert.Equal([other, cast["boar"]], touched);
    }

    /// <summary>The names of those who were hit, once for each hit.</summary>
    string Strike(string attacker, Rect area, TargetType targets = TargetType.All)
    {
        var request = Entities.Create(new UnitAttackRectComponent
        {
            attackerEntity = cast.GetValueOrDefault(attacker),
            attackRect = area,
            targetType = targets,
            useWeapon = true,
            destoryEntityAfterAttack = true,
        });
        Frames(3);
        Assert.False(Entities.Exists(request));
        return string.Join(' ', cast.SelectMany(unit => Hits(unit.Value).Select(_ => unit.Key)));
    }
}
