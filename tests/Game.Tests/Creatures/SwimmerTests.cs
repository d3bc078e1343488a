using static Thornveil.CreatureIDConst;

namespace Thornveil.Tests;

public sealed class SwimmerTests : CreatureStage
{
    [Theory]
    [InlineData(PIRANHA, false, 1), InlineData(PIRANHA, false, -1)]
    [InlineData(DRAGONFISH, true, 1), InlineData(GIANT_DRAGONFISH, true, 1), InlineData(GIANT_DRAGONFISH, true, -1)]
    public void ItCrossesItsPoolAgainstTheDragOfTheLiquidAndBitesASwimmer(int species, bool inLava, int side)
    {
        Draw([.. Enumerable.Repeat("#" + new string(' ', 28) + "#", 8)]);
        foreach (var cell in Grid.Box(Floor, 1, 8, 28)) cell.WriteLiquids((byte)(inLava ? 0 : 255), (byte)(inLava ? 255 : 0));
        AddPlayer(new Vector2(15, Floor + 4));
        var fish = Add(species, new Vector2(15 + 8 * side, Floor + 1));
        FramesUntil(() =>
        {
            if (PlayerHp <= 100 - fish.Row.Damage / 2) return true;
            PlayerHp = 100;
            Entities.PlaceUnit(Player, new(15, Floor + 4));
            return false;
        }, 7 * 60);
        Assert.True(fish.Timers.attackTimer > 0, "It was not the fish that hurt him.");
    }

    [Theory, InlineData(1), InlineData(-1)]
    public void ASunkenRockIsNoSafePlace(int side)
    {
        Draw([.. Enumerable.Repeat("#" + new string('~', 28) + "#", 8)]);
        foreach (var cell in Grid.Box(Floor, 15 + 3 * side, 4, 1)) Put(cell, Stone);
        AddPlayer(15.5f);
        Enraged(Add(PIRANHA, 15.5f + 8 * side));
        AwaitHarmToPlayer(seconds: 5);
    }

    /// <summary>Otherwise it would leap out and fall back, again and again.</summary>
    [Theory, InlineData(PIRANHA), InlineData(DRAGONFISH)]
    public void ItStaysBelowTheSurfaceOfAPondThatHasSunk(int species)
    {
        const int LittleWater = 60;
        Draw("#" + new string(' ', 20) + "#", "#" + new string('~', 20) + "#");
        foreach (var cell in Grid.Box(Floor + 1, 1, 1, 20)) cell.WriteLiquids(LittleWater, 0);
        AddPlayer(40);
        var fish = Add(species, 10.5f);
        for (int second = 0; second < 60; second++)
        {
            Frames(60);
            Assert.True(fish.IsInLiquid, $"After {second} seconds it is in the air, at {fish.Place}.");
        }
    }

    [Fact]
    public void OnLandItOnlyFlops()
    {
        AddPlayer(20);
        var fish = Enraged(Add(DRAGONFISH, new Vector2(28, Floor + 3)));
        Frames(120);
        Assert.InRange(fish.Place.X, 25.9f, 30.1f);
        Assert.Equal(Floor, fish.Place.Y, tolerance: 0.05f);
    }
}
