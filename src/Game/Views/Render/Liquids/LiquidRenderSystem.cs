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

    LiquidBehindUnits WaterBehind => field ??= new(Water, () => LiquidArt.WaterBehind);

    LiquidBehindUnits LavaBehind => field ??= new(Lava, () => LiquidArt.LavaBehind);

    IDrawable[] Drawn => [WaterBehind, LavaBehind, Water, Lava];

    protected override void OnStartRunning()
    {
        foreach (var liquid in Drawn) DrawList.Add(liquid);
    }

    protected override void Update(TileGrid grid)
    {
        var waves = World.GetSystem<LiquidWaveUpdateSystem>().Waves;
        Water.Build(grid, waterCells, waves);
        Lava.Build(grid, lavaCells, waves);
        AddFalling(Water, LiquidKind.Water, grid, waterCells);
        AddFalling(Lava, LiquidKind.Lava, grid, lavaCells);

        if (Lava.Surface.Count > 0 && !lavaSurfaceVFX.Alive())
            lavaSurfaceVFX = new SceneObject("Lava Surface").Add<VFXLavaSurface>();
        if (lavaSurfaceVFX.Alive()) lavaSurfaceVFX.Show(Lava.Surface);
    }

    void AddFalling(LiquidMesh mesh, LiquidKind liquid, TileGrid grid, Query wet)
    {
        var fall = new LiquidFall(liquid);
        foreach (var entity in wet)
        {
            var cell = grid[entity];
            if (cell.Held(liquid) == 0) continue;
            for (cell = cell.Below; fall.IsMouth(cell); cell = cell.Below) mesh.AddBelow(cell);
        }
        foreach (var entity in arriving)
            if (fall.StreamIn(grid[entity]) is { } stream) mesh.AddStream(stream);
    }

    protected override void OnStopRunning()
    {
        foreach (var liquid in Drawn) DrawList.Remove(liquid);
        foreach (var liquid in (ReadOnlySpan<LiquidMesh>)[Water, Lava])
        {
            liquid.Mesh.Clear();
            liquid.Mesh.Dispose();
        }
        if (lavaSurfaceVFX.Alive()) lavaSurfaceVFX.Object.Destroy();
        lavaSurfaceVFX = null;
    }
}
