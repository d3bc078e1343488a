using Thornveil.Network;
using Thornveil.Scenarios;

namespace Benchmarks;

/// <summary>Full rooms whose lines break all the time, several at once and amid the talk. The relay must go on.</summary>
sealed class RelaySoakBench() : BenchGroup("relay")
{
    const int Rooms = 20, Members = Rooms * Wire.MaxPlayersInRoom, LinesEach = 250, MessagesALine = 20;

    /// <summary>Whoever waits for a relay that has locked up waits for ever.</summary>
    static readonly TimeSpan Patience = TimeSpan.FromMinutes(2);

    public override void Run(Report report)
    {
        // The relay may still hold a line that has just been replaced.
        using var relay = new RelayProcess("--per-address", $"{2 * Members}");
        int answered = 0;
        var members = Enumerable.Range(0, Members).Select(member => Task.Run(() => DropOutAndReturnAsync(member)));
        Task.WhenAll(members).Wait(Patience);
        const int Lines = Members * LinesEach;
        report.AddAmount($"not answered of {Lines:N0} lines that broke", Lines - answered, "", most: 0);

        async Task DropOutAndReturnAsync(int member)
        {
            var (room, seat) = Math.DivRem(member, Wire.MaxPlayersInRoom);
            for (int line = 0; line < LinesEach; line++)
            {
                using var client = new LoadClient(seat);
                await client.ConnectAsync(relay.Url);
                await client.EnterRoomAsync(room);
                Interlocked.Increment(ref answered);
                for (int message = 0; message < MessagesALine; message++) client.Send(message);
            }
        }
    }
}
