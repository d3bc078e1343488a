using Engine.Entities;
using Thornveil.Network;
using ThornveilWeather;
using ThornveilWorldSystem;

namespace Thornveil.Scenarios;

sealed class StormStep() : Step("storm at SECONDS", "start a storm unless one is running, and turn it to this moment of its 600")
{
    public override void Play(Words words, ScenarioPlayer player) => TurnTo(words.Float());

    public static void TurnTo(float seconds)
    {
        WeatherApi.TryStart(WeatherProfileId.Thunderstorm, WeatherSource.Debug);
        ref var storm = ref WeatherApi.Weather.State;
        storm.elapsedSeconds = seconds;
        storm.thunderCheckIndex = (uint)(storm.elapsedSeconds / WeatherProfileProvider.GetThunderstorm().thunderCheckTick);
    }
}

sealed class LightningStep() : Step("lightning SEED", "let the running storm strike nearby now")
{
    public override void Play(Words words, ScenarioPlayer player)
    {
        var weather = WeatherApi.Weather;
        float now = World.Default!.GetSystem<WorldTimeSystem>().PlayWorldTime;
        uint sequence = ++weather.State.thunderSequence;
        var thunder = new WeatherPendingThunder(weather.State.revision, sequence, ThunderKind.Near, now, (uint)words.Int());
        weather.Thunder.Add(thunder);
        NetGameManager.Instance?.Report(new WeatherReport.Thunder(thunder));
    }
}

sealed class ScreenEffectStep() : Step("screen effect hurt|cold|heat|grid|magnifier YES|NO", "play or stop it")
{
    enum Kind { Hurt, Cold, Heat, Grid, Magnifier }

    public override void Play(Words words, ScenarioPlayer player)
    {
        var screen = PostEffectManager.Instance!;
        Action<bool> play = words.Choice<Kind>() switch
        {
            Kind.Hurt => screen.OnHert,
            Kind.Cold => screen.OnOverCold,
            Kind.Heat => screen.OnOverHeat,
            Kind.Grid => screen.OnBuildingGrid,
            _ => active => screen.OnZoom(active, 0.5f, 0.35f),
        };
        play(words.YesOrNo());
    }
}

sealed class WeatherReadings : IReadings
{
    public IEnumerable<Reading> All =>
    [
        new("storm.seconds", "how long it has run; 0 in clear weather", _ => WeatherApi.Weather.State.elapsedSeconds),
        new("storm.thunders", "how many have been played since the start", _ => Presentation.ThundersPlayed),
        new("drops I J [to I J]", "how many raindrops are in these cells", words => CountIn(words, Presentation.Vfx?.Drops)),
        new("flakes I J [to I J]", "the same for snowflakes", words => CountIn(words, Presentation.Vfx?.Flakes)),
    ];

    static WeatherPresentationSystem Presentation => World.Default!.GetSystem<WeatherPresentationSystem>();

    static int CountIn(Words words, IEnumerable<Vector2>? places)
    {
        var cells = words.Cells().ToHashSet();
        var grid = TileManager.Instance.Grid;
        return places?.Count(place => cells.Contains(grid[Round.Down(place.Y), Round.Down(place.X)])) ?? 0;
    }
}
