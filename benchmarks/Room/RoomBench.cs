using Engine.Entities;
using Engine.Hosting;
using Engine.Time;
using Thornveil;
using Thornveil.Launch;
using Thornveil.Network;
using Thornveil.Scenarios;
using ThornveilWorldSystem;

namespace Benchmarks;

/// <summary>A room in the default world, in real time, at the real relay: first as its host, then as a guest.</summary>
sealed class RoomBench() : BenchGroup("room")
{
    const string WorldName = "bench";
    const uint Seed = 2;
    const int Guests = Wire.MaxPlayersInRoom - 1, Units = 200, TicksASecond = 30, CountedSeconds = 3;

    readonly FrameLimiter limiter = new();
    readonly List<BareGuest> guests = [];

    static ThornveilNetworkSession Session => ThornveilNetworkSession.Instance;

    public override void Run(Report report)
    {
        Launcher.Precompile().Wait();
        var physics = report.Reference("a frame of 550 units", UnitsBench.FrameOfOneCrowd());

        using var relay = new RelayProcess();
        using var app = new ScratchApp(seed: null);
        Startup.Launch();
        QuickStart.NewWorld(WorldName, Seed);
        Until(() => QuickStart.IsPlaying);
        World.Default!.GetSystem<ThornveilSaveSystem>().SaveGame();
        LeaveWorld();
        var alone = report.Reference("entering the saved world alone", Enter(() => QuickStart.EnterWorld(WorldName)));
        LeaveWorld();

        GoOnline(relay.Url);
        Enter(() => MultiplayerWorldEnterHelper.Host(new() { HostMapName = WorldName, RoomName = "", MaxCount = 1 + Guests }));
        Until(() => Session.IsHost);
        MeasureJoins(report, relay.Url, physics);
        MeasureTicks(report, physics);
        MeasureFlood(report, "the host's longest frame while a guest wastes what he can", guests[1], guests[1].Waste, physics);
        guests[1..].ForEach(guest => guest.Leave());
        MeasureFlood(report, "the host's longest frame while a guest floods the room", guests[0], guests[0].Flood, physics);
        LeaveWorld();

        PlayAsGuest(relay.Url, app.Data.CreateSubdirectory("host"), () =>
        {
            var entry = Enter(() => MultiplayerWorldEnterHelper.Join(Session.RoomList.RoomList[0].RoomId, "", _ => { }));
            report.Add("a guest, from his click until he stands in the world", entry, alone, Budget.TimesTheReference(2));
            guests.Add(new(relay.Url, "villain", Session.CurrentRoomId));
            MeasureFlood(
                report, "a guest's longest frame while a guest floods the room", guests[^1], guests[^1].Flood, physics);
        });
    }

    /// <summary>Until the one who does it is out of the room.</summary>
    void MeasureFlood(Report report, string name, BareGuest villain, Action flood, Timing reference)
    {
        Until(() => villain.HasWorld);

        // From here on he reads nothing, least of all what the relay thinks of him.
        guests.Remove(villain);
        bool isOver = false;
        Session.Room.OnUserLeft += _ => isOver = true;

        long before = Environment.WorkingSet, most = before;
        flood();
        var frames = Until(() =>
        {
            most = Math.Max(most, Environment.WorkingSet);
            return isOver;
        });
        report.Add(name, frames.MaxBy(frame => frame.Seconds), reference, Budget.Milliseconds(50));
        report.AddAmount("the memory that this takes", (most - before) / 1e6, "MB", most: 100);
        villain.Leave();
    }

    void MeasureJoins(Report report, Uri url, Timing reference)
    {
        foreach (var (count, who) in ((int, string)[])[(1, "the first guest joins"), (Guests - 1, "four more join at once")])
        {
            for (int n = 0; n < count; n++) guests.Add(new(url, $"guest {guests.Count}", Session.CurrentRoomId));
            var frames = Until(() => NetGameBootstrap.Room!.Guests.Values.Count(guest => guest.HasWorld) == guests.Count);
            report.Add($"the host's longest frame while {who}", frames.MaxBy(frame => frame.Seconds), reference,
                Budget.Milliseconds(16));
        }
        report.AddAmount("a copy of the world", guests[^1].ReceivedBytes / 1e3, "kB");
    }

