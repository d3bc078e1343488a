using ThornveilRenderCameraSystem;
using ThornveilTileSystem;

namespace Thornveil;

/// <summary>
/// The glow around lava, cast when it has flowed, and in the frame after cells have asked for pictures. Only its rim has rays.
/// </summary>
[In<PresentationGroup>]
public sealed class LavaLightRenderSystem : TileSystem
{
    static readonly Vector3 Glow = new(0.42f, 0.17f, 0.06f);

    [Gate] readonly Query lava = new Query().All<LiquidLavaComponent, RenderTileSignComponent>();
    [Gate] readonly Query requests = new Query().All<AddRenderTileSignComponent>();
    bool lastRender;
    int lastOutline;

    public LightFans Fans { get; } = new(RenderLayers.Liquid_Lava);

    protected override void OnStartRunning()
    {
        Fans.Show();
        lastRender = true;
    }

    protected override void Update(TileGrid grid)
    {
        int outline = OutlineOfLava(grid);
        if (lastRender || outline != lastOutline)
        {
            Fans.Clear();
            foreach (var entity in lava)
            {
                var cell = grid[entity];
                if (IsRim(cell)) Fans.Add(LightFan.Of(cell, cell.Lava / (float)byte.MaxValue, Glow));
            }
        }
        lastRender = !requests.IsEmpty;
        lastOutline = outline;
    }

    protected override void OnStopRunning() => Fans.Hide();

    /// <summary>A number that changes when lava enters or leaves a cell in view, or its level there moves noticeably.</summary>
    int OutlineOfLava(TileGrid grid)
    {
        const int LevelStep = 16;
        var outline = new HashCode();
        foreach (var entity in lava)
        {
            outline.Add(entity.Index);
            outline.Add(grid[entity].Lava / LevelStep);
        }
        return outline.ToHashCode();
    }

    static bool IsRim(Cell cell) => cell.Above.Lava == 0 || cell.Below.Lava == 0 || cell.Left.Lava == 0 || cell.Right.Lava == 0;
}
