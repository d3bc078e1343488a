using Engine.Entities;
using Thornveil.Network;
using ThornveilTileComponent;
using static Thornveil.Network.TileFurnitureInteractionNetUtil;

namespace Thornveil.Tests;

/// <summary>Lids, baths and tables look in use to everybody, latecomers too, while somebody uses them and no longer.</summary>
public class FurnishingTests : RoomFixture
{
    const short Row = 480;

    int newcomers;

    public FurnishingTests()
    {
        BecomeHost();
        Admit("ann");
        Admit("bob");
        for (short column = 10; column < 60; column++) Grid[Row, column].Write(TileTypeConst.Chest, 0);
        Frames(3);
    }

    /// <summary>The columns in which the host sees something in use. A guest who comes now is told the same.</summary>
    int[] InUse
    {
        get
        {
            Frames(2);
            Relay.Sent.Clear();
            string newcomer = $"guest {newcomers++}";
            Admit(newcomer);
            int[] told = [.. Heard<H2R_TileEvent>().Select(news => (int)news.Event.J)];
            Assert.Equal(Entities.Query().All<TileInUseComponent>().ToList().Select(tile => Grid[tile].J), told);
            Relay.Announce(ControlEventName.UserLeft, newcomer);
            return told;
        }
    }

    [Fact]
    public void AGuestUsesOneChestAtATimeHoweverManyHeOpens()
    {
        for (short column = 10; column < 60; column++) Tell("ann", column, EventId_Start);
        Assert.Equal([59], InUse);

        // From one panel to the next: the first closes when the second is open.
        Tell("ann", 20, EventId_Start);
        Tell("ann", 59, EventId_Stop);
        Assert.Equal([20], InUse);

        Relay.Announce(ControlEventName.UserLeft, "ann");
        Assert.Empty(InUse);
    }

    [Theory]
    [InlineData(TileTypeConst.AlchemyTable, 0, false)]
    [InlineData(TileTypeConst.LargeDecoration, TileStateConst.Bathtub, true)]
    public void WhatSeveralUseIsInUseUntilTheLastHasGone(short type, byte state, bool leavesRoom)
    {
        new Footprint(Grid[Row, 60], Grid.FindRecord(type, state)!).Write();
        var hosts = TileInteractiveEventBase.CreateTileInteractiveEventBase(Grid[Row, 60])!;
        hosts.InteractiveStart();
        Tell("ann", 60, EventId_Start);
        Tell("bob", 60, EventId_Start);
        hosts.InteractiveEnd();
        if (leavesRoom) Relay.Announce(ControlEventName.UserLeft, "ann");
        else Tell("ann", 60, EventId_Stop);
        Assert.Equal([60], InUse);

        Tell("bob", 60, EventId_Stop);
        Assert.Empty(InUse);
    }

    [Fact]
    public void WhoseChestWasDugDoesNotUseTheNextOneThere()
    {
        Tell("ann", 20, EventId_Start);
        Grid[Row, 20].RequestChange(TileTypeConst.Empty, 0);
        Frames(5);
        Assert.Empty(InUse);

        Grid[Row, 20].RequestChange(TileTypeConst.Chest, 0);
        Frames(5);
        Tell("bob", 20, EventId_Start);
        Tell("bob", 20, EventId_Stop);
        Assert.Empty(InUse);

        Tell("bob", 20, EventId_Start);
        Relay.Announce(ControlEventName.UserLeft, "ann");
        Assert.Equal([20], InUse);
    }

    void Tell(string uid, short column, byte eventId) =>
        Say(uid, new C2H_TileEvent(Row, column, Grid[Row, column].Type, eventId));
}
