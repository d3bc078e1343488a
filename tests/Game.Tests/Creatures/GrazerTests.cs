using ThornveilCreatureComponent;
using ThornveilCreatureSystem;
using static Thornveil.CreatureFigure;
using static Thornveil.CreatureIDConst;
using static ThornveilCreatureComponent.CreatureAIStateType;

namespace Thornveil.Tests;

public sealed class GrazerTests : CreatureStage
{
    [Fact]
    public void AFlyingAlpacaStaysWhereItWasLeftWhateverHappens()
    {
        AddPlayer(45);
        var alpaca = Add(FLY_ALPACA, 40.5f);
        Assert.Equal(new Spot(Floor, 40), alpaca.Goal);
        foreach (float x in new[] { 40.5f, 50.5f })
        {
            Entities.PlaceUnit(alpaca.Entity, new(x, Floor));
            Frames(10);
            Hit(alpaca, 1);
            Frames(12 * 60);
            Assert.InRange(alpaca.Place.X, x - 1, x + 1);
        }
    }

    /// <summary>It stops where the cell of its goal begins, a hair to the left of it.</summary>
    [Fact]
    public void AnAngoraStrollsAsFarToTheRightAsToTheLeft()
    {
        const int Column = 40, Strolls = 4000;
        AddPlayer(20);
        var angora = Add(ANGORA, Column - 0.01f);
        long columns = 0;
        for (int stroll = 0; stroll < Strolls; stroll++)
        {
            angora.Path.Clear();
            angora.Goal = new(Floor, Column);
            Goals.Stroll(angora);
            columns += angora.Goal.J;
        }

        Assert.Equal(Column, (double)columns / Strolls, tolerance: 0.35);
    }

    [Theory, InlineData(1), InlineData(-1)]
    public void AFleeingAlpacaWalksUpToAStep(int side)
    {
        foreach (var cell in Grid.Box(Floor, side > 0 ? 46 : 15, 1, 20)) Put(cell, Stone);
        AddPlayer(40.5f - 2 * side);
        var alpaca = Enraged(Add(ALPACA, 40.5f));
        Frames(45);
        Assert.Equal(side * alpaca.Row.WalkMaxVelocity, alpaca.Velocity.X, tolerance: 0.4);
    }

    [Theory, InlineData(OSTRICH, false), InlineData(TREESPIRIT, true)]
    public void ADodgedBlowIsAMissForTheOstrichButStillHangsOverTheTreeSpiritsTarget(int species, bool landsAtOnce)
    {
        AddPlayer(20);
        var striker = Enraged(Add(species, 23));
        FramesUntil(() => striker.Figure.actAnima == AnimationType.Attack, 5 * 60);
        float unhurt = PlayerHp;
        Entities.PlaceUnit(Player, new(striker.Place.X - 9, Floor));
        FramesUntil(() => striker.Figure.actAnima == AnimationType.None, 2 * 60);

        Entities.PlaceUnit(Player, striker.Place);
        Frames(4);
        Assert.Equal(landsAtOnce, PlayerHp < unhurt);
        AwaitHarmToPlayer(seconds: 4);
    }

    [Theory]
    [InlineData(OSTRICH, 5, PositiveAttack), InlineData(OSTRICH, 20, PassiveEscape), InlineData(TREESPIRIT, 60, PositiveAttack)]
    [InlineData(ICE_ALPACA, 1, PositiveEscape)]
    public void AHitMakesItFightOrFlee(int species, float damage, CreatureAIStateType answer)
    {
        AddPlayer(20);
        var victim = Add(species, 25);
        Hit(victim, damage);
        Frames(5);
        Assert.Equal(answer, victim.State);
    }
}
