namespace Thornveil;

/// <summary>The door to the weather, whose state is one entity of the default world.</summary>
public static class WeatherApi
{
    /// <summary>False between worlds, when neither rain nor thunder may be seen or heard.</summary>
    public static bool IsPresenting { get; internal set; }

    static ref WeatherWorldState State
    {
        get
        {
            var entities = World.Default!.Entities;
            if (!entities.Query().All<WeatherWorldState>().TryFirst(out var weather))
                weather = entities.Create(WeatherSimulationCore.CreateDefaultClear());
            return ref entities.Get<WeatherWorldState>(weather);
        }
    }

    public static WeatherWorldState CaptureSnapshot() => State;

    public static void ApplySaveSnapshot(WeatherWorldState loaded) => State = WeatherSimulationCore.ApplyLoadedState(loaded);

    public static void ResumePresentation() => IsPresenting = true;

    /// <summary>A world is left: the sky clears.</summary>
    public static void ShutdownPresentation()
    {
        State = WeatherSimulationCore.CreateDefaultClear();
        IsPresenting = false;
    }
}
