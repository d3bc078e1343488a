/*
 * Posts a burst of guest messages through the relay with no frame between them, then checks that
 * the host honours them in the order sent. The constructor takes the host's role, admits ann and
 * clears the record of sent messages; each test then calls Post, runs frames or seconds, and reads
 * the grid, the entities or what was heard. Post only hands a message over, so what is posted
 * before the next Frames call piles up. The tests must keep that order, since a frame in between
 * would deliver the messages one by one.
 */
using Thornveil.Network;
using ThornveilCreatureComponent;
using ThornveilUnitComponent;

namespace Thornveil.Tests;

/// <summary>A line has stalled, and what a guest has said in a second reaches the host in one frame.</summary>
public class UnevenLineTests : RoomFixture
{
    const int Brick = 110000, Chest = 50000, Sign = 40000;
    /// <summary>
    /// Rows count upwards: the cell above Spot is addressed as Row + 1 in the messages below, and
    /// the one to its left as Column - 1.
    /// </summary>
    const short Row = 480, Column = 50;

    readonly MessageCodec codec = new();
    readonly Guest ann;

    public UnevenLineTests()
    {
        BecomeHost();
        ann = Admit("ann");
        Frames(3);
        Relay.Sent.Clear();
    }

    Cell Spot => Grid[Row, Column];

    [Fact]
    public void EqualBlowsThatComeTogetherAllCount()
    {
        uint alpaca = Units.CreateLocalCreature(ann.SpawnPlace, CreatureBlob.Write(hp: 50), kind: 0);
        Frames(3);
        var blow = new C2H_HurtData(ann.UnitId, alpaca, (byte)DamageType.Physical, 0, Damage: 10, default, 0, Vector2.UnitX);
        // Four identical messages, so 50 - 4 * 10 leaves 10; a host that took the equal ones for
        // repeats would leave 40.
        for (int blows = 0; blows < 4; blows++) Post(blow);
        Frames(3);
        Assert.Equal(10, Entities.Get<CreatureInfomationComponent>(Units.GetEntity(alpaca)).hp);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void LinesThatComeTogetherAreAllSaidInTheirOrder(bool leavesAtOnce)
    {
        string[] lines = ["小心", "后面有人", "再见"];
        foreach (string line in lines) Post(new C2H_Chat(RoomChat.ChatTypeNormal, line));
        // Announced right behind the last line, so lines still waiting must be said before the
        // notice that she left.
        if (leavesAtOnce) Relay.Announce(ControlEventName.UserLeft, "ann");
        Frames(2);
        // Two frames are enough for the first line only; the others follow within the two seconds
        // below.
        if (!leavesAtOnce) Assert.Single(Said());

        Seconds(2);
        Assert.Equal(leavesAtOnce ? [.. lines, "ann 离开了游戏"] : lines, Said());

        IEnumerable<string> Said() => Heard<H2R_Chat>().Select(line => line.Content);
    }

    /// <summary>What she sees ahead of the host is still being placed there when her next wish comes.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void WhatRestsOnATileJustPlacedComesTrueWithIt(bool leavesAtOnce)
    {
        byte[] text = new TileSignExtraData { message = "到此一游" }.InCode();
        Place(Brick, Spot);
        Place(Chest, Spot.Above);
        // Sent while the chest itself is still only a posted wish, so it can succeed only if it is
        // handled after the chest stands.
        Post(new C2H_OpenContainerReq(Row + 1, Column));
        Place(Brick, Spot.Left);
        Place(Sign, Spot.Left.Above);
        Post(new C2H_TileInfoChange(Row + 1, Column - 1, TileTypeConst.Sign, text));
        Place(Brick, Spot.Right);
        // Takes away the brick posted just before it, which is why the right-hand cell must end at
        // 0.
        Post(new C2H_TileChanged(IsPlace: false, Row, Column + 1, ConfigManager.GetTileTypeById(Brick), 0));
        if (leavesAtOnce) Relay.Announce(ControlEventName.UserLeft, "ann");
        Frames(20);

        Assert.Equal((Brick, Chest, Brick, Sign, 0),
            (Spot.TileId, Spot.Above.TileId, Spot.Left.TileId, Spot.Left.Above.TileId, Spot.Right.TileId));
        Assert.True(Assert.Single(Heard<H2P_ContainerData>()).Success);
        Assert.Equal(text, Spot.Left.Above.ExtraData);
        // A refund would mean that one of the placings was turned down, even if the tiles looked
        // right afterwards.
        Assert.Empty(Heard<H2P_PlaceRejectedRefund>());
    }

    /// <summary>She jumps and builds under herself, but here she has not risen yet.</summary>
    [Theory]
    [InlineData(false, Brick)]
    [InlineData(true, 0)]
    public void OnlyOthersAreInTheWayOfWhatAGuestBuilds(bool isBobThere, int built)
    {
        // Bob reports the same cell as ann, so the brick is refused and the tile stays 0; ann
        // alone does not block her own brick.
        if (isBobThere) Stand(Admit("bob"));
        Stand(ann);
        Place(Brick, Spot);
        Frames(4);
        Assert.Equal(built, Spot.TileId);

        void Stand(Guest guest)
        {
            for (int tick = 0; tick < 10; tick++)
                Say(guest.Uid, new C2H_PlayerState(new(guest.UnitId, Spot.Center, default, 0, 0) { Hp = 60 }));
        }
    }

    void Place(int tileId, Cell cell) => Post(new C2H_TileChanged(IsPlace: true, (short)cell.I, (short)cell.J, 0, 0, tileId, 1));

    /// <summary>
    /// Encodes the message as one from ann to the host and runs no frame itself.
    /// </summary>
    void Post<T>(T message) where T : struct, ILayout<T> => Relay.Post(RelayType.Host, "ann", codec.Write(message));
}
