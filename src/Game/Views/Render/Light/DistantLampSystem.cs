using ThornveilRenderCameraSystem;

namespace Thornveil;

/// <summary>
/// A lamp shines further than the drawn cells reach beyond the view. So those without a picture, and without a light entity
/// of their own, shine as well, or their light would jump in when the camera comes near.
/// </summary>
[In<PresentationGroup>]
public sealed class DistantLampSystem : CellWindowSystem
{
    /// <summary>No lamp shines over more cells than this.</summary>
    const int Reach = 12;

    [Gate] readonly Query pictures = new Query().All<RenderTileSignComponent>();
    readonly List<Cell> lamps = [];
    CellWindow searched;

    public LightFans Fans { get; } = new(RenderLayers.Default);

    protected override void OnStartRunning()
    {
        Fans.Show();
        searched = default;
    }

    protected override void Update(TileGrid grid, CellWindow window)
    {
        if (window != searched) FindLamps(grid, window);
        searched = window;

        Fans.Clear();
        foreach (var cell in lamps)
            if (LampLook.LightOf(cell) is { } light && !ShinesByItself(cell)) Fans.Add(LampDrawSystem.FanOf(cell, light));
    }

    protected override void OnStopRunning() => Fans.Hide();

    void FindLamps(TileGrid grid, CellWindow window)
    {
        lamps.Clear();
        var area = window.Grow(Reach, Reach).Within(grid);
        for (int i = area.MinI; i < area.MaxI; i++)
            for (int j = area.MinJ; j < area.MaxJ; j++)
                if (LampLook.LightOf(grid[i, j]) is not null) lamps.Add(grid[i, j]);
    }

    bool ShinesByItself(Cell cell) =>
        Entities.TryGet(cell.GetOrDefault<RenderTileSignComponent>().entity, out TileLightComponent lamp)
        && Entities.Get<TileLightMeshComponent>(lamp.lightEntity).strength > 0;
}
