using System.Diagnostics;
using Thornveil.Network;
using Thornveil.Scenarios;

namespace Benchmarks;

/// <summary>A hundred full rooms at one relay: how long a payload takes from its sender to its receiver.</summary>
sealed class RelayBench() : BenchGroup("relay")
{
    const int Rooms = 100, Guests = Wire.MaxPlayersInRoom - 1, TicksASecond = 30;
    const int WarmUpTicks = 4 * TicksASecond, Ticks = 10 * TicksASecond;

    /// <summary>A host's payload reaches each guest, and each guest's the host.</summary>
    const int Deliveries = Rooms * Ticks * 2 * Guests;

    public override void Run(Report report)
    {
        Timing reference;
        using (var echo = new BareEcho())
        {
            var (echoDelays, _) = Load((client, _, seat) => client.ConnectAsync(echo.UrlFor(seat == 0 ? Guests : 1)));
            reference = report.Reference("median delay of a bare echo", Percentile(echoDelays, 50));
            report.Add("its 99th percentile", Percentile(echoDelays, 99), reference);
        }

        // All players come from this machine.
        using var relay = new RelayProcess("--per-address", $"{Rooms * Wire.MaxPlayersInRoom}");
        var (delays, outOfOrder) = Load(async (client, room, _) =>
        {
            await client.ConnectAsync(relay.Url);
            await client.EnterRoomAsync(room);
        });
        report.Add($"median delay in {Rooms} rooms of six", Percentile(delays, 50), reference, Budget.TimesTheReference(2));
        report.Add("its 99th percentile", Percentile(delays, 99), reference, Budget.Milliseconds(20));
        report.AddAmount($"lost or doubled, of {Deliveries:N0}", Math.Abs(Deliveries - delays.Length), "", most: 0);
        report.AddAmount("out of order", outOfOrder, "", most: 0);
        report.AddAmount("the server's peak memory", relay.Process.PeakWorkingSet64 / 1e6, "MB", most: 300);
    }

    static Timing Percentile(double[] sorted, int percent) => new(sorted[(int)((long)sorted.Length * percent / 100)]);

    static (double[] SortedDelays, int OutOfOrder) Load(Func<LoadClient, int, int, Task> connect)
    {
        List<LoadClient> clients = [];
        List<Task> listening = [];
        for (int room = 0; room < Rooms; room++)
        {
            for (int seat = 0; seat <= Guests; seat++)
            {
                clients.Add(new(seat));
                connect(clients[^1], room, seat).Wait();
                listening.Add(clients[^1].ListenAsync());
            }
        }

        SendInTime(clients);
        SpinWait.SpinUntil(() => clients.Sum(client => client.Delays.Count) >= Deliveries, TimeSpan.FromSeconds(5));
        clients.ForEach(client => client.Dispose());
        Task.WhenAll(listening).ConfigureAwait(ConfigureAwaitOptions.SuppressThrowing).GetAwaiter().GetResult();
        return ([.. clients.SelectMany(client => client.Delays).Order()], clients.Sum(client => client.OutOfOrder));
    }

    /// <summary>Games do not tick in step, so the clients' turns are spread over the tick.</summary>
    static void SendInTime(List<LoadClient> clients)
    {
        var watch = Stopwatch.StartNew();
        for (int turn = 0; turn < (WarmUpTicks + Ticks) * clients.Count; turn++)
        {
            while (watch.Elapsed.TotalSeconds * TicksASecond * clients.Count < turn) Thread.Sleep(1);
            clients[turn % clients.Count].Send(tick: turn / clients.Count - WarmUpTicks + 1);
        }
    }
}
