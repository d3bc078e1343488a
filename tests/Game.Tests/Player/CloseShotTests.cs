using Engine.Entities;
using Engine.Hosting;
using Engine.Physics;
using ThornveilCreatureSystem;
using ThornveilUnitComponent;
using static Thornveil.CreatureIDConst;

namespace Thornveil.Tests;

/// <summary>Whoever stands before the shooter is hit, however close he is and however slow the machine.</summary>
public sealed class CloseShotTests : PlayerAtTheControls
{
    const int Bow = 50000015, Wand = 50000016, RubyStaff = 50000017, TopazStaff = 50000019, Flame = 60000012, Icicle = 60000021;
    const int Tornado = 60000037;

    /// <summary>Its targets stand still and keep their hits.</summary>
    public CloseShotTests() => World.GetSystem<CreatureControllerSystem>().Enabled = false;

    int Bullets => Entities.Store<BulletUnitComponent>().Count;

    UnitBeAttackBufferData[] Hits(Entity victim) => [.. Entities.GetList<UnitBeAttackBufferData>(victim)];

    [Theory]
    [InlineData(Bow, 60), InlineData(Bow, 30), InlineData(Bow, 20)]
    [InlineData(Icicle, 60), InlineData(Icicle, 30), InlineData(Icicle, 20)]
    [InlineData(Wand, 20), InlineData(RubyStaff, 20), InlineData(TopazStaff, 20), InlineData(FireBall, 20), InlineData(Flame, 20)]
    public void EveryShotHitsAndPushesAway(int weapon, int framesASecond)
    {
        Take(weapon);
        List<string> failed = [];
        foreach (int species in (int[])[SLIME, SKELETON, BOAR])
            foreach (float distance in (float[])[0.4f, -0.4f, 0.8f, -0.8f, 1.2f, -1.7f, 2.4f, -3.2f])
            {
                var foe = Spawn(species - UnitType.CREATURE, Feet + new Vector2(distance, 0));
                ShootAt(foe, weapon, framesASecond);
                bool isPushedAway = Hits(foe) is [var hit, ..] && hit.direction.X * distance < 0;
                if (!isPushedAway) failed.Add($"{species} at {distance}");
                Remove(foe);
            }
        Assert.Empty(failed);
    }

    /// <summary>At 120 every other frame has no physics step.</summary>
    [Theory, InlineData(Bow, 60), InlineData(FireBall, 60), InlineData(FireBall, 120), InlineData(Icicle, 60), InlineData(Flame, 60)]
    public void WhoTouchesHimFromBehindIsNotInTheWay(int weapon, int framesASecond)
    {
        Take(weapon);
        foreach (int species in (int[])[SLIME, GHOUL, BOAR])
            foreach (int side in (int[])[-1, 1])
            {
                var behind = Spawn(species - UnitType.CREATURE, Feet - new Vector2(0.4f * side, 0));
                var foe = Spawn(SKELETON - UnitType.CREATURE, Feet + new Vector2(2.5f * side, 0));
                ShootAt(foe, weapon, framesASecond);
                Assert.Equal((false, true), (Hits(behind).Length > 0, Hits(foe).Length > 0));
                Remove(behind);
                Remove(foe);
            }
    }

    [Theory, InlineData(-0.4f, 0.4f), InlineData(2.6f, 1.6f)]
    public void AFlameBurnsTheNearestBeforeHim(float spared, float burnt)
    {
        Take(Flame);
        var other = Spawn(SKELETON - UnitType.CREATURE, Feet + new Vector2(spared, 0));
        var foe = Spawn(SKELETON - UnitType.CREATURE, Feet + new Vector2(burnt, 0));
        ShootAt(foe, Flame, framesASecond: 60);
        Assert.Equal((false, true), (Hits(other).Length > 0, Hits(foe).Length > 0));
    }

    /// <summary>A whirlwind flies past slowly, and what the topaz staff shoots stays where it hits the ground.</summary>
    [Theory, InlineData(Tornado), InlineData(TopazStaff)]
    public void WhatLingersStrikesWhoTouchesHimMoreThanOnce(int weapon)
    {
        Take(weapon);
        var foe = Spawn(BOAR - UnitType.CREATURE, Feet + new Vector2(0.8f, 0));
        ShootAt(foe, weapon, framesASecond: 60);
        Assert.InRange(Hits(foe).Length, 2, 4);
    }

