using ThornveilCreatureComponent;
using ThornveilCreatureSystem;

namespace Thornveil.Tests;

/// <summary>
/// Each land shows the path that is expected from S to E: o is a point that is walked or flown to, ^ the landing of a jump
/// up, > of a jump across and v of a drop. The end is drawn as E only where the path does not reach it.
/// </summary>
public sealed class PathTests : CreatureStage
{
    static readonly CreatureData Walker = new() { JumpHeight = 2, JumpWidth = 3, DropHeight = 3 };

    public static TheoryData<string> OnFoot =>
    [
        """
        .S.........o.
        """,
        """
        .......^...o.
        ....^.o######
        .S.o#########
        """,
        """
        .S.o..>...o.
        ####..######
        ####..######
        ####..######
        ####..######
        """,
        """
        .S.o......
        ####......
        ####......
        ####v...o.
        """,
        """
        ......#....
        ......#....
        .S....#..E.
        """,
        """
        .S........E.
        ####.....###
        ####.....###
        ####.....###
        ####.....###
        """,
    ];

    [Theory, MemberData(nameof(OnFoot))]
    public void AWalkersPathHoldsItsTakeOffsAndLandings(string picture)
    {
        var (start, end) = Build(picture);
        var search = new WalkingSearch();
        search.Refresh(Grid);
        var path = new List<CreatureMovingPathData>();
        search.Find(start, end, new(start.J + 0.05f, start.I, 0.9f, 0.9f), Walker, mustGetBack: false, path);
        Assert.Equal(picture, Show(picture, path));
    }

    [Theory, InlineData(0.8f, 0.8f), InlineData(2.8f, 1.8f)]
    public void AFlyerRoundsTheCornerWithItsWholeBodyAndASwimmerTakesTheSameWay(float width, float height)
    {
        var (start, end) = Build("""
            ####################
            #..................#
            #..S...............#
            #..................#
            #############......#
            #..................#
            #..E...............#
            #..................#
            """);
        foreach (var cell in Grid.Box(Floor, 0, 8, 20).Where(cell => cell.IsEmpty)) cell.WriteLiquids(128, 0);
        var flown = Find(FloatingSearch.ForFlyers());

        Assert.Equal(flown, Find(FloatingSearch.ForSwimmers()));
        Assert.Contains(flown, point => point.Column >= 13 + (int)(width / 2));
        Assert.All(flown, point => Assert.DoesNotContain(
            Grid.Box((int)point.Row, (int)point.Column - (int)(width / 2), (int)height + 1, (int)width + 1),
                cell => cell.IsFullBlock));
        Assert.True(Vector2.Distance(flown[^1].pos, new(end.I, end.J)) <= width / 2 + 0.1f);

        List<CreatureMovingPathData> Find(FloatingSearch search)
        {
            var path = new List<CreatureMovingPathData>();
            search.Map.Refresh(Grid);
            search.Find(start, end, new(width, height), path);
            return path;
        }
    }

    [Theory]
    [InlineData(15.5f, 10.5f, false), InlineData(11.9f, 10.5f, true), InlineData(15.5f, 13.5f, true)]
    [InlineData(15.5f, 11.2f, false), InlineData(10.5f, 2, false), InlineData(10.5f, 60, true), InlineData(-1, 10.5f, false)]
    public void ABlockOrTheEdgeOfTheWorldCutsALineOfSight(float x, float y, bool isClear)
    {
        Put(Grid[10, 12], Stone);
        Assert.Equal(isClear, CreatureTileRayUtil.HasClearLineOfSight(new(10.5f, 10.5f), new(x, y)));
    }

    /// <summary>Without an E, the end is the point furthest to the right.</summary>
    static (Spot Start, Spot End) Build(string picture)
    {
        var marks = Draw([.. picture.Replace('v', '.').Replace('o', 'O').Split('\n')]);
        var rows = picture.Split('\n');
        int last = Array.IndexOf(rows, rows.MaxBy(row => row.LastIndexOf('o')));
        var end = marks.TryGetValue('E', out var goal)
            ? new Spot((int)goal.Y, (int)goal.X)
            : new Spot(Floor + rows.Length - 1 - last, rows[last].LastIndexOf('o'));
        return (new((int)marks['S'].Y, (int)marks['S'].X), end);
    }

    static string Show(string picture, List<CreatureMovingPathData> path)
    {
        var rows = picture.Split('\n').Select(row => row.Select(sign => "o>^v".Contains(sign) ? '.' : sign).ToArray()).ToArray();
        foreach (var point in path)
        {
            ref char sign = ref rows[Floor + rows.Length - 1 - (int)point.Row][(int)point.Column];
            if (sign != 'S') sign = "o>^v"[(int)point.way];
        }

        return string.Join('\n', rows.Select(row => new string(row)));
    }
}
