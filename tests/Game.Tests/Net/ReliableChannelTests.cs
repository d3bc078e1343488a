using Thornveil.Network;

namespace Thornveil.Tests;

public class ReliableChannelTests
{
    /// <summary>Some are alike, as when a guest asks for two bricks back.</summary>
    static readonly byte[] Asked = [1, 2, 2, 3];

    /// <summary>Each stretch of what passes between the two is lost in turn, and then each stretch of what they resend.</summary>
    [Fact]
    public void EveryDealingAndItsAnswerArrivesOnceWhereverTheLineHasGaps()
    {
        const int Payloads = 26;
        var gaps = (from first in Enumerable.Range(0, Payloads)
                    from last in Enumerable.Range(first, Payloads - first)
                    select first..last).ToList();
        foreach (var firstGap in gaps)
            foreach (var secondGap in gaps)
            {
                var pair = new Pair();
                foreach (byte wish in Asked) pair.Guest.Send([wish]);
                pair.Carry(firstGap);
                pair.Resend(secondGap);
                pair.Resend(0..0);

                Assert.Equal(Asked, pair.Done);
                Assert.Equal(Asked, pair.Answered);
                Assert.All([pair.Guest, pair.Host], channel => Assert.True(channel.IsConfirmedUpTo(channel.Count)));
            }
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void AGameThatWasRestartedJoinsTheCount(bool isHost)
    {
        var pair = new Pair();
        pair.Guest.Send([1]);
        pair.Carry(0..0);

        pair.Restart(isHost);
        pair.Guest.Send([2]);
        pair.Carry(0..0);
        Assert.Equal([1, 2], pair.Answered);
    }

    /// <summary>A host who answers each wish with the same byte.</summary>
    sealed class Pair
    {
        readonly Queue<(bool IsForHost, object Payload)> line = [];

        public Pair()
        {
            Guest = Open(isHost: false);
            Restart(isHost: true);
        }

        public ReliableChannel Guest { get; private set; }
        public ReliableChannel Host { get; private set; } = null!;
        public List<byte> Done { get; } = [];
        public List<byte> Answered { get; } = [];

        public void Restart(bool isHost)
        {
            if (isHost) Host = Open(isHost);
            else Guest = Open(isHost);
            Resend(0..0);
        }

        /// <summary>As around a new copy of the world.</summary>
        public void Resend(Range gap)
        {
            Host.Confirm();
            Carry(0..0);
            Guest.Resend();
            Host.Resend();
            Carry(gap);
        }

        public void Carry(Range gap)
        {
            for (int n = 0; line.TryDequeue(out var next); n++)
            {
                if (n >= gap.Start.Value && n < gap.End.Value) continue;
                var receiver = next.IsForHost ? Host : Guest;
                if (next.Payload is ChannelNote note) receiver.Hear(note);
                if (next.Payload is not byte[] dealing || !receiver.TryTake(dealing)) continue;

                (next.IsForHost ? Done : Answered).AddRange(dealing);
                if (next.IsForHost) Host.Send(dealing);
            }
        }

        ReliableChannel Open(bool isHost) =>
            new(note => line.Enqueue((!isHost, note)), dealing => line.Enqueue((!isHost, dealing)));
    }
}
