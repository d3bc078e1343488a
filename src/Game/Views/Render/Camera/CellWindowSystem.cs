using Thornveil.MapEditor;

namespace ThornveilRenderCameraSystem;

/// <summary>A render system that works on the window around the camera, and rests while there is no camera or no grid.</summary>
public abstract class CellWindowSystem : EntitySystem
{
    readonly Query cameras = CellWindow.Cameras();

    protected sealed override void OnUpdate()
    {
        if (CellWindow.Around(cameras, Entities) is not { } window) ReportMissing("RenderCamera Entity");
        else if (TileManager.Current?.Grid is { Count: > 0 } grid && grid.Entities == Entities) Update(grid, window);
        else ReportMissing("TileManager 网格上下文");
    }

    protected abstract void Update(TileGrid grid, CellWindow window);

    /// <summary>The game gets its camera and grid sooner or later; the map editor has them from the start or never.</summary>
    void ReportMissing(string what)
    {
        if (!WorldTileContextResolver.IsEditorWorld(World)) return;
        Debug.LogError($"[MapEditor] 编辑器 World 缺少 {what}，已停止 {GetType().Name}");
        Enabled = false;
    }
}
