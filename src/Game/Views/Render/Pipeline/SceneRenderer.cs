using Engine.Graphics;
using Engine.Scene;
using static Thornveil.RenderFeatureTypeEnum;

namespace Thornveil;

/// <summary>Gives the camera on its object the passes that draw the world.</summary>
public sealed class SceneRenderer : Behaviour
{
    public const string DistortionMaskName = "DistortionMaskFeature", DistortionName = "ScreenDistortion";
    public const string GrabName = "GrabScreen", WaterName = "DrawWater";

    static readonly Color BehindEverything = Color.Parse("#86D0F4");

    /// <summary>The passes by the numbers with which settings and tools switch them. One pass may have several.</summary>
    public IReadOnlyList<RenderPass> Slots { get; private set; } = [];

    public CommonPostRenderFeature Magnifier { get; private set; } = null!;

    protected override void OnCreate()
    {
        LayerSwitch lava = new("Lava", RenderLayers.Liquid_Lava), water = new(WaterName, RenderLayers.Liquid_Water);
        var sky = new SkyLightPass();
        var lamps = new SceneLightPass();
        var units = new OwnLightPass();
        var unlit = new MatterPass("Unlit", lava, water) { Active = false };
        var lit = new LitScenePass(unlit, sky, lamps, units);

        var (creatureMask, creatureOutline) = Outline(CreatureOutline, RenderLayers.CreatureHighLight, "#FFF3D6");
        var tileMask = new RenderObjectToRtFeature($"{TileOutline}Mask", RenderLayers.TileHighLight, TileOutline);
        var figures = new RenderObjectToRtFeature("FigureMask", RenderLayers.Creature, TileOutline) { OnlyWith = tileMask };
        var tileOutline =
            new CommonPostRenderFeature($"{TileOutline}") { Mat = Line("#FFE7A0"), Mask = tileMask, Cover = figures };
        var (redMask, redOutline) = Outline(TileOutlineRed, RenderLayers.TileHighLightRed, "#E2483D");

        var grab = new CustomGrabScreenRenderFeature(GrabName, GrabScreen);
        var heat = new RenderObjectToRtFeature(DistortionMaskName, RenderLayers.Distortion, None, baseSize: 128);
        var distortion =
            new CommonPostRenderFeature(DistortionName) { Mat = new("screen/distortion"), Mask = heat, Source = grab };
        Magnifier = new("Magnifier") { Mat = new("screen/magnifier"), Source = grab, Active = false };

        var camera = Object.Get<Camera>()!;
        camera.ClearColor = BehindEverything;
        camera.Passes.Clear();
        camera.Passes.AddRange(
            sky, lamps, units, new BackdropPass(), lava, water, lit, unlit,
            creatureMask, creatureOutline, tileMask, figures, tileOutline, redMask, redOutline,
            new GlowPass(), heat, grab, distortion, Magnifier);
        Slots =
        [
            creatureMask, creatureMask, tileMask, redMask, lava, sky, lamps, lit, lit, lit,
            unlit, lava, tileOutline, redOutline, creatureOutline, grab, heat, distortion, water, Magnifier,
        ];
    }

    static (RenderPass Mask, RenderPass Outline) Outline(RenderFeatureTypeEnum id, int layer, string color)
    {
        var mask = new RenderObjectToRtFeature($"{id}Mask", layer, id);
        return (mask, new CommonPostRenderFeature(id.ToString()) { Mat = Line(color), Mask = mask });
    }

    static Material Line(string color)
    {
        var material = new Material("screen/outline");
        material.Values.Set("_Color", Color.Parse(color));
        material.Values.Set("covered", 0f);
        return material;
    }
}
