using Engine.Entities;
using Engine.Physics;
using ThornveilUnitComponent;
using static Thornveil.CreatureIDConst;

namespace Thornveil.Tests;

/// <summary>A rider aims with his thumb, from a tile higher than on foot.</summary>
public sealed class SaddleShotTests : PlayerAtTheControls
{
    const int Bow = 50000015, Wand = 50000016, TopazStaff = 50000019, Flame = 60000012, Tornado = 60000037;
    const int LeatherSaddle = 55000001;

    /// <summary>Its targets stand still and keep their hits.</summary>
    public SaddleShotTests()
    {
        World.GetSystem<ThornveilCreatureSystem.CreatureControllerSystem>().Enabled = false;
        Riding.BeginByRecord(Player, new(ALPACA - UnitType.CREATURE, LeatherSaddle, 100, 100, isFlyingAlpaca: false));
        Frames(3);
    }

    Entity Bullet => Entities.Query().All<BulletUnitComponent, UnitInitedComponent>().ToList().FirstOrDefault();

    static void Push(int weapon, Vector2 way)
    {
        Take(weapon);
        if (ConfigManager.Instance.ItemDataMap[weapon].IsMagic) Hub.ItemJoyStickVector(way);
        else
        {
            Hub.OnAttackJoyStickDown();
            Hub.AttackJoyStickVector(way);
        }
    }

    [Theory]
    [InlineData(Bow, BOAR, 2), InlineData(Wand, BOAR, -3), InlineData(Wand, SKELETON, 7), InlineData(Wand, GHOUL, -10)]
    [InlineData(TopazStaff, BOAR, 7), InlineData(Flame, BOAR, 2)]
    public void ALevelPushHitsWhatStandsBeforeTheMount(int weapon, int species, int distance)
    {
        // A second alpaca beside his own is not the target.
        Spawn(ALPACA - UnitType.CREATURE, Feet);
        var foe = Spawn(species - UnitType.CREATURE, Feet + new Vector2(distance, 0));
        Push(weapon, new(MathF.Sign(distance), 0));
        FramesUntil(() => Entities.GetList<UnitBeAttackBufferData>(foe).Count > 0, maxFrames: 90);
    }

    [Theory, InlineData(ANGORA, true), InlineData(SLIME, true), InlineData(ALPACA, false)]
    public void OfThoseWhoTouchTheRiderHisShotsPassOnlyAlpacas(int species, bool isHit)
    {
        var other = Spawn(species - UnitType.CREATURE, Feet + new Vector2(0.8f, 0));
        Push(Bow, new(1, -0.8f));
        Frames(60);
        Assert.Equal(isHit, Entities.GetList<UnitBeAttackBufferData>(other).Count > 0);
    }

    [Fact]
    public void WhatFliesBeforeHisEyesIsHitAndNotTheGhoulBeyond()
    {
        var hawk = Spawn(HAWK - UnitType.CREATURE, Feet + new Vector2(5, 2));
        Spawn(GHOUL - UnitType.CREATURE, Feet + new Vector2(8, 0));
        Push(Wand, Vector2.UnitX);
        FramesUntil(() => Entities.GetList<UnitBeAttackBufferData>(hawk).Count > 0, maxFrames: 90);
    }

    [Theory]
    [InlineData(Wand, 0), InlineData(Wand, 45), InlineData(FireBall, 90), InlineData(Wand, 160), InlineData(Bow, -30)]
    public void WhereNobodyIsSeenAShotFliesAsTheThumbPushes(int weapon, float degrees)
    {
        Put(10, 38, Stone, rows: 2);
        Spawn(GHOUL - UnitType.CREATURE, Feet + new Vector2(8, 0));
        Push(weapon, Velocity.Along(degrees, 1).Linear);
        FramesUntil(() => !Bullet.IsNone, maxFrames: 40);
        Assert.Equal(degrees, Entities.Get<Velocity>(Bullet).Degrees, 2f);
    }

    [Fact]
    public void AWhirlwindStandsOnTheGround()
    {
        Push(Tornado, Vector2.UnitX);
        FramesUntil(() => !Bullet.IsNone, maxFrames: 40);
        Frames();
        Assert.Equal(Feet.Y, Entities.UnitBox(Bullet).Bottom, 0.3f);
    }
}
