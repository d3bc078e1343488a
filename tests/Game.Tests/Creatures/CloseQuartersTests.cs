using Engine.Physics;
using ThornveilCreatureSystem;
using static Thornveil.CreatureIDConst;

namespace Thornveil.Tests;

/// <summary>Hunters and a player who stands where he is hard to get at. The land drops by a step at column 30.</summary>
public sealed class CloseQuartersTests : CreatureStage
{
    const int Edge = 30, Watched = 5 * 60;

    public CloseQuartersTests() => Draw(new string('#', Edge));

    /// <summary>At the foot of the step, a pace from it, with a foot over its edge.</summary>
    public static IEnumerable<object[]> Stands =>
        from species in new[]
        {
            BOAR, BISON, TREESPIRIT, HERMITCRAB, OSTRICH, GREEDYCHEST, SKELETON, GIANT_GHOUL, SLIME, ANCIENT_SLIME,
            FALCON, WRAITH, ONIONMONSTER, FROG, SPIDER,
        }
        from offset in new[] { 0.5f, 1.2f, -0.1f }
        select new object[] { species, offset };

    [Theory, MemberData(nameof(Stands))]
    public void AHunterThatHasReachedHimStaysAndStrikesAgain(int species, float offset)
    {
        bool isAbove = offset < 0;
        var stand = new Vector2(Edge + offset, isAbove ? Floor + 1 : Floor);
        AddPlayer(stand);
        var hunter = Enraged(Add(species, new Vector2(isAbove ? Edge + 7 : Edge - 7, isAbove ? Floor : Floor + 1)));
        AwaitHarmToPlayer(seconds: 12);

        int hits = 0, turns = 0, poses = 0;
        var last = hunter.Figure;
        for (int frame = 0; frame < Watched; frame++)
        {
            PlayerHp = 100;
            Entities.PlaceUnit(Player, stand);
            Frames(1);
            if (PlayerHp < 100) hits++;
            if (hunter.Figure.faceLeft != last.faceLeft) turns++;
            if (hunter.Figure.loopAnima != last.loopAnima) poses++;
            last = hunter.Figure;
        }

        Assert.True(hits >= 2, $"It struck {hits} times.");
        Assert.True(turns <= 4 && poses <= 12, $"It turned {turns} times and changed its pose {poses} times.");
    }

    [Theory, InlineData(SKELETON, 0.5f), InlineData(SKELETON, -0.5f), InlineData(GIANT_GHOUL, 1), InlineData(GIANT_FROG, -1)]
    public void ABlowPushesHimAwayHoweverNearHeStands(int species, float offset)
    {
        AddPlayer(Edge + 20);
        Enraged(Add(species, Edge + 20 + offset));
        AwaitHarmToPlayer(seconds: 3);
        Assert.Equal(-MathF.Sign(offset), MathF.Sign(Entities.Get<Velocity>(Player).Linear.X));
    }

    [Theory, InlineData(BOAR), InlineData(GREEDYCHEST), InlineData(SKELETON_ARCHER), InlineData(TREESPIRIT)]
    public void BelowOneWhoIsOutOfReachItWaitsWithoutTwitching(int species)
    {
        foreach (var cell in Grid.Box(Floor, Edge, 6, 3)) Put(cell, Stone);
        AddPlayer(new Vector2(Edge + 1, Floor + 6));
        World.GetSystem<CreatureStuckRecoverySystem>().Enabled = false;
        var hunter = Enraged(Add(species, Edge + 7));
        Frames(5 * 60);

        int poses = 0;
        var last = hunter.Figure.loopAnima;
        for (int frame = 0; frame < Watched; frame++)
        {
            Frames(1);
            if (hunter.Figure.loopAnima != last) poses++;
            last = hunter.Figure.loopAnima;
        }

        Assert.InRange(poses, 0, 2);
    }

    [Fact]
    public void AnOnionMonsterNeverVanishesBehindItsVictim()
    {
        AddPlayer(Edge + 10);
        var monster = Enraged(Add(ONIONMONSTER, Edge + 18));
        for (int frame = 0; frame < 2 * Watched; frame++)
        {
            PlayerHp = 100;
            Frames(1);
            Assert.True(MathF.Abs(monster.Place.X - Entities.UnitBox(Player).Center.X) > 0.3f, $"It does after {frame} frames.");
        }
    }
}
