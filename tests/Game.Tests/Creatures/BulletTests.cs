using Engine.Entities;
using Engine.Hosting;
using Engine.Physics;
using ThornveilUnitComponent;
using static Thornveil.CreatureIDConst;

namespace Thornveil.Tests;

public sealed class BulletTests : CreatureStage
{
    const int Arrow = 300000, GhostShot = 300001, Fireball = 300010, SwiftArrow = 300054;

    /// <summary>The second comes from afar, or is born in the way of the first, which is then the first to notice.</summary>
    [Theory, InlineData(5, 3, 2, 36), InlineData(4, 4, 0, 36), InlineData(3, 2, 1, 30.5f), InlineData(4, 4, 0, 30.5f)]
    public void OfTwoBulletsThatMeetTheStrongerFliesOnWeakened(float stronger, float weaker, float left, float from)
    {
        var first = Shoot(GhostShot, new(30, 20), 0, shooterId: 901, bullet => bullet with { hp = stronger });
        var second = Shoot(GhostShot, new(from, 20), 180, shooterId: 902, bullet => bullet with { hp = weaker });
        Frames(60);
        Assert.Equal((left, false), (Entities.GetOrDefault<BulletInfomationComponent>(first).hp, Entities.Exists(second)));
    }

    [Fact]
    public void ABulletThatDoesNotBurstPiercesARow()
    {
        AddPlayer(5);
        var victims = new[] { Add(ALPACA, 30), Add(ALPACA, 34) };
        foreach (var victim in victims) Hit(victim, 0, stun: 10);
        Shoot(Arrow, new(26, Floor + 1), 0, shooterId: 0, bullet => bullet with { attackCD = 0.2f, force = default });
        Frames(50);
        Assert.All(victims, victim => Assert.Equal(39, victim.Vitals.hp));
    }

    [Theory, InlineData(false, 280, 320), InlineData(true, 0, 10)]
    public void AnArrowStaysInTheWallForFiveSecondsOrUntilTheWallIsGone(bool isDug, int minFrames, int maxFrames)
    {
        var wall = Grid[20, 30];
        Put(wall, Stone);
        var arrow = Shoot(Arrow, new(26, 20.5f), 0, shooterId: 0, bullet => bullet);
        FramesUntil(() => Entities.Get<ArrowBulletComponent>(arrow).isStuck == 1, 60);
        if (isDug) wall.Write(TileTypeConst.Empty, 0);
        Frames(minFrames);
        Assert.Equal(29.7f, Entities.Get<Position>(arrow).XY.X, 0.2f);
        FramesUntil(() => !Entities.Exists(arrow), maxFrames - minFrames);
    }

    /// <summary>Such a frame has three steps, and the wall may be met in any of them.</summary>
    [Fact]
    public void AnArrowSticksAlsoInALateFrame()
    {
        Put(Grid[20, 30], Stone);
        for (int shot = 0; shot < 9; shot++)
        {
            var arrow = Shoot(Arrow, new(25 + shot * 0.1f, 20.5f), 0, shooterId: 0, bullet => bullet);
            for (int frame = 0; frame < 20; frame++) App.Step(0.05);
            Assert.Equal(1, Entities.Get<ArrowBulletComponent>(arrow).isStuck);
        }
    }

    /// <summary>The wall may be met in any of its steps, including those of the bullet's birth.</summary>
    [Theory, InlineData(Arrow), InlineData(SwiftArrow)]
    public void InALateFrameAShotHitsWhomItMeetsBeforeAWallAndNobodyBehindIt(int shot)
    {
        World.GetSystem<ThornveilCreatureSystem.CreatureControllerSystem>().Enabled = false;
        Put(Grid[Floor, 30], Stone);
        Entity before = Add(SLIME, 28.6f).Entity, behind = Add(SLIME, 31.5f).Entity;
        for (int flight = 0; flight < 12; flight++)
        {
            Order(shot, new(26.5f + flight * 0.15f, Floor + 0.5f), 0, shooterId: 0, bullet => bullet);
            for (int frame = 0; frame < 20; frame++) App.Step(0.05);
            Assert.Equal(flight + 1, Entities.GetList<UnitBeAttackBufferData>(before).Count);
        }
        Assert.Empty(Entities.GetList<UnitBeAttackBufferData>(behind));
    }

    [Fact]
    public void AFireballBurstsAtAWall()
    {
        Put(Grid[20, 30], Stone);
        var fireball = Shoot(Fireball, new(26, 20.5f), 0, shooterId: 0, bullet => bullet);
        FramesUntil(() => !Entities.Exists(fireball), 40);
    }

    /// <summary>It never gets to him, but its area does.</summary>
    [Fact]
    public void ABallThatComesToRestInWaterBurstsOnWhoIsNear()
    {
        const int BallOfWind = 300044;
        Draw("#~~~~~~~~~~#", "#~~~~~~~~~~#", "#~~~~~~~~~~#", "#~~~~~~~~~~#");
        var frog = Add(GIANT_FROG, 7.6f);
        Entities.Add(frog.Entity, new UnitStunCounterCpt(1));
        Shoot(BallOfWind, new(5, Floor + 1), 0, shooterId: 0, bullet => bullet);
        FramesUntil(() => frog.Vitals.hp < frog.Vitals.hpMax, maxFrames: 60);
    }

    [Theory, InlineData(0), InlineData(90), InlineData(180), InlineData(270)]
    public void AnArrowDoesNotSlipInBetweenTwoTiles(float angle)
    {
        var middle = new Vector2(31, 21);
        foreach (var cell in Grid.Box(20, 30, 2, 2)) Put(cell, Stone);
        var arrow = Shoot(Arrow, middle - Velocity.Along(angle, 4).Linear, angle, shooterId: 0, bullet => bullet);
        Frames(60);
        Assert.Equal(1.175f, Vector2.Distance(middle, Entities.Get<Position>(arrow).XY), 0.01f);
    }

    static Entity Shoot(
        int id, Vector2 from, float angle, uint shooterId, Func<BulletInfomationComponent, BulletInfomationComponent> change) =>
        Born(Order(id, from, angle, shooterId, change));

    static uint Order(
        int id, Vector2 from, float angle, uint shooterId, Func<BulletInfomationComponent, BulletInfomationComponent> change)
    {
        var blob = BulletBlob.Of(ConfigManager.Instance.BulletDataMap[id], 1, DamageType.Magic, TargetType.All);
        var info = (blob with { Bullet = change(blob.Bullet) }).Write();
        return Units.CreateLocalBullet(KindOf(id), from, angle, info, Entity.None, shooterId);
    }
}
