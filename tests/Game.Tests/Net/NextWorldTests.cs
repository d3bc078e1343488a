using Thornveil.Network;

namespace Thornveil.Tests;

public class NextWorldTests : RoomFixture
{
    /// <summary>His guests would play on in a land that is gone, and without bodies in the new one.</summary>
    [Fact]
    public void AHostWhoGoesThroughTheGateClosesHisRoomAndGoesOnAlone()
    {
        BecomeHost();
        Admit("ann");
        var here = Grid;

        Facade.Instance.SendCommand(CtrlName.WorldCtrl, WorldCtrl.CHANGE_WORLD);
        FramesUntil(() => !QuickStart.IsPlaying);
        UntilPlaying();
        Frames(5);

        Assert.NotSame(here, Grid);
        Assert.Equal(NetRole.Alone, NetGameManager.Role);
        Assert.Contains(Relay.Requests, request => request.ToJsonString().Contains(ControlCommand.Leave));
        Assert.False(UnitManager.Instance.GetLocalPlayer().IsNone);
        Assert.True(WorldCtrl.Instance.IsOwnWorld);
    }
}
