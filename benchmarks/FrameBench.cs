using Engine.Entities;
using Engine.Graphics;
using Engine.Hosting;
using Engine.Input;
using Engine.Time;
using Thornveil;
using Thornveil.Launch;
using ThornveilCreatureSystem;
using ThornveilPlayerComponent;
using ThornveilWeather;
using ThornveilWorldSystem;

namespace Benchmarks;

/// <summary>Whole frames of the real game, HUD and all, up to the point where the driver would take over.</summary>
sealed class FrameBench() : BenchGroup("frame")
{
    const int Second = 60, Creatures = 100, FightColumn = 520, FightSeconds = 5 * 60, Fireball = 60000000;
    const float Midnight = 24 * WorldTimeSystem.SecondsAnHour, HeightOfTheStorm = 125, Plenty = 1_000_000;

    readonly List<uint> foes = [];
    XorShift32 random = new(1);
    int casts;

    static World World => World.Default!;
    static Entity Player => UnitManager.Instance.GetLocalPlayer();

    public override void Run(Report report)
    {
        Launcher.Precompile().Wait();
        Timing empty;
        using (new ScratchApp()) empty = report.Reference("an empty engine frame", Timing.Of(() => App.Step()));
        var physics = report.Reference("the frame of ./bench units", UnitsBench.FrameOfOneCrowd());
        MeasurePlay(report, empty, physics);
        report.Add("entering a new world in a window, in real time", EnterInAWindow(), physics, Budget.Milliseconds(8000));
    }

    void MeasurePlay(Report report, Timing empty, Timing physics)
    {
        // Unscripted, as a player has it: with a scripted clock a save waits for the disk.
        using var app = new ScratchApp(seed: null);
        Device.IsBypassed = true;
        Startup.Launch();
        QuickStart.NewWorld("bench", seed: 1);
        while (!QuickStart.IsPlaying) App.Step();
        PictureBench.Repeat(PictureBench.WarmUpFrames, PictureBench.Frame);
        report.Add("standing in a new world", Timing.Of(PictureBench.Frame), empty, Budget.Milliseconds(0.5).WithoutAllocation);

        int saves = 0;
        World.GetSystem<ThornveilSaveSystem>().onGameSaveBegin += () => saves++;
        World.GetSystem<GameAutomaticSaveSystem>().SetAutomaticTime(2 * 60);
        var frames = Fight();
        report.Add("a stormy night, 100 creatures, spells", Timing.Median(frames), physics, Budget.Milliseconds(4));
        report.Add($"  the longest in five minutes, with {saves} saves", frames.MaxBy(frame => frame.Seconds), physics,
            Budget.Milliseconds(16));
        report.AddAmount("  fireballs that were cast", casts, "");
        Device.IsBypassed = false;
    }

    List<Timing> Fight()
    {
        World.Entities.PlaceUnit(Player, AboveGround(FightColumn));
        WeatherApi.TryStart(WeatherProfileId.Thunderstorm, WeatherSource.Debug);
        WeatherApi.Weather.State.elapsedSeconds = HeightOfTheStorm;
        InputFeed.MoveMouse(Screen.Size * new Vector2(0.8f, 0.4f));
        PictureBench.Repeat(Second, PictureBench.Frame);

        List<Timing> frames = new(FightSeconds * Second);
        for (int frame = 0; frame < FightSeconds * Second; frame++)
        {
            KeepFighting();
            if (frame % Second == 0) Cast();
            if (frame % Second == Second / 2) GameAction.Use.Release();
            int charges = ItemProxy.Instance.GetItemCount(Fireball);
            frames.Add(Timing.Once(PictureBench.Frame));
            if (ItemProxy.Instance.GetItemCount(Fireball) < charges) casts++;
        }
        return frames;
    }

    /// <summary>It stays night, he stays alive, and whoever has fallen is replaced, one a frame.</summary>
    void KeepFighting()
    {
        var clock = World.GetSystem<WorldTimeSystem>();
        if (clock.WorldTime24H is > 3 and < 21) clock.WorldTime = Midnight;
        ref var vitals = ref World.Entities.Get<PlayerInfomationComponent>(Player);
        vitals.hp = vitals.mp = Plenty;

        foes.RemoveAll(id => id != foes[^1] && UnitManager.Instance.GetEntity(id).IsNone);
        if (foes.Count >= Creatures) return;
        var hunters = ConfigManager.Instance.CreatureDataMap.Values.Select(row => row.Id)
            .Where(id => Bestiary.Find(id) is { Liquid: not null, Attack: not null }).ToArray();
        short kind = (short)UnitManager.GetUnitKind(hunters[random.NextInt(hunters.Length)]);
        foes.Add(UnitManager.Instance.CreateLocalCreature(AboveGround(FightColumn + random.NextInt(-14, 14)), default, kind));
    }

    static void Cast()
    {
        var bag = ItemProxy.Instance;
        if (bag.GetItemCount(Fireball) == 0)
        {
            for (int slot = 0; slot < ItemProxy.CAPACITY; slot++) bag.RemoveItem(slot);
            bag.PickItem(Fireball, InventoryReceive.ResolveRewardItemCount(Fireball, 1));
            bag.ActivateInventoryItem(bag.FindSlot(item => item.ItemId == Fireball));
        }
        GameAction.Use.Press();
    }

    static Vector2 AboveGround(int column) => new(column, TileManager.groundHeightArray[column] + 2);

    static Timing EnterInAWindow()
    {
        var window = Window.Open("bench");
        using var app = new ScratchApp(seed: null, window);
        Startup.Launch();
        var limiter = new FrameLimiter();
        return Timing.Once(() =>
        {
            QuickStart.NewWorld("bench", seed: 1);
            while (!QuickStart.IsPlaying) App.Step(limiter.NextFrame(App.FullFrameRate));
        });
    }
}
