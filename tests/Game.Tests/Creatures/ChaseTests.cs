using ThornveilCreatureComponent;
using ThornveilCreatureSystem;
using static Thornveil.CreatureIDConst;

namespace Thornveil.Tests;

/// <summary>Mind, search, gait and physics together. C is the creature and P the player.</summary>
public sealed class ChaseTests : CreatureStage
{
    const int Table = 60000, Stair = 100001, Trapdoor = 210005;

    /// <summary>Over the cellar.</summary>
    const int Ground = Floor + 5;

    static readonly Dictionary<string, string[]> Lands = new()
    {
        ["level"] = ["    C         P     "],
        ["steps"] =
        [
            "              P     ",
            "           #########",
            "    C   ############",
        ],
        ["cliff"] =
        [
            "    C               ",
            "########            ",
            "########            ",
            "########            ",
            "########      P     ",
        ],
        ["gap"] =
        [
            "    C         P     ",
            "########  ##########",
            "########  ##########",
            "########  ##########",
            "########  ##########",
        ],
        ["wall"] =
        [
            "        ##          ",
            "    C   ##    P     ",
        ],
        ["bridge"] =
        [
            "    C         P     ",
            "########==========##",
            "########          ##",
            "########          ##",
        ],
        ["loft"] =
        [
            "              P     ",
            "         ========   ",
            "    C               ",
        ],
        ["hatch"] =
        [
            "     C              ",
            "###=====############",
            "##                ##",
            "##                ##",
            "##            P   ##",
        ],
    };

    public static IEnumerable<object[]> Chases =>
        from species in new[]
        {
            BOAR, SLIME, SKELETON, BAT, OSTRICH, TREESPIRIT, GIANT_FALCON, FROG, SPIDER, HYENA, ONIONMONSTER, GREEDYCHEST,
            ANCIENT_SLIME, GIANT_HERMITCRAB, GIANTANGORA, WRAITH, HAWK,
        }
        from land in Lands.Keys
        from mirrored in new[] { false, true }
        where (species, land) != (SKELETON, "gap")

        // It leaps at him, floor or no floor.
        where (species, land) != (GIANTANGORA, "hatch")
        select new object[] { species, land, mirrored };

    [Theory, MemberData(nameof(Chases))]
    public void AnAngryCreatureReachesAndHurtsThePlayer(int species, string land, bool mirrored)
    {
        var marks = Draw([.. Lands[land].Select(row => mirrored ? string.Concat(row.Reverse()) : row)]);
        AddPlayer(marks['P']);
        Enraged(Add(species, marks['C']));
        AwaitHarmToPlayer(seconds: 12);
    }

    /// <summary>On a fast screen it stands there for some frames before it has a new path.</summary>
    [Fact]
    public void AGiantAngoraIsNotFlungOffTheLedgeOnWhichItLands()
    {
        const int FramesASecond = 144;
        var marks = Draw(
            "                  P   ",
            "              ######  ",
            "         ###          ",
            "    C         ###     ");
        AddPlayer(marks['P']);
        Enraged(Add(GIANTANGORA, marks['C']));
        float before = PlayerHp;
        for (int frame = 0; frame < 8 * FramesASecond && PlayerHp == before; frame++) World.Update(1f / FramesASecond);
        Assert.True(PlayerHp < before);
    }

    [Theory, InlineData(BOAR), InlineData(SLIME), InlineData(BAT)]
    public void ItTakesTheLastStepWhereverInHisCellThePlayerStands(int species)
    {
        AddPlayer(20);
        var hunter = Enraged(Add(species, 18));
        for (float x = 20; x < 21; x += 0.2f)
            foreach (float side in new[] { -1.6f, 1.6f })
            {
                Entities.PlaceUnit(Player, new(x, Floor));
                Entities.PlaceUnit(hunter.Entity, new(x + side, Floor));
                PlayerHp = 100;
                AwaitHarmToPlayer(seconds: 4);
            }
    }

    /// <summary>Without hopping on the spot at each.</summary>
    [Theory, InlineData(SKELETON, false), InlineData(SKELETON, true), InlineData(GHOUL, false), InlineData(GHOUL, true)]
    public void TheUndeadTakeThreeStepsInOneGo(int species, bool mirrored)
    {
        string[] land =
        [
            "          P   ",
            "        ######",
            "      ########",
            " C  ##########",
        ];
        var marks = Draw([.. land.Select(row => mirrored ? string.Concat(row.Reverse()) : row)]);
        AddPlayer(marks['P']);
        Enraged(Add(species, marks['C']));
        AwaitHarmToPlayer(seconds: 5);
    }

    [Theory, InlineData(ALPACA), InlineData(ANGORA), InlineData(SLIME), InlineData(SLIME_ICE)]
    public void WhoStrollsOntoTheStairsToACellarIsNotCaughtThere(int species)
    {
        Draw(
            "########        ",
            "#      #        ",
            "#      #        ",
            "#      #        ",
            "#      #        ",
            "#               ",
            "#               ",
            "#               ");
        for (int step = 0; step < 6; step++) Put(Grid[Floor + 3 - step / 2, 1 + step], Stair);
        AddPlayer(60);
        var animal = Add(species, new Vector2(3.5f, Floor + 4));
        FramesUntil(() => animal.Place.X > 8, 3 * 60 * 60);
    }

