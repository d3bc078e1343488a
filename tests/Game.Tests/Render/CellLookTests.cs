using System.Xml.Linq;
using Engine.Graphics;
using Engine.Resources;
using ThornveilRenderCameraComponent;
using ThornveilTileComponent;

namespace Thornveil.Tests;

public class CellLookTests : PictureWorld
{
    /// <summary>The cells around a corner that each piece's picture fills, upper row first.</summary>
    static readonly string[] Filled =
    [
        "...#", "..##", "..##", "..#.", ".#.#", "#.#.", ".#.#", "#.#.",
        ".#..", "##..", "##..", "#...", "###.", "##.#", "#.##", ".###",
    ];

    static readonly string[] Blob = ["#####", "#####", "##.##", "#####", "#####"];

    [Fact]
    public void EveryQuarterOfABlobWithAHoleGetsItsPiece()
    {
        // Two lines for each row of cells: their upper quarters, then their lower ones.
        const string Expected = """
            CONNER_TL EDGE_TR | EDGE_TL EDGE_TR | EDGE_TL EDGE_TR | EDGE_TL EDGE_TR | EDGE_TL CONNER_TR
            EDGE_LB - | - - | - - | - - | - EDGE_RB
            EDGE_LT - | - - | - - | - - | - EDGE_RT
            EDGE_LB - | - CAVE_TL | CAVE_TL CAVE_TR | CAVE_TR - | - EDGE_RB
            EDGE_LT - | - CAVE_TL | hole | CAVE_TR - | - EDGE_RT
            EDGE_LB - | - CAVE_BL | hole | CAVE_BR - | - EDGE_RB
            EDGE_LT - | - CAVE_BL | CAVE_BL CAVE_BR | CAVE_BR - | - EDGE_RT
            EDGE_LB - | - - | - - | - - | - EDGE_RB
            EDGE_LT - | - - | - - | - - | - EDGE_RT
            CONNER_BL EDGE_BR | EDGE_BL EDGE_BR | EDGE_BL EDGE_BR | EDGE_BL EDGE_BR | EDGE_BL CONNER_BR
            """;
        Paint(Blob);

        string Half(Cell cell, Quarter[] quarters) => cell.IsEmpty ? "hole"
            : string.Join(' ', quarters.Select(quarter => quarter.PieceFor(RenderTileMatUpdateComponent.Of(cell).same)?.ToString()
                ?? "-"));
        var lines = from i in Enumerable.Range(50, 5).Reverse()
                    from half in Quarter.All.Chunk(2)
                    select string.Join(" | ", Grid.Box(i, 100, 1, 5).Select(cell => Half(cell, half)));
        Assert.Equal(Expected.Split('\n'), lines);
    }

    [Theory]
    [InlineData("#####", "#####", "##.##", "#####", "#####")]
    [InlineData("##..#", ".####", "..#..", "###.#", "#...#")]
    public void EachCornerOfTheOutlineIsDrawnOnceByThePieceThatShowsItsCells(params string[] rows)
    {
        Paint(rows);
        LookAt(100, 50);

        var drawn = from cell in Grid.Box(50, 100, 5, 5)
                    from piece in PiecesOf(cell)
                    where piece.Stratum != Stratum.Body
                    let corner = piece.Quad.Corner + new Vector2(0.5f)
                    let name = Enum.GetValues<EdgePiece>().Single(name => GroundArt.Built.Cut(name, 0, 0) == piece.Quad.Look.B)
                    select $"{corner.Y} {corner.X} {Filled[(int)name]}";
        var outline = from cell in Grid.Box(50, 100, 6, 6)
                      let around = string.Concat(new[] { cell.Left, cell, cell.Below.Left,
                          cell.Below }.Select(one => one.IsEmpty ? '.' : '#'))
                      where around is not ("...." or "####")
                      select $"{cell.I} {cell.J} {around}";
        Assert.Equal(outline.Order(), drawn.Order());
    }

