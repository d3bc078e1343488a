using Engine.Hosting;
using Thornveil.Network;
using ThornveilUnitComponent;

namespace Thornveil.Tests;

public sealed class HostLeavingTests : RoomFixture
{
    [Fact]
    public void AGuestWhoClosesHisWindowStillGetsWhatIsOnItsWay()
    {
        const int Apple = 70000000;
        BecomeGuest();
        ConfirmDealings(0);
        int had = Bag.GetItemCount(Apple);
        App.AskToClose();
        Frames(10);
        Assert.False(App.WantsToQuit);

        var his = new ReliableChannel(note => Say(HostUid, new H2P_ChannelNote(note)), sent => Replay([sent]));
        his.Hear(new(Taken: 0, Oldest: 0));
        his.Send(new MessageCodec().Write(new H2P_PickItem([new(Apple, 3)])).ToArray());
        ConfirmDealings(1);
        FramesUntil(() => App.WantsToQuit, maxFrames: 30);

        Reenter();
        Assert.Equal(had + 3, Bag.GetItemCount(Apple));
    }

    [Fact]
    public void AHostWhoClosesHisWindowStopsHisGuestsBeforeHeSaves()
    {
        BecomeHost();
        Admit("ann");
        Say("ann", new C2H_ChannelNote(new(Taken: 0, Oldest: 0)));
        App.AskToClose();
        Frames(10);
        Assert.Equal((false, 1), (App.WantsToQuit, Heard<H2R_HostSaving>().Count));

        // A guest who never answers does not hold him up for long.
        Seconds(3.5f);
        Assert.True(App.WantsToQuit);
    }

    [Theory]
    [InlineData(true), InlineData(false)]
    public void WhenTheComputerShutsDownHeSavesWithoutWaitingForHisGuests(bool canSave)
    {
        BecomeHost();
        Admit("ann");
        if (!canSave) File.WriteAllText(Path.Combine(SaveConst.archivePath, "Saving"), "a file where the save needs a folder");
        Assert.Equal(canSave, App.SaveAtOnce());
        Assert.False(App.WantsToQuit);
    }

    [Fact]
    public void WhoIsForcedOutKeepsHisWorldUntilItIsSaved()
    {
        BecomeHost();
        string obstacle = Path.Combine(SaveConst.archivePath, "Saving");
        File.WriteAllText(obstacle, "a file where the save needs a folder");
        ThornveilNetworkSession.Instance.ForceExitRoomToMainMenu("the relay has gone");
        Seconds(1);
        Answer("[CLK]BtnLeft");
        Assert.True(WorldCtrl.Instance.IsWorldReady);
        Assert.False(World.GetSystem<Engine.Entities.SimulationGroup>().Enabled);

        File.Delete(obstacle);
        Answer("[CLK]BtnLeft");
        Assert.False(WorldCtrl.Instance.IsWorldReady);

        void Answer(string button)
        {
            HudFixture.Click(Views.GetActiveView<PanelAlert>()!.skin.FindDeep(button)!);
            Seconds(1);
        }
    }

    /// <summary>The save would not know what became of the pile. If there is no save after all, she gets her answer.</summary>
    [Theory]
    [InlineData(false), InlineData(true)]
    public void AHostHearsNothingDuringHisLastSave(bool hisLineDrops)
    {
        BecomeHost();
        var ann = Admit("ann");
        var hers = ChannelOf("ann");
        uint pile = Units.CreateLocalItem(ann.SpawnPlace + new Vector2(-20, 10), ItemBlob.Write(new(Ids.Apple, 3)));
        Seconds(1);

        NetGameBootstrap.SetRoomSimulationPaused(true);
        if (hisLineDrops) Relay.DropAndAuthenticate("""{"uid":"me","room_id":"r1"}""");
        hers.Send(new MessageCodec().Write(new C2H_EntityDespawn([pile])).ToArray());
        Seconds(1);
        Assert.Empty(Heard<H2P_EntityMessage>());
        NetGameBootstrap.CallOffLeaving();
        Frames(2);
        Assert.Single(Heard<H2P_EntityMessage>());
    }

    [Fact]
    public void GuestsStandStillForTheHostsLastSaveAndPlayOnWhenItFails()
    {
        BecomeHost();
        Admit("ann");
        Say("ann", new C2H_ChannelNote(new(Taken: 0, Oldest: 0)));
        var copy = SentTo("ann");
        string obstacle = Path.Combine(SaveConst.archivePath, "Saving");
        File.WriteAllText(obstacle, "a file where the save needs a folder");
        Views.ShowView<PanelGameSettings>();
        Seconds(1);
        HudFixture.Click(Views.GetActiveView<PanelGameSettings>()!.skin.FindDeep("[CLK]BtnGameWorldBackMainMenu")!);
        HudFixture.Click(Views.GetActiveView<PanelAlert>()!.skin.FindDeep("[CLK]BtnRight")!);

        // He saves only when his guest has confirmed that nothing is under way.
        Seconds(1);
        Assert.True(World.GetSystem<Engine.Entities.SimulationGroup>().Enabled && Heard<H2R_GameEvent>() is []);
        Say("ann", new C2H_ChannelNote(new(Taken: 1, Oldest: 0)));
        FramesUntil(() => Heard<H2R_GameEvent>() is [_]);
        var told = Sent.Where(sent => sent.Scope == RelayType.Room && sent.Payload[0] is 96 or 69).ToList();
        Assert.Equal([96], told[0].Payload.ToArray());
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
