using ThornveilCreatureSystem;
using ThornveilUnitComponent;
using static Thornveil.CreatureIDConst;

namespace Thornveil.Tests;

/// <summary>Calm animals and pits, most of them no deeper than they can jump.</summary>
public sealed class PitTests : CreatureStage
{
    const int Pit = 30, Depth = 2, Rim = Floor + Depth;

    [Theory, InlineData(BOAR, 2), InlineData(OSTRICH, 2), InlineData(BISON, 3), InlineData(TREESPIRIT, 2)]
    public void AStrollToTheFootOfAWallComesToAnEnd(int species, int width)
    {
        Dig(width);
        var animal = Add(species, Pit + width / 2f);
        SetOut(animal, new(Floor, Pit));
        FramesUntil(() => animal.IsGrounded && animal.Place.Y > Rim - 0.1f, 60 * 60);
    }

    [Theory, InlineData(ANGORA), InlineData(ALPACA), InlineData(SLIME_ICE)]
    public void AStrollToAShutDoorComesToAnEnd(int species)
    {
        Draw("#              ###", "#                #", "#                #");
        Tiles.PlaceTile(Floor, 15, Door, force: true);
        AddPlayer(40);
        var animal = Add(species, 12);
        animal.HeadFor(new(Floor, 15));
        FramesUntil(() => animal.Place.X < 8, 3 * 60 * 60);
    }

    /// <summary>The leaf stands back a little from the edge of the goal's cell.</summary>
    [Theory, InlineData(ANGORA), InlineData(BOAR), InlineData(SKELETON)]
    public void WhoHasComeToAShutDoorHasArrived(int species)
    {
        Tiles.PlaceTile(Floor, 15, Door, force: true);
        AddPlayer(40);
        var animal = Add(species, 20);
        animal.Timers.stateKeepTimer = 100;
        animal.HeadFor(new(Floor, 16));
        FramesUntil(() => animal.Path.Count > 0, 60);
        FramesUntil(() => animal.Path.Count == 0, 10 * 60);
    }

    /// <summary>Nothing but the mood tells it to: this one is held where it is.</summary>
    [Fact]
    public void WithItsNextMoodAnAnimalGivesUpAGoalThatItCannotReach()
    {
        AddPlayer(40);
        var angora = Add(ANGORA, 20);
        var outOfReach = new Spot(Floor, 21);
        SetOut(angora, outOfReach);
        angora.Timers.beStunTimer = 60;
        FramesUntil(() => angora.Goal != outOfReach, 25 * 60);
    }

    /// <summary>Its right bank is too high, and the one to the left a tile above the water.</summary>
    [Theory]
    [InlineData(ALPACA), InlineData(BOAR), InlineData(BISON), InlineData(OSTRICH), InlineData(GIANTANGORA), InlineData(HYENA)]
    [InlineData(ONIONMONSTER), InlineData(GHOUL), InlineData(SKELETON), InlineData(SLIME), InlineData(SPIDER)]
    public void ACalmAnimalClimbsOutOfAPondAndStaysOut(int species)
    {
        string water = new('~', 8), air = new(' ', 8), left = new('#', 40), right = new('#', 48);
        Draw(
            new string(' ', 40) + air + right,
            new string(' ', 40) + air + right,
            left + air + right,
            left + water + right,
            left + water + right,
            left + water + right);
        AddPlayer(new Vector2(10, Floor + 4));
        Entities.Add<UnitInvincibleComponent>(Player);
        var animal = Add(species, new Vector2(44, Floor + 1));
        FramesUntil(() => animal.IsGrounded && animal.Place.Y > Floor + 3.9f, 60 * 60);
        for (int second = 0; second < 60; second++)
        {
            Frames(60);
            Assert.False(animal.IsInLiquid);
        }
    }

    /// <summary>A body this wide slips past a step, and lands lower than it meant to.</summary>
    [Fact]
    public void AnOstrichComesDownAStaircase()
    {
        const int Steps = 12, Top = Floor + Steps;
        Draw([.. Enumerable.Range(0, Steps).Select(row => new string(' ', 32 - row) + new string('#', 64 + row))]);
        AddPlayer(new Vector2(60, Top));
        var animal = Add(OSTRICH, new Vector2(36, Top));
        animal.Timers.stateKeepTimer = 100;
        SetOut(animal, new(Floor, 10));
        FramesUntil(() => animal.Place.Y < Floor + 0.1f, 60 * 60);
    }

