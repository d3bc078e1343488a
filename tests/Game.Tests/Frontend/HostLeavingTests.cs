using Thornveil.Network;

namespace Thornveil.Tests;

public sealed class HostLeavingTests : RoomFixture
{
    [Fact]
    public void GuestsStandStillForTheHostsLastSaveAndPlayOnWhenItFails()
    {
        BecomeHost();
        Admit("ann");
        var copy = SentTo("ann");
        string obstacle = Path.Combine(SaveConst.archivePath, "Saving");
        File.WriteAllText(obstacle, "a file where the save needs a folder");
        Views.ShowView<PanelGameSettings>();
        Seconds(1);
        HudFixture.Click(Views.GetActiveView<PanelGameSettings>()!.skin.FindDeep("[CLK]BtnGameWorldBackMainMenu")!);
        HudFixture.Click(Views.GetActiveView<PanelAlert>()!.skin.FindDeep("[CLK]BtnRight")!);
        FramesUntil(() => !Saves.IsSaving && !Saves.LastSaveSucceeded);
        Frames(2);
        var told = Sent.Where(sent => sent.Payload[0] == ThornveilNetworkSession.H2R_HostSaving).ToList();
        File.Delete(obstacle);

        BeginAsGuest();
        Replay(copy);
        UntilPlaying();
        Assert.Equal([true, false], told.Select(StandsStillAfter));

        bool StandsStillAfter(RelayEventPacket packet)
        {
            Relay.Post(packet.Scope, HostUid, packet.Payload);
            Frames(2);
            return !World.GetSystem<Engine.Entities.SimulationGroup>().Enabled;
        }
    }
}
