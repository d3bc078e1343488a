using Engine.Graphics;
using Engine.Resources;
using Engine.Scene;
using ThornveilWorldSystem;
using static Thornveil.ShaderPropertyName;

namespace Thornveil.Tests;

public sealed class BackdropGeometryTests
{
    [Theory]
    [InlineData(6, -0.9, 0, -1)]
    [InlineData(12, 0, 1, -1)]
    [InlineData(18.01, 0.9, 0, -0.52)]
    [InlineData(0, 0, -1, 1)]
    [InlineData(4.444, -0.826, -0.396, 0)]
    public void TheSunCrossesFromLeftToRightAndTheMoonIsUpOnlyInTheNight(float hour, double sunX, double sunY, double moonY)
    {
        Assert.Equal(sunX, Planets.SunAt(hour).X, 0.01);
        Assert.Equal(sunY, Planets.SunAt(hour).Y, 0.01);
        Assert.Equal(moonY, Planets.MoonAt(hour).Y, 0.01);
    }

    [Fact]
    public void TheGlowIsOutWhenItPassesFromSunToMoonAndBack()
    {
        float[] hours = [.. Enumerable.Range(0, 2400).Select(step => step / 100f)];
        var passing = hours.Where(hour => Planets.SunRules(hour) != Planets.SunRules(hour + 0.01f)).ToList();
        Assert.Equal(2, passing.Count);
        Assert.All(passing, hour => Assert.InRange(Planets.GlowAt(hour), 0, 0.01f));
        Assert.All([0, 6, 12, 18], hour => Assert.Equal(1, Planets.GlowAt(hour)));
    }

    [Theory]
    [InlineData(0.5, 50, 302), InlineData(0.5, 350, 350), InlineData(9, 50, 304)]
    public void TheFarCameraGlidesAlongTheGroundAboveWhoeverIsBelowIt(float column, float row, float eyeRow) =>
        Assert.Equal(eyeRow, BackgroundSystem.EyeFor(new(column, row), [300, 304]).Y);

    [Theory]
    [InlineData(599, 0), InlineData(600, 0.2), InlineData(4199, 1.5), InlineData(4200, 2.5), InlineData(12600, 2.5)]
    public void EverySeventhNightIsTheBrightest(float worldTime, double light) =>
        Assert.Equal(light, Planets.PhaseAt(worldTime).LightMultiplier, 0.001);
}

public sealed class LandscapePictureTests : GameFixture
{
    /// <summary>What is drawn is cut at these rows: a picture that is repainted needs its template updated, too.</summary>
    [Theory]
    [InlineData(BiomeType.Coast), InlineData(BiomeType.Savanna), InlineData(BiomeType.Jungle), InlineData(BiomeType.SnowMountain)]
    public void EveryLayerIsEmptyAboveItsFirstRowAndSolidFromItsGroundLine(BiomeType biome)
    {
        var layers = Assets.Load<SceneObject>(BackgroundSystem.TemplateOf(biome))!
            .AllInChildren<BackGroundLayerComponent>().ToList();
        Assert.NotEmpty(layers);
        foreach (var layer in layers)
        {
            var pixels = Sprite.Load(layer.Picture!).Decode();
            var all = pixels.All.ToArray();
            Assert.True(all[..(layer.firstRow * pixels.Width)].All(pixel => pixel.A == 0), $"{layer.Picture} loses its top");
            Assert.True(all[(layer.solidRow * pixels.Width)..].All(pixel => pixel.A == 255), $"{layer.Picture} has a gap");
        }
    }
}

public sealed class BackdropTests : WorldFixture
{
    static BgCamera Far => RenderManager.Instance.BgCamera;
    static float FogEnd => ShaderValues.Global.GetVector(PARAMS_FOG).Y;
    static float Blend => PostEffectManager.Instance!.BgBlend;

