namespace Thornveil;

/// <summary>Hands the storm's colours to sky, background and light, which run after it.</summary>
[In<WeatherGroup>]
public sealed class WeatherEnvironmentOverrideSystem : EntitySystem
{
    [Gate] readonly Query weather = new Query().All<WeatherEnvironmentOverride>();
    WeatherEnvironmentOverride current;

    /// <summary>True during a storm.</summary>
    public static bool TryGetOverride(out WeatherEnvironmentOverride found)
    {
        found = World.Default?.FindSystem<WeatherEnvironmentOverrideSystem>()?.current ?? default;
        return found.active == 1;
    }

    protected override void OnUpdate() =>
        current = weather.TryFirst(out var entity) ? Entities.Get<WeatherEnvironmentOverride>(entity) : default;

    protected override void OnStopRunning() => current = default;
}