    [Theory]
    [InlineData(ONIONMONSTER), InlineData(TREESPIRIT), InlineData(HERMITCRAB), InlineData(GIANT_HERMITCRAB), InlineData(ANGORA)]
    [InlineData(HYENA), InlineData(DARK_ALPACA_RIDER), InlineData(STONE_ALPACA), InlineData(STONE_CHEST)]
    public void NobodyStrollsOverAGapInAHighArc(int species)
    {
        const int Deep = 14, Level = Floor + Deep;
        const float Highest = 4;
        int gap = ConfigManager.Instance.CreatureDataMap[species].JumpWidth;
        Draw([.. Enumerable.Repeat(new string('#', Pit) + new string(' ', gap) + new string('#', Pit), Deep)]);
        AddPlayer(new Vector2(5, Level));
        const int Left = Pit - 4;
        int right = Pit + gap + 4;
        Assert.InRange(HeightOfTheLeap(Left, right), 0.1f, Highest);
        Assert.InRange(HeightOfTheLeap(right, Left), 0.1f, Highest);

        float HeightOfTheLeap(int from, int to)
        {
            var animal = Add(species, new Vector2(from, Level));
            animal.Timers.stateKeepTimer = 100;
            SetOut(animal, new(Level, to));
            FramesUntil(() => !animal.IsGrounded, 10 * 60);
            float highest = 0;
            FramesUntil(() =>
            {
                highest = MathF.Max(highest, animal.Place.Y - Level);
                return animal.IsGrounded;
            });
            Assert.Equal(Level, animal.Place.Y, 0.01f);
            animal.Add<UnitDestroyComponent>();
            return highest;
        }
    }

    /// <summary>It could drop in, but not climb out. Down a cliff it does go, for from there it can go on.</summary>
    [Theory, InlineData(HERMITCRAB), InlineData(ALPACA), InlineData(GIANTANGORA)]
    public void NobodyStrollsIntoAPitForGood(int species)
    {
        const int Deep = 6, Level = Floor + Deep, Cliff = Pit + 20;
        Draw([.. Enumerable.Repeat(new string('#', Pit) + "      " + new string('#', Cliff - Pit - 6), Deep)]);
        AddPlayer(new Vector2(Pit - 18, Level));
        Assert.Equal(Level, EndOfAStroll(from: Pit - 4, to: Pit + 3), 0.01f);
        Assert.Equal(Floor, EndOfAStroll(from: Cliff - 4, to: Cliff + 3), 0.01f);

        float EndOfAStroll(int from, int to)
        {
            var animal = Add(species, new Vector2(from, Level));
            animal.Timers.stateKeepTimer = 100;
            SetOut(animal, new(Floor, to));
            Frames(15 * 60);
            return animal.Place.Y;
        }
    }

    /// <summary>Between two walls there is some room, but at the foot of a step only two columns.</summary>
    [Fact]
    public void WhoeverIsLockedUpStaysWhereHeHasSomeRoom()
    {
        const int Step = 3;
        string[] yard = [.. Enumerable.Repeat("#        #", 8), .. Enumerable.Repeat("#######  #", Step)];
        Draw([.. yard.Select(row => new string(' ', Pit) + row)]);
        AddPlayer(new Vector2(Pit - 18, Floor));
        var crab = Add(HERMITCRAB, new Vector2(Pit + 3, Floor + Step));
        crab.Timers.stateKeepTimer = 100;
        SetOut(crab, new(Floor, Pit + 8));
        Frames(15 * 60);
        Assert.Equal(Floor + Step, crab.Place.Y, 0.01f);
    }

    /// <summary>No search would lead it out again: to a search it does not fit in there.</summary>
    [Theory]
    [InlineData(ALPACA, 1), InlineData(OSTRICH, 1), InlineData(BISON, 2), InlineData(GIANTANGORA, 2)]
    public void NobodySlipsIntoAPitThatIsNarrowerThanHimself(int species, int width)
    {
        Dig(width);
        var animal = Add(species, new Vector2(Pit - 5, Rim));
        Hit(animal, 0, stun: 5);
        Frames(2);
        Entities.PlaceUnit(animal.Entity, new(Pit + width / 2f, Rim + 0.5f));
        Frames(60);
        Assert.Equal(Rim, animal.Place.Y, 0.01f);
    }

    /// <summary>Otherwise he could shoot at it from there for as long as he likes.</summary>
    [Theory]
    [InlineData(BOAR, 2), InlineData(HYENA, 2), InlineData(GIANT_SKELETON, 2), InlineData(GIANT_FROG, 3), InlineData(ANCIENT_SLIME, 4)]
    public void AHunterGetsIntoAShaftThatIsJustWideEnoughForIt(int species, int width)
    {
        const int Deep = 2;
        Draw([.. Enumerable.Repeat(new string('#', Pit) + new string(' ', width) + new string('#', Pit), Deep)]);
        var bottom = new Vector2(Pit + width / 2f, Floor);
        AddPlayer(bottom);
        foreach (int start in (int[])[Pit - 6, Pit + width + 6])
        {
            var hunter = Enraged(Add(species, new Vector2(start, Floor + Deep)));
            FramesUntil(() =>
            {
                PlayerHp = 100;
                Entities.PlaceUnit(Player, bottom);
                return hunter.IsGrounded && hunter.Place.Y < Floor + 0.1f;
            }, 12 * 60);
            hunter.Add<UnitDestroyComponent>();
        }
    }

    /// <summary>With a path in hand, or a wanderer would choose another goal before the search begins.</summary>
    static void SetOut(Creature animal, Spot goal)
    {
        animal.Path.Replace([new(new(goal.I, goal.J), default)]);
        animal.HeadFor(goal);
    }

    static void Dig(int width)
    {
        Draw([.. Enumerable.Repeat(new string('#', Pit) + new string(' ', width) + new string('#', Pit), Depth)]);
        AddPlayer(new Vector2(Pit - 18, Rim));
    }
}
