using Engine.Graphics;
using Engine.Scene;
using ThornveilTileSystem;

namespace ThornveilRenderCameraSystem;

/// <summary>
/// Builds the water and the lava of the window anew in every frame: they flow and wave, and a window holds little.
/// </summary>
[In<PresentationGroup>]
public sealed class LiquidRenderSystem : TileSystem
{
    [Gate] readonly Query waterCells = new Query().All<LiquidWaterComponent, RenderTileSignComponent>();
    [Gate] readonly Query lavaCells = new Query().All<LiquidLavaComponent, RenderTileSignComponent>();
    [Gate]
    readonly Query arriving = new Query().All<RenderTileSignComponent>()
        .Any<LiquidWaterAddBufferData, LiquidLavaAddBufferData>();
    VFXLavaSurface? lavaSurfaceVFX;

    public LiquidMesh Water { get; } =
        new(RenderLayers.Liquid_Water, () => LiquidArt.Water, cell => cell.Water, LiquidShape.OfWater);

    public LiquidMesh Lava { get; } = new(RenderLayers.Liquid_Lava, () => LiquidArt.Lava, cell => cell.Lava, LiquidShape.OfLava)
    {
        Stages = DrawStage.Matter | DrawStage.Light,
    };

    LavaBehindUnits SolidLava => field ??= new(Lava);

    protected override void OnStartRunning()
    {
        DrawList.Add(Water);
        DrawList.Add(Lava);
        DrawList.Add(SolidLava);
    }

    protected override void Update(TileGrid grid)
    {
        var waves = World.GetSystem<LiquidWaveUpdateSystem>().Waves;
        Water.Build(grid, waterCells, waves);
        Lava.Build(grid, lavaCells, waves);
        foreach (var entity in arriving)
        {
            if (new LiquidFall(LiquidKind.Water).StreamIn(grid[entity]) is { } water) Water.AddStream(water);
            if (new LiquidFall(LiquidKind.Lava).StreamIn(grid[entity]) is { } lava) Lava.AddStream(lava);
        }

        if (Lava.Surface.Count > 0 && !lavaSurfaceVFX.Alive())
            lavaSurfaceVFX = new SceneObject("Lava Surface").Add<VFXLavaSurface>();
        if (lavaSurfaceVFX.Alive()) lavaSurfaceVFX.Show(Lava.Surface);
    }

    protected override void OnStopRunning()
    {
        DrawList.Remove(SolidLava);
        foreach (var liquid in (ReadOnlySpan<LiquidMesh>)[Water, Lava])
        {
            DrawList.Remove(liquid);
            liquid.Mesh.Clear();
            liquid.Mesh.Dispose();
        }
        if (lavaSurfaceVFX.Alive()) lavaSurfaceVFX.Object.Destroy();
        lavaSurfaceVFX = null;
    }
}
