using Engine.Graphics;
using Engine.Hosting;
using Thornveil;
using ThornveilWeather;
using static Benchmarks.PictureBench;

namespace Benchmarks;

/// <summary>Whole frames at the height of a storm against clear ones at the same place, without and with the driver.</summary>
sealed class WeatherBench() : BenchGroup("weather")
{
    const float HeightOfTheStorm = 125, Allowance = 0.3e-3f;

    /// <summary>
    /// Until the first snowflake has reached the ground, and the runtime has optimised what moves and draws them all.
    /// </summary>
    const int FramesToFill = 2400;

    static readonly (string Name, int Column)[] Lands = [("rain", 520), ("snow", 1100)];

    public override void Run(Report report)
    {
        using var app = new ScratchApp();
        GeneratedStage();
        WeatherApi.ResumePresentation();
        foreach (var (name, column) in Lands)
        {
            var (clear, stormy) = ClearAndStormy(column);
            report.Reference($"a clear frame where {name} falls", clear);
            report.Add(name, stormy, clear, new Budget(Seconds: 2 * clear.Seconds + Allowance).WithoutAllocation);
        }

        Window.Open("bench");
        foreach (var (name, column) in Lands)
        {
            var (clear, stormy) = ClearAndStormy(column, isDrawn: true);
            report.Reference($"a clear frame there, drawn by {Device.Name.Split(' ')[0]}", clear);
            report.Add($"{name}, drawn", stormy, clear, Budget.TimesTheReference(1.5));
        }
    }

    static (Timing Clear, Timing Stormy) ClearAndStormy(int column, bool isDrawn = false)
    {
        RenderManager.Instance.CameraPlace = new(column, TileManager.groundHeightArray[column] + 3);
        WeatherApi.TryStop();
        var clear = Measure(() => { });
        WeatherApi.TryStart(WeatherProfileId.Thunderstorm, WeatherSource.Debug);
        return (clear, Measure(() => WeatherApi.Weather.State.elapsedSeconds = HeightOfTheStorm));

        Timing Measure(Action hold)
        {
            hold();
            Repeat(FramesToFill, () => App.Step());
            Device.IsBypassed = !isDrawn;
            return Timing.Of(Frame, prepare: hold);
        }
    }
}
