using Thornveil.Network;

namespace Thornveil.Tests;

public sealed class GateTests : WorldFixture
{
    const int Gate = 250000, Row = 490, Column = 20;

    [Fact]
    public void TheGateLeadsToANewWorldOnlyWhenThePlayerAgrees()
    {
        var gate = Footprint.For(Grid[Row, Column], Gate).Write();
        TileManager.Instance.Interactive(gate.Entity);
        UseFixture.Answer<PanelAlert>(button: "[CLK]BtnLeft");
        Assert.True(QuickStart.IsPlaying);

        TileManager.Instance.Interactive(gate.Entity);
        UseFixture.Answer<PanelAlert>();
        FramesUntil(() => !QuickStart.IsPlaying);
        UntilPlaying();
        Assert.NotEqual(Gate, Grid[Row, Column].TileId);
    }

    [Fact]
    public void AGuestIsToldThatItIsTheHostsAndIsNotAsked()
    {
        var gate = Footprint.For(Grid[Row, Column], Gate).Write();
        NetGameManager.Role = NetRole.Joined;
        TileManager.Instance.Interactive(gate.Entity);
        Frames(5);
        Assert.Null(Views.GetActiveView<PanelAlert>());
        Assert.Contains("房主", LastTip);
    }
}