    [Theory, InlineData(Bow), InlineData(FireBall)]
    public void AGiantThatIsOverHimIsHitWhereverHePoints(int weapon)
    {
        Take(weapon);
        foreach (float aside in (float[])[-1.4f, 1.4f])
        {
            var giant = Spawn(ANCIENT_SLIME - UnitType.CREATURE, Feet + new Vector2(0.2f, 0));
            ShootAt(giant, weapon, framesASecond: 60, aside: aside);
            Assert.Single(Hits(giant));
            Remove(giant);
        }
    }

    /// <summary>It wears no saddle, so it is not his.</summary>
    [Theory, InlineData(Bow), InlineData(FireBall)]
    public void OnFootHeHitsAnAlpacaThatTouchesHim(int weapon)
    {
        Take(weapon);
        var alpaca = Spawn(ALPACA - UnitType.CREATURE, Feet + new Vector2(0.4f, 0));
        ShootAt(alpaca, weapon, framesASecond: 60);
        Assert.Single(Hits(alpaca));
    }

    [Theory, InlineData(Bow), InlineData(FireBall), InlineData(Flame)]
    public void HisShotsPassTheMountAndTheStatueThatHeStandsIn(int weapon)
    {
        Take(weapon);
        var mount = Spawn(ALPACA - UnitType.CREATURE, Feet, CreatureBlob.Write(hp: 40, saddleId: 55000001));
        Spawn(SKELETON - UnitType.CREATURE, Feet, UnitManager.GetCreatureStatueCreateInfo(2, false));
        var foe = Spawn(SKELETON - UnitType.CREATURE, Feet + new Vector2(2.5f, 0));
        ShootAt(foe, weapon, framesASecond: 60);
        Assert.Equal((false, true), (Hits(mount).Length > 0, Hits(foe).Length > 0));
    }

    [Theory, InlineData(Bow), InlineData(FireBall)]
    public void AMountThatHeDoesNotTouchIsHitLikeAnybody(int weapon)
    {
        Take(weapon);
        var mount = Spawn(ALPACA - UnitType.CREATURE, Feet + new Vector2(2.5f, 0), CreatureBlob.Write(hp: 40, saddleId: 55000001));
        ShootAt(mount, weapon, framesASecond: 60);
        Assert.Single(Hits(mount));
    }

    /// <summary>Nor does the shot hit anybody who touches him from behind.</summary>
    [Theory]
    [InlineData(Bow, Stone, 60), InlineData(Bow, Stone, 20), InlineData(Bow, Door, 60), InlineData(Bow, Door, 20)]
    [InlineData(Icicle, Stone, 60), InlineData(Icicle, Door, 20), InlineData(Flame, Stone, 60), InlineData(Flame, Door, 60)]
    public void NoWeaponReachesThroughAWall(int weapon, int wall, int framesASecond)
    {
        Take(weapon);
        Put(10, 34, wall);
        if (wall == Stone) Put(11, 34, Stone);
        Put(12, 34, Stone, rows: 3);
        foreach (float place in (float[])[33.2f, 33.35f, 33.5f, 33.69f])
        {
            Entities.PlaceUnit(Player, new(place, 10));
            Entity[] foes = [.. new[] { 35.5f, place - 0.4f }.Select(x => Spawn(GHOUL - UnitType.CREATURE, new(x, 10)))];
            ShootAt(foes[0], weapon, framesASecond);
            foreach (var foe in foes)
            {
                Assert.Empty(Hits(foe));
                Remove(foe);
            }
        }
    }

    [Fact]
    public void ASingleBlockBesideHimHoldsUpNoWhirlwind()
    {
        Take(Tornado);
        Put(10, 33, Stone);
        var foe = Spawn(SKELETON - UnitType.CREATURE, Feet + new Vector2(3, 0));
        ShootAt(foe, Tornado, framesASecond: 60);
        Assert.NotEmpty(Hits(foe));
    }

    [Fact]
    public void FromAPlatformASpellReachesWhoStandsUnderIt()
    {
        Take(FireBall);
        Put(13, 28, Plank, columns: 10);
        Entities.PlaceUnit(Player, new(32.5f, 14));
        var foe = Spawn(GHOUL - UnitType.CREATURE, new(33, 10));
        ShootAt(foe, FireBall, framesASecond: 60);
        Assert.Single(Hits(foe));
    }

