using Engine.Animation;
using Engine.Graphics;
using Engine.Scene;

namespace ThornveilWeather;

/// <summary>Rain and snow, each in a layer that strikes the ground and one that falls behind the world.</summary>
public sealed class WeatherVfxController : IDisposable
{
    const float SnowAmountMul = 3, BackgroundRainAmountMul = 0.7f;

    /// <summary>Flakes fall slowly and live long: a blizzard has more of them than one effect may hold.</summary>
    const int SnowSheets = 3;

    /// <summary>The band that the effects fill at scale 1, in tiles: as high as the view at zoom 1, and a little wider.</summary>
    static readonly Vector2 Band = new(2300f / Sprite.PixelsPerUnit, 17);

    readonly RainShadow shadow = new();
    readonly PlayingEffect rainFront, rainBack;
    readonly List<PlayingEffect> snow = [];

    public WeatherVfxController()
    {
        rainFront = AddLayer("Weather Rain Front", GameLayers.FX_FRONT_LAYER);
        rainBack = AddLayer("Weather Rain Back", GameLayers.WEATHER_BACK_LAYER);
        for (int sheet = 0; sheet < SnowSheets; sheet++)
        {
            snow.Add(AddLayer("Weather Snow Front", GameLayers.FX_FRONT_LAYER));
            snow.Add(AddLayer("Weather Snow Back", GameLayers.WEATHER_BACK_LAYER));
        }
    }

    public SceneObject Root { get; } = new("WeatherPresentation_Runtime") { Persistent = true };

    /// <summary>Where the drops in front of the world are, in tiles.</summary>
    public IEnumerable<Vector2> Drops => rainFront.Places;

    /// <summary>The same for flakes.</summary>
    public IEnumerable<Vector2> Flakes => snow.Where(layer => layer.IsSheltered is not null).SelectMany(layer => layer.Places);

    /// <param name="windX">Tiles a second.</param>
    public void SetParams(float amount, float windX, float rainWeight, float snowWeight)
    {
        Set(rainFront, amount * rainWeight, windX);
        Set(rainBack, amount * rainWeight * BackgroundRainAmountMul, windX);
        foreach (var layer in snow) Set(layer, amount * snowWeight * SnowAmountMul, windX);
    }

    /// <summary>The storm grows with the view, so it is equally dense on the screen at every zoom and costs the same.</summary>
    public void FollowCamera(Rect view)
    {
        float scale = Math.Max(view.Width / Band.X, view.Height / Band.Y);
        Root.LocalPosition = new(view.Center.X, view.Top, 0);
        Root.LocalScale = new(scale);
        shadow.Measure(TileManager.Instance.Grid, Rect.FromCenter(view.Center, Band * scale).Grow(1));
    }

    public void Dispose() => Root.Destroy();

    PlayingEffect AddLayer(string name, float depth)
    {
        var layer = new SceneObject(name, Root) { LocalPosition = new(0, 0, depth) };
        var playing = layer.Add(new EffectRenderer { Effect = Effects.Content[name] }).Playing;
        playing.WrapWidth = Band.X * Sprite.PixelsPerUnit;
        if (depth == GameLayers.FX_FRONT_LAYER) playing.IsSheltered = shadow.Covers;
        return playing;
    }

    static void Set(PlayingEffect layer, float amount, float windX)
    {
        layer.Set("SpawnRateMultiplier", amount);
        layer.Set("WindX", windX * Sprite.PixelsPerUnit);
    }
}