    [Fact]
    public void LandsFadeIntoEachOtherWithoutAJumpAndNoneIsLeftBehind()
    {
        Hover(new(250, 340), seconds: 2);
        Assert.Equal((4500, 1), (FogEnd, Blend));

        Hover(new(260, 340), seconds: 0.25f);
        Assert.Equal(4000, FogEnd, 50f);
        float shareOfSavanna = Blend;
        Assert.InRange(shareOfSavanna, 0.1, 0.5);

        Hover(new(250, 340), seconds: 1 / 30f);
        Assert.Equal(4000, FogEnd, 100f);
        Assert.Equal(1 - shareOfSavanna, Blend, 0.05);

        Hover(new(260, 340), seconds: 2);
        Assert.Equal([("PF_Bg_0", RenderLayers.FadingBackground), ("PF_Bg_1", RenderLayers.Background)],
            Far.Landscapes.Select(land => (land.Object.Name, land.Object.Children[0].Layer)));
        Hover(new(300, 420), seconds: 2);
        float hour = World.GetSystem<WorldTimeSystem>().WorldTime24H;
        Assert.Equal(2500, FogEnd);
        Assert.Equal(LandscapePalette.Of(BiomeType.SnowMountain).Fog.At(hour).Intensity,
            ShaderValues.Global.GetFloat(POWER_FOG), 0.001);

        var far = Far;
        Main.Instance!.ResetGame();
        Seconds(2);
        Assert.Empty(far.Landscapes);
        Assert.Empty(Far.Object.Children);
    }

    [Fact]
    public void WhoWakesFarAwaySeesNothingOfTheLandThatHeLeft()
    {
        Hover(new(250, 340), seconds: 2);
        Hover(new(260, 340), seconds: 0.25f);
        Hover(new(250, 420), seconds: 1 / 30f);
        Assert.Equal(("PF_Bg_0", 1), (Assert.Single(Far.Landscapes).Object.Name, Blend));
    }

    [Fact]
    public void TheNextWorldBeginsWithItsOwnLand()
    {
        Hover(new(300, 420), seconds: 2);
        Assert.Contains(Far.Landscapes, land => land.Object.Name == "PF_Bg_1");

        var mountains = TileManager.Instance.Grid;
        Facade.Instance.SendCommand(CtrlName.WorldCtrl, WorldCtrl.CHANGE_WORLD);
        FramesUntil(() => TileManager.Instance.Grid != mountains && QuickStart.IsPlaying && !Player.IsNone, maxFrames: 5000);
        for (int frame = 0; frame < 10; frame++)
        {
            Frames(1);
            Assert.Equal(("PF_Bg_0", 1), (Assert.Single(Far.Landscapes).Object.Name, Blend));
        }
    }

    [Fact]
    public void AStormTakesTheSkyByItsWeightAndLightningTakesTheStorm()
    {
        World.GetSystem<WorldTimeSystem>().WorldTime = 12 * WorldTimeSystem.SecondsAnHour;
        var storm = new WeatherEnvironmentOverride { active = 1, sky = new(Color.Black, 0.4f) };
        var colors = World.GetSystem<WeatherEnvironmentOverrideSystem>();
        colors.Enabled = false;
        float SkyIntensity(float weight, float flash)
        {
            WeatherApi.Weather.Override = storm with { weatherWeight = weight, thunderFlashWeight = flash };
            Frames(1);
            return ShaderValues.Global.GetFloat(INTENSITY_SKY);
        }

        Assert.Equal(0.7, SkyIntensity(weight: 0.5f, flash: 0), 0.001);
        Assert.Equal(0.4, SkyIntensity(weight: 2, flash: 0), 0.001);
        Assert.Equal(0.44, SkyIntensity(weight: 1, flash: 1), 0.001);
        Assert.False(Far.Object.FindDeep("Sun")!.Active);

        colors.Enabled = true;
        Frames(1);
        Assert.Equal(1, ShaderValues.Global.GetFloat(INTENSITY_SKY), 0.001);
        Assert.True(Far.Object.FindDeep("Sun")!.Active);
    }

    void Hover(Vector2 place, float seconds)
    {
        for (int frame = 0; frame < seconds * 60; frame++)
        {
            Entities.PlaceUnit(Player, place);
            Frames(1);
        }
    }
}
