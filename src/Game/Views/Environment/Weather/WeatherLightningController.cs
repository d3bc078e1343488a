using Engine.Animation;
using Engine.Graphics;
using Engine.Scene;

namespace ThornveilWeather;

public static class WeatherLightningController
{
    /// <summary>A bolt from the upper edge of the view, among the far things, so that hills and houses stand in front.</summary>
    /// <param name="storm">The bolt goes when this does, if it has not ended by then.</param>
    public static void PlayNearFlash(uint visualSeed, Rect view, SceneObject storm)
    {
        var random = new XorShift32(visualSeed);
        float x = view.Center.X + random.NextFloat(-0.85f, 0.85f) * view.Width / 2;
        var bolt = EffectRenderer.PlayAt(Effects.Content["Lightning"], default, storm);
        bolt.Object.Position = new(x, view.Top, GameLayers.BG_FRONT_LAYER);
        bolt.Object.LocalScale = new(random.NextFloat(2, 3));
        bolt.Stages = DrawStage.Backdrop | DrawStage.Light;
    }
}