    /// <summary>It could not jump out of the cellar, which would fill up with all that lives around it.</summary>
    [Theory]
    [InlineData(ALPACA, Platform), InlineData(ANGORA, Platform), InlineData(SLIME, Platform), InlineData(BOAR, Platform)]
    [InlineData(ALPACA, Trapdoor), InlineData(ANGORA, Trapdoor), InlineData(SLIME, Trapdoor), InlineData(BOAR, Trapdoor)]
    public void AStrollLeadsOverAHatchAndNotThroughIt(int species, int hatch)
    {
        const int Minutes = 3;
        BuildCellar(hatch);
        AddPlayer(60);
        var animal = Add(species, new Vector2(9, Ground));
        bool hasLeft = false;
        for (int second = 0; second < Minutes * 60; second++)
        {
            Frames(60);
            Assert.False(animal.Place is { X: > 1 and < 17, Y: < Ground - 0.5f }, "It is in the cellar.");
            hasLeft |= animal.Place.X is < 7 or > 11;
        }

        Assert.True(hasLeft);
    }

    [Theory, InlineData(SKELETON), InlineData(GHOUL)]
    public void AShutTrapdoorKeepsOutWhoIsAfterHim(int species)
    {
        BuildCellar(Trapdoor);
        AddPlayer(5);
        Enraged(Add(species, new Vector2(9, Ground)));
        Frames(20 * 60);
        Assert.Equal(100, PlayerHp);
    }

    /// <summary>The search takes a table for open air.</summary>
    [Theory, InlineData(SKELETON), InlineData(BOAR), InlineData(GHOUL)]
    public void ItComesDownFromATableOnAStep(int species)
    {
        var marks = Draw(
            "             C        ",
            "                      ",
            "############          ",
            "##############     P  ");
        Tiles.PlaceTile(Floor + 1, 12, Table, force: true);
        AddPlayer(marks['P']);
        Enraged(Add(species, marks['C']));
        AwaitHarmToPlayer(seconds: 8);
    }

    [Fact]
    public void AFlyerFindsItsWayRoundCorners()
    {
        var marks = Draw(
            "################",
            "#  C           #",
            "#              #",
            "###########    #",
            "#              #",
            "#              #",
            "#  P           #");
        AddPlayer(marks['P']);
        Enraged(Add(BAT, marks['C']));
        AwaitHarmToPlayer(seconds: 15);
    }

    [Fact]
    public void APiranhaWaitsUntilThePlayerIsInTheWater()
    {
        var marks = Draw(
            "  P                 ",
            "####~~~~~~~~~~~~~~~#",
            "####~~~~~~~~~~c~~~~#",
            "####~~~~~~~~~~~~~~~#",
            "####~w~~~~~~~~~~~~~#");
        AddPlayer(marks['P']);
        var fish = Add(PIRANHA, marks['C']);
        Frames(300);
        Assert.True(fish.Target.IsNone);

        Entities.PlaceUnit(Player, marks['W']);
        AwaitHarmToPlayer(seconds: 20);
    }

    [Fact]
    public void AnAlpacaThatIsHitRunsAwayOverAStep()
    {
        Draw("                        ####################");
        AddPlayer(18);
        var alpaca = Add(ALPACA, 20);
        Hit(alpaca, 1);
        FramesUntil(() => alpaca.Place.X > 29, 240);
    }

    /// <summary>From the player's level, the floor of the cave would be nearer than the hillside.</summary>
    [Fact]
    public void AnAlpacaFleesUpASteepHillWithACaveInIt()
    {
        const int Plateau = 12, FirstRise = 20, Cave = 26;
        for (int j = 0; j < Grid.Width; j++)
        {
            int rise = Math.Clamp((j - FirstRise) / 2 * 2 + 6, 0, 24);
            foreach (var cell in Grid.Box(Floor, j, Plateau + rise, 1))
                if (j < Cave || cell.I > Floor + 4) Put(cell, Stone);
        }

        AddPlayer(new Vector2(13.5f, Floor + Plateau));
        var alpaca = Enraged(Add(ALPACA, new Vector2(FirstRise + 0.5f, Floor + Plateau + 6)));
        FramesUntil(() => alpaca.Place.X > FirstRise + 8, 8 * 60);
    }

    [Fact]
    public void AWalkerThatPushesAgainstAWallBacksOffAndTriesAgain()
    {
        Draw([.. Enumerable.Repeat("                    ##", 8)]);
        AddPlayer(60);
        var alpaca = Add(ALPACA, 18);
        alpaca.Timers.stateKeepTimer = 100;
        alpaca.State = CreatureAIStateType.Idle;
        alpaca.Goal = new(Floor, 30);
        alpaca.WantsPath = false;
        alpaca.Path.Replace([new(new(Floor, 30), default)]);

        FramesUntil(() => alpaca.Contacts.Right, 120);
        FramesUntil(() => alpaca.Place.X < 18, 120);
        FramesUntil(() => alpaca.Goal == new Spot(Floor, 30), 60);
    }

    /// <summary>It lands right beside the overhang, where a search believes that its head is in the rock.</summary>
    [Fact]
    public void AWalkerThatHasWedgedItselfGetsFreeOnlyByADetour()
    {
        var marks = Draw(
            "       ##         ",
            "       ######     ",
            "  P      #### C   ");
        AddPlayer(marks['P']);
        var recovery = World.GetSystem<CreatureStuckRecoverySystem>();
        recovery.Enabled = false;
        var skeleton = Enraged(Add(SKELETON, marks['C']));
        Frames(8 * 60);
        Assert.Equal(7, skeleton.Box.Right, 0.05f);

        recovery.Enabled = true;
        AwaitHarmToPlayer(seconds: 4);
    }

    /// <summary>With a hatch in the middle of its ceiling.</summary>
    static void BuildCellar(int hatch)
    {
        Draw(
            "########  ########",
            "#                #",
            "#                #",
            "#                #",
            "#                #");
        if (hatch == Trapdoor) Tiles.PlaceTile(Ground - 1, 8, Trapdoor, force: true);
        else foreach (var cell in Grid.Box(Ground - 1, 8, 1, 2)) Put(cell, hatch);
    }
}