    void MeasureTicks(Report report, Timing physics)
    {
        var room = NetGameBootstrap.Room!;
        var middle = room.Guests.Values.First().SpawnPlace;
        for (int n = 0; n < Units; n++)
            UnitManager.Instance.CreateLocalCreature(middle + new Vector2((n - Units / 2) / 5f, 6), default, kind: 0);

        int frames = 0;
        long before = guests[0].ReceivedBytes;
        var time = Timing.Once(() => Until(() => ++frames > 2 * TicksASecond * CountedSeconds));
        report.AddAmount("a guest receives", (guests[0].ReceivedBytes - before) / time.Seconds / 1e3, "kB/s");

        // From here on only the room moves, two frames for each tick.
        App.Step();
        var tick = Timing.Of(() =>
        {
            Session.Connection.Update();
            room.Drain();
            room.EndFrame();
            room.EndFrame();
        }, Converse);
        report.Add($"the host's network work in a tick, {Guests} guests, {guests[0].UnitsInLastTick} units", tick, physics,
            Budget.TimesTheReference(2).WithoutAllocation);

        void Converse()
        {
            guests.ForEach(guest => guest.Update());
            guests.ForEach(guest => guest.TellState());
            Thread.Sleep(3);
        }
    }

    /// <summary>The host is a further copy of the game, which a thread of ours keeps at sixty frames a second.</summary>
    void PlayAsGuest(Uri url, DirectoryInfo data, Action play)
    {
        var host = new GameCopy("host",
            [Option.Follow.Name, Option.Headless.Name, Option.Data.Name, data.FullName, Option.Server.Name, url.AbsoluteUri]);
        using var end = new CancellationTokenSource();
        var running = Task.CompletedTask;
        try
        {
            string[] steps = [$"new world {WorldName} seed {Seed}", "save world", "leave world", $"host {WorldName}"];
            foreach (string step in steps)
                for (host.BeginStep(step.Split()); host.IsBusy; Thread.Sleep(1)) HostFrame();
            running = Task.Run(() =>
            {
                for (var pace = new FrameLimiter(); !end.IsCancellationRequested; pace.NextFrame(App.FullFrameRate)) HostFrame();
            });

            Session.RoomList.RequestRoomList();
            Until(() => Session.RoomList.RoomList is [{ RoomName: WorldName }]);
            play();
        }
        finally
        {
            end.Cancel();
            running.Wait();
            host.Kill();
        }

        void HostFrame()
        {
            host.BeginFrame();
            host.EndFrame();
        }
    }

    void GoOnline(Uri url)
    {
        Session.StartConnect(url, "the bench's own", "", Wire.VersionCode);
        Until(() => Session.State == SessionState.InLobby);
    }

    Timing Enter(Action click) => Timing.Once(() =>
    {
        click();
        Until(() => QuickStart.IsPlaying);
    }) with
    { Bytes = 0 };

    void LeaveWorld()
    {
        Vesk.Framework.Facade.Instance.SendCommand(CtrlName.WorldCtrl, WorldCtrl.DESTROY_WORLD);
        int frames = 0;
        Until(() => ++frames > 60);
    }

    /// <summary>Returns how long each frame took.</summary>
    List<Timing> Until(Func<bool> happened)
    {
        List<Timing> frames = [];
        while (!happened())
        {
            if (frames.Count == 60 * 60) throw new TimeoutException("It has not happened in a minute.");
            double seconds = limiter.NextFrame(App.FullFrameRate);
            frames.Add(Timing.Once(() => App.Step(seconds)));
            guests.ForEach(guest => guest.Update());
        }
        return frames;
    }
}
