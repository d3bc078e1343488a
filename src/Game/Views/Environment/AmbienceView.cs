namespace Thornveil;

/// <summary>Weather, music and the sounds of the land, which are there only while a world is played.</summary>
public static class AmbienceView
{
    public static void Resume()
    {
        WeatherApi.ResumePresentation();
        AudioManager.Instance.ResumeWorldPlayback();
    }

    public static void Silence()
    {
        WeatherApi.ShutdownPresentation();
        World.Default!.GetSystem<WeatherPresentationSystem>().CleanupPresentation();
        AudioManager.Instance.StopAll();
        PostEffectManager.Instance?.StopAllEffects();
    }
}
