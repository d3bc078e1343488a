using Engine.Entities;
using Engine.Graphics;
using Thornveil.MapEditor;
using ThornveilRenderCameraComponent;
using ThornveilRenderCameraSystem;
using ThornveilTileComponent;

namespace Thornveil.Tests;

public class CellWindowTests : PictureWorld
{
    [Theory]
    [InlineData(100.2f, 50.7f, 81, 118, 39, 62)]
    [InlineData(100.5f, 50f, 81, 118, 38, 61)]
    [InlineData(101.5f, 50f, 83, 120, 38, 61)]
    [InlineData(3f, 126f, 0, 21, 114, 127)]
    public void OnlyTheCellsAroundTheCameraAreDrawn(float x, float y, int firstJ, int lastJ, int firstI, int lastI)
    {
        LookAt(200, 20);
        LookAt(x, y);

        var drawn = Entities.Query().Any<RenderTileSignComponent, RenderWallSignComponent>().ToList().Select(cell => Grid[cell]);
        Assert.Equal(Grid.Box(firstI, firstJ, lastI - firstI + 1, lastJ - firstJ + 1), drawn);
    }

    [Theory]
    [InlineData(50, 50, 200, 50, 54)]
    [InlineData(2, 1, 200, 15, 8)]
    [InlineData(199, 99, 200, 185, 92)]
    [InlineData(10, 50, 20, 15, 54)]
    public void TheCameraLooksAboveThePlayerAndStaysInsideTheWorld(float x, float y, float worldWidth, float cameraX,
        float cameraY) =>
        Assert.Equal(new(cameraX, cameraY), RenderCameraMoveSystem.CenterFor(new(x, y), new(30, 16), new(worldWidth, 100)));

    [Fact]
    public void ALargeTileIsDrawnWhileAnyOfItsCellsIsInTheWindow()
    {
        var root = Put(50, 80, Fireplace);
        LookAt(100, 50, frames: 8);
        Assert.NotEmpty(PiecesOf(root));
        Assert.Equal(1, Count<TileLightMeshComponent>());

        LookAt(101, 50);
        Assert.Equal((0, 0, 912), (Count<CellPictureComponent>(), Count<TileLightMeshComponent>(),
            Count<RenderTileSignComponent>()));
    }

    [Fact]
    public void AChangedCellIsNeverEmptyNorDrawnTwice()
    {
        var cell = Put(50, 100, Mud);
        LookAt(100, 50);
        var before = PiecesOf(cell)[0].Quad.Look;

        cell.RequestChange(TileTypeConst.Stone, 0);
        for (int frame = 0; frame < 6; frame++)
        {
            Frames(1);
            Assert.Single(PiecesOf(cell), piece => piece.Stratum == Stratum.Body);
        }
        Assert.NotEqual(before, PiecesOf(cell)[0].Quad.Look);
    }

    [Fact]
    public void AHoleItsBordersAndTheWallBehindAppearInOneFrame()
    {
        foreach (var cell in Grid.Box(48, 98, 5, 5))
        {
            Put(cell.I, cell.J, Stone);
            cell.WriteWall(WallTypeConst.NatureStone);
        }
        LookAt(100, 50);
        var dug = Grid[50, 100];

        dug.RequestChange(TileTypeConst.Empty, 0);
        var frames = Enumerable.Range(0, 5).Select(_ =>
        {
            Frames(1);
            return (Hole: PiecesOf(dug).Count == 0, Border: PiecesOf(dug.Above.Left).Count > 1,
                Wall: PiecesOf(dug, isWall: true).Count > 0);
        }).ToList();

        Assert.Equal([.. Enumerable.Repeat((false, false, false), 3), (true, true, true), (true, true, true)], frames);
    }

    [Fact]
    public void AnEditorWithoutACameraIsToldOnce()
    {
        using var editor = new World(typeof(AddRenderTileSignSystem));
        WorldTileContextResolver.Register(editor, TileManager.Instance);
        editor.Update();
        editor.Update();
        WorldTileContextResolver.Unregister(editor);

        Assert.Contains("缺少 RenderCamera Entity，已停止 AddRenderTileSignSystem", Assert.Single(Complaints));
    }

    [Fact]
    public void OneMirrorCameraRunsAndOnlyWhileAMirrorIsInTheWindow()
    {
        const short MirrorWall = 3;
        Grid[50, 100].WriteWall(MirrorWall);
        foreach (var (column, cameras) in new[] { (30, 0), (100, 1), (170, 0), (100, 1) })
        {
            LookAt(column, 50);
            var below = Camera.Main!.Object.Children;
            Assert.Equal(cameras, below.Count(child => child is { Name: nameof(MirrorCamera), Active: true }));
        }
    }

    [Fact]
    public void AViewIsTakenAwayWithItsTileAndWithItsCell()
    {
        var dug = Put(50, 100, Chest);
        var left = Put(50, 104, Chest);
        LookAt(100, 50);
        var view = TileManager.Instance.GetTileGoByTileIndex(dug.Index)!;

        dug.RequestChange(TileTypeConst.Empty, 0);
        Frames(5);
        Assert.False(view.ActiveInHierarchy);
        Assert.NotNull(TileManager.Instance.GetTileGoByTileIndex(left.Index));

        LookAt(200, 50);
        Assert.Equal(0, TileManager.Instance.ViewCount);
    }

    [Theory]
    [InlineData(Torch, false), InlineData(Torch, true), InlineData(Chest, false), InlineData(Chest, true)]
    public void AHighlightWaitsForThePictureUnlessItIsTakenBack(int tile, bool isTakenBack)
    {
        var cell = Put(50, 200, tile);
        bool IsHighlighted() => TileManager.Instance.GetTileGoByTileIndex(cell.Index)?.Get<SurfaceBase>()!.Highlighted
            ?? Entities.Get<CellPictureComponent>(PictureOf(cell)).layer == RenderLayers.TileHighLight;

        cell.Add<AddTileHightlightComponent>();
        LookAt(100, 50);
        cell.Mark<RemoveTileHightlightComponent>(isTakenBack);
        LookAt(200, 50);
        Assert.Equal(!isTakenBack, IsHighlighted());

        cell.Add<RemoveTileHightlightComponent>();
        Frames(1);
        Assert.False(IsHighlighted());
    }
}