    [Fact]
    public void FallingSandHasAllFourCorners()
    {
        Put(60, 100, Sand);
        LookAt(100, 50);
        for (int frame = 0; frame < 20; frame++)
        {
            Frames(1);
            var corners = from cell in Grid.Box(30, 100, 31, 1)
                          from piece in PiecesOf(cell)
                          where piece.Stratum != Stratum.Body
                          let corner = piece.Quad.Corner + new Vector2(0.5f)
                          select Enum.GetValues<EdgePiece>().First(name =>
                              GroundArt.Natural.Cut(name, (int)corner.X, (int)corner.Y) == piece.Quad.Look.B);
            Assert.Equal([EdgePiece.CONNER_TL, EdgePiece.CONNER_TR, EdgePiece.CONNER_BL, EdgePiece.CONNER_BR], corners);
        }
    }

    [Fact]
    public void AWallDrawsTheBorderThatItsHiddenNeighbourCannot()
    {
        Grid[50, 100].WriteWall(WallTypeConst.Wood);
        Grid[50, 101].WriteWall(WallTypeConst.Wood);
        Put(50, 100, Brick);
        LookAt(100, 50);

        Assert.Empty(PiecesOf(Grid[50, 100], isWall: true));
        Assert.Equal(1 + 4, PiecesOf(Grid[50, 101], isWall: true).Count);
    }

    [Fact]
    public void WallsJoinTheirOwnKindSnowyRockBlendsInAndFencesHoldOnToBlocks()
    {
        var rock = Grid[10, 10];
        var fence = Grid[20, 20];
        rock.WriteWall(WallTypeConst.NatureStone);
        rock.Above.WriteWall(WallTypeConst.NatureStone);
        rock.Left.WriteWall(WallTypeConst.NatureSnowStone);
        fence.WriteWall(WallTypeConst.WoodenFence);
        Put(20, 19, Brick);
        Put(21, 20, Brick);

        Assert.Equal(new(Neighbours.T, Neighbours.T | Neighbours.L), RenderWallMatUpdateComponent.Of(rock));
        Assert.Equal(new(Neighbours.L, Neighbours.L), RenderWallMatUpdateComponent.Of(fence));
    }

    /// <summary>A wall is the number of the piece that it must get, in the order of the sheet, or # for none.</summary>
    [Theory]
    [InlineData("0#1..", "####1", "2###3")]
    [InlineData("0#1.#", ".#..#", ".#.03")]
    [InlineData("#....", "2#1.#", "..#..")]
    public void AWallHasPiecesInItsOuterCornersOnly(params string[] rows)
    {
        char Wanted(Cell cell) => rows[52 - cell.I][cell.J - 100];
        var walls = Grid.Box(50, 100, 3, 5).Where(cell => Wanted(cell) != '.').ToList();
        foreach (var cell in walls) cell.WriteWall(WallTypeConst.Stone);
        LookAt(100, 50);

        var sheet = GroundArt.Sheet("corner-stone", count: 4);
        char Drawn(Cell cell) => "#0123"[1 + Array.FindIndex(sheet, piece => Shows(cell, piece, isWall: true))];
        Assert.Equal(walls.Select(Wanted), walls.Select(Drawn));
    }

    [Fact]
    public void ACornerPieceMovesOnWhenTheWallIsBuiltFurther()
    {
        Grid[50, 100].WriteWall(WallTypeConst.Plaster);
        Grid[50, 101].WriteWall(WallTypeConst.Plaster);
        LookAt(100, 50);
        var upperRight = GroundArt.Sheet("corner-timber", count: 4)[1];
        Assert.True(Shows(Grid[50, 101], upperRight, isWall: true));

        Grid[50, 102].WriteWall(WallTypeConst.Plaster);
        Entities.Add<ReRenderWallSignComponent>(Grid[50, 102].Entity);
        Frames(4);
        Assert.Equal([102], Grid.Box(50, 100, 1, 3).Where(cell => Shows(cell, upperRight, isWall: true)).Select(cell => cell.J));
    }

