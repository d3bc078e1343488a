using ThornveilTileSystem;

namespace Thornveil.Tests;

public sealed class GrowthAcrossVisitsTests() : WorldFixture(height: 64, width: 64)
{
    const int Row = 54;

    static IEnumerable<Cell> Bed => Enumerable.Range(0, 10).Select(k => Grid[Row, 3 + 3 * k]);

    [Fact]
    public void SaplingsOfTenMinutesGrowInVisitsOfEight()
    {
        foreach (var cell in Bed) Footprint.For(cell, Sapling).Write();
        for (int visit = 0; visit < 3; visit++)
        {
            Minutes(8);
            ComeBack();
        }
        Assert.DoesNotContain(Bed, cell => cell.TileId == Sapling);
    }

    [Fact]
    public void ComingBackEveryMinuteBringsOneCropInTen()
    {
        foreach (var cell in Bed) Footprint.For(cell, AppleTree).Write();
        int crops = 0;
        for (int minute = 0; minute < 10; minute++)
        {
            ComeBack();
            Minutes(1);
            crops += Bed.Count(tree => Tiles.TryHarvestTileFruit(tree.I, tree.J));
            Frames(2);
        }
        Assert.Equal(Bed.Count(), crops);
    }

    [Fact]
    public void BareMudStillGetsItsTurf()
    {
        Footprint.For(Grid[Row, 3], Mud).Write();
        ComeBack();
        FramesUntil(() => Grid[Row, 3].State != TurfGrowthRules.StateNormal, maxFrames: 1200);
    }

    /// <summary>In long frames: the slow clock does not care.</summary>
    void Minutes(int count)
    {
        for (int step = 0; step < 12 * count; step++) World.Update(TileUpdateSystem.INTERVAL_TIME / 12);
        Frames(10);
    }

    void ComeBack()
    {
        Save();
        Facade.Instance.SendCommand(CtrlName.WorldCtrl, WorldCtrl.INIT_WORLD_BEGIN);
        FramesUntil(() => WorldCtrl.Instance.IsWorldReady);
        Frames(5);
    }
}
