using Thornveil.Network;
using ThornveilCreatureComponent;
using ThornveilUnitComponent;

namespace Thornveil.Tests;

/// <summary>A line has stalled, and what a guest has said in a second reaches the host in one frame.</summary>
public class UnevenLineTests : RoomFixture
{
    readonly MessageCodec codec = new();
    readonly Guest ann;

    public UnevenLineTests()
    {
        BecomeHost();
        ann = Admit("ann");
        Frames(3);
        Relay.Sent.Clear();
    }

    [Fact]
    public void EqualBlowsThatComeTogetherAllCount()
    {
        uint alpaca = Units.CreateLocalCreature(ann.SpawnPlace, CreatureBlob.Write(hp: 50), kind: 0);
        Frames(3);
        var blow = new C2H_HurtData(ann.UnitId, alpaca, (byte)DamageType.Physical, 0, Damage: 10, default, 0, Vector2.UnitX);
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
        if (leavesAtOnce) Relay.Announce(ControlEventName.UserLeft, "ann");
        Frames(2);
        if (!leavesAtOnce) Assert.Single(Said());

        Seconds(2);
        Assert.Equal(lines, Said());

        IEnumerable<string> Said() => Heard<H2R_Chat>().Where(line => line.ChatType == RoomChat.ChatTypeNormal)
            .Select(line => line.Content);
    }

    void Post<T>(T message) where T : struct, ILayout<T> => Relay.Post(RelayType.Host, "ann", codec.Write(message));
}