    [Fact]
    public void VariantsTakeTurnsAlongARowAndALampKeepsItsFormWhenPutOut()
    {
        const int PaperLantern = 180004;
        string[] forms = ["paper-lantern", "paper-lantern-2", "paper-lantern-3"];
        // In this world of 256 columns, the first of them has the index 12900, which three divides.
        var lanterns = Enumerable.Range(100, 4).Select(column => Put(50, column, PaperLantern)).ToList();
        TileManager.Instance.SetTileExtraData(50, 101, new TileLightData { isOpen = false }.InCode());
        LookAt(100, 50);

        var pictures = forms.Concat(forms.Select(form => $"{form}-out"));
        Assert.Equal(["paper-lantern", "paper-lantern-2-out", "paper-lantern-3", "paper-lantern"],
            lanterns.Select(cell => pictures.Single(name => Shows(cell, Sprite.Load($"furniture/{name}")))));
    }

    [Fact]
    public void ATorchLeansOutFromTheBlockThatHoldsItUntilItHasAFloorOrAWall()
    {
        Put(50, 100, Brick);
        Put(50, 103, Brick);
        var torches = new[] { Put(50, 101, Ids.Torch), Put(50, 102, Ids.Torch) };
        LookAt(100, 50);
        float[] Leans() => [.. torches.Select(torch => MathF.Round(PiecesOf(torch).Single().Quad.Up.X, 1))];
        Assert.Equal([0.7f, -0.7f], Leans());

        Put(49, 101, Brick);
        Entities.Add<ReRenderTileSignComponent>(Grid[49, 101].Entity);
        Frames(4);
        Assert.Equal([0, -0.7f], Leans());

        torches[1].RequestWallChange(WallTypeConst.Wood, 0);
        Frames(5);
        Assert.Equal([0, 0], Leans());
    }

    [Fact]
    public void TurfThatGrowsJoinsTheStripBesideIt()
    {
        var grassy = Put(50, 100, Mud + TurfGrowthRules.StateGrass);
        var bare = Put(50, 101, Mud);
        LookAt(100, 50);
        var picture = PictureOf(bare);
        int Ends(Cell cell) => PiecesOf(cell).Count(piece => piece.Stratum == Stratum.Cap);
        Assert.Equal((2, 0), (Ends(grassy), Ends(bare)));

        bare.RequestChange(TileTypeConst.Mud, TurfGrowthRules.StateTurf);
        Frames(4);
        Assert.Equal((1, 1, picture), (Ends(grassy), Ends(bare), PictureOf(bare)));
    }

    [Fact]
    public void EveryTileAndWallOfTheTablesHasALookWhosePicturesExist()
    {
        var config = ConfigManager.Instance;
        CellLook?[] looks =
        [
            .. config.TileDataMap.Values.Where(tile => tile.HaveEcsObject)
                .Select(tile => CellLooks.FindTile(tile.Type, tile.State)),
            .. config.WallDataMap.Values.Select(wall => CellLooks.FindWall(wall.Type, 0)),
        ];
        Assert.All(looks, Assert.NotNull);

        var files =
            Directory.GetFiles(ContentFolder.Root, "*.png", SearchOption.AllDirectories).Select(Path.GetFileNameWithoutExtension);
        var named = Assets.Load<XDocument>("ground/looks")!.Descendants().Attributes()
            .Where(word => word.Name.LocalName is "picture" or "ore" or "frame" or "ridge" or "finds"
                or "corner" or "overgrowth");
        Assert.Empty(named.Select(word => word.Value).Except(files));
    }

    bool Shows(Cell cell, Sprite picture, bool isWall = false) =>
        PiecesOf(cell, isWall).Exists(piece => piece.Texture == picture.Texture && piece.Quad.Part == picture.Part);

    static void Paint(string[] rows)
    {
        foreach (var cell in Grid.Box(50, 100, 5, 5).Where(cell => rows[54 - cell.I][cell.J - 100] == '#'))
            Put(cell.I, cell.J, Brick);
    }
}
