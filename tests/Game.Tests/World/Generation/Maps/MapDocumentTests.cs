using Thornveil.MapEditor;
using static Thornveil.Tests.SampleMaps;

namespace Thornveil.Tests;

public class MapDocumentTests
{
    [Fact]
    public void AChunkIsAnnouncedOnceAndStaysDirtyUntilItsLatestVersionWasShown()
    {
        var map = Empty(33, 3);
        var announced = new List<int>();
        map.ChunkChanged += announced.Add;

        Assert.False(map.SetCell(0, 32, default));
        map.SetCell(0, 32, MudCell);
        int sentToView = map.GetChunkVersion(1);
        map.SetCell(1, 32, MudCell);
        map.AcknowledgeWorldSync(1, sentToView);

        Assert.Equal([1], announced);
        Assert.Equal([1], map.DirtyChunks);
        map.AcknowledgeWorldSync(1, sentToView + 1);
        Assert.Empty(map.DirtyChunks);
        Assert.True(map.IsDirty);
    }

    [Fact]
    public void ShrinkingMovesWhatFitsAndDropsFurnitureWhole()
    {
        var source = Furnished();
        (source.Manifest.spawnI, source.Manifest.spawnJ) = (38, 2);

        var result = MapDocument.CloneResized(source, 3, 3);

        Assert.Equal("已裁切越界内容：跨格物件 1、标记 1", result.BuildDropSummary());
        Assert.Equal(source.GetCell(0, 0), result.Document.GetCell(0, 0));
        Assert.Equal(4, result.Document.Extras[4].cellIndex);
        Assert.Single(result.Document.Entities);
        Assert.Equal(-1, result.Document.Manifest.spawnJ);
        Assert.Equal([52, 53], MapDocument.CloneResized(source, 50, 40).Document.MultiTiles[52].occupiedCellIndices);
        Assert.Null(MapDocument.CloneResized(source, 33, 40).BuildDropSummary());
    }

    [Fact]
    public void AGestureIsUndoneAndRedoneAsOneStep()
    {
        var map = Empty();
        var history = new MapCommandStack();
        var stroke = new CellPatchBuilder(map);
        stroke.SetCell(0, 0, new() { tileType = 2 });
        stroke.SetCell(0, 0, MudCell);
        stroke.SetCell(1, 1, MudCell);
        stroke.SetCell(1, 1, default);
        var painted = stroke.Build(null);
        Assert.Equal([new MapCellPatch(0, default, MudCell)], painted.Patches);

        history.Execute(new CompositeMapEditCommand("放置", painted,
            new TileExtraPatchCommand(null, 0, null, new() { payload = [1] }),
            new MultiTilePatchCommand("家具", new() { occupiedCellIndices = [0] }, add: true),
            new ObjectPatchCommand("生物", new MapEntitySnapshot { guid = "a" }, add: true)), map);

        Assert.True(history.TryUndo(map));
        Assert.Equal((default, 0), Contents());
        Assert.True(history.TryRedo(map));
        Assert.Equal((MudCell, 3), Contents());

        history.TryUndo(map);
        history.PushExecuted(painted);
        Assert.False(history.CanRedo);

        (MapCell, int) Contents() => (map.GetCell(0, 0), map.Extras.Count + map.MultiTiles.Count + map.Entities.Count);
    }

    [Fact]
    public void AFillWeighsWhatItChangedAndNotWhatItCovered()
    {
        var map = Empty(64, 64);
        map.SetCell(3, 3, MudCell);
        var erasing = new CellPatchBuilder(map);
        erasing.Repaint(new(new(0, 0), new(63, 63)), _ => default);
        Assert.Equal(20, erasing.Build(null).EstimatedBytes);
    }

    [Fact]
    public void ErasingOneOfTwoEntitiesWithTheSameGuidNeverLeavesItStanding()
    {
        var map = Empty();
        var erased = new MapEntitySnapshot { guid = "a", x = 2 };
        map.Entities.AddRange(erased with { x = 1 }, erased);
        var command = new ObjectPatchCommand("", erased, add: false);

        command.Execute(map);
        Assert.Empty(map.Entities);
        command.Undo(map);
        Assert.Equal([erased], map.Entities);
    }

    [Theory]
    [InlineData(101, 0, 100)]
    [InlineData(3, 30 << 20, 2)]
    [InlineData(1, 64 << 20, 0)]
    public void TheHistoryForgetsItsOldestSteps(int steps, int bytesEach, int kept)
    {
        var history = new MapCommandStack();
        var command = new ObjectPatchCommand("", new MapEntitySnapshot { payload = new byte[bytesEach] }, add: true);
        for (int n = 0; n < steps; n++) history.PushExecuted(command);
        Assert.Equal(kept, history.UndoCount);
    }
}