    [Theory, InlineData(Bow), InlineData(FireBall)]
    public void OfTwoOnOneWayTheNearerIsHitFirst(int weapon)
    {
        Take(weapon);
        foreach (float[] distances in (float[][])[[0.3f, 0.7f], [0.7f, 0.3f], [1.2f, 1.6f], [1.6f, 1.2f], [2.3f, 2.8f], [2.8f, 2.3f]])
        {
            Entity[] foes = [.. distances.Select(distance => Spawn(GHOUL - UnitType.CREATURE, Feet + new Vector2(distance, 0)))];
            ShootAt(foes[0], weapon, framesASecond: 20);
            var (nearer, farther) = distances[0] < distances[1] ? (foes[0], foes[1]) : (foes[1], foes[0]);
            Assert.Single(Hits(nearer));
            if (weapon == Bow) Assert.Empty(Hits(farther));
            foreach (var foe in foes) Remove(foe);
        }
    }

    /// <summary>The blow falls a frame after the burst.</summary>
    [Theory, InlineData(FireBall, 60), InlineData(FireBall, 20), InlineData(FireBall, 120), InlineData(RubyStaff, 60)]
    public void ABurstHurtsWhoRunsAwayFromIt(int weapon, int framesASecond)
    {
        Take(weapon);
        int uses = Data.PlayerModel!.Weapon!.ItemCount;
        float[] distances = [2.9f, 3.1f, 3.3f, 3.5f];
        foreach (float distance in distances)
        {
            var foe = Spawn(GHOUL - UnitType.CREATURE, Feet + new Vector2(distance, 0));
            ShootAt(foe, weapon, framesASecond, meanwhile: () => Entities.Get<Velocity>(foe).Linear.X = 5);
            Assert.Single(Hits(foe));
            Remove(foe);
        }
        Assert.Equal(weapon == RubyStaff ? distances.Length : 0, uses - Data.PlayerModel.Weapon.ItemCount);
    }

    /// <summary>Only the area of the burst reaches him.</summary>
    [Fact]
    public void AFireballThatBurstsAtHisFeetHurtsHim()
    {
        Take(FireBall);
        var foe = Spawn(GHOUL - UnitType.CREATURE, Feet + new Vector2(2.6f, 0));
        PointAt(Feet + new Vector2(2.6f, -0.3f));
        Hold(GameAction.Use, frames: 20);
        Frames(60);
        Assert.Single(Hits(foe));
    }

    /// <summary>It strikes twice in passing.</summary>
    [Fact]
    public void AWhirlwindWearsTheWeaponInHisHandOnceAFoe()
    {
        Take(Sword);
        Take(Tornado);
        int uses = Data.PlayerModel!.Weapon!.ItemCount;
        var foe = Spawn(GHOUL - UnitType.CREATURE, Feet + new Vector2(4, 0));
        ShootAt(foe, Tornado, framesASecond: 60);
        Assert.Equal((2, 1), (Hits(foe).Length, uses - Data.PlayerModel.Weapon.ItemCount));
    }

    /// <summary>One shot, until it has ended.</summary>
    void ShootAt(Entity foe, int weapon, int framesASecond, Action? meanwhile = null, float aside = 0)
    {
        var button = ConfigManager.Instance.ItemDataMap[weapon].IsMagic ? GameAction.Use : GameAction.Dig;
        double frame = 1.0 / framesASecond;
        Vitals.mp = 60;
        PointAt(Entities.UnitBox(foe).Center + new Vector2(aside, 0));
        button.Press();
        for (int wait = 0; wait < framesASecond && Bullets == 0; wait++) App.Step(frame);

        // A stream needs to be held.
        for (int held = 0; weapon == Flame && held < 3; held++) App.Step(frame);
        button.Release();
        for (int flown = 0; flown < 5 * framesASecond && Bullets > 0; flown++)
        {
            meanwhile?.Invoke();
            App.Step(frame);
        }
        Frames(60);
    }

    void Remove(Entity foe)
    {
        Entities.Add<UnitDestroyComponent>(foe);
        Frames(2);
    }
}
