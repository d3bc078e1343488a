using Thornveil.MapEditor;

namespace ThornveilRenderCameraSystem;

/// <summary>A render system that works on the window around the camera, and rests while there is no camera or no grid.</summary>
public abstract class WindowSystem : EntitySystem
{
    readonly Query cameras = RenderWindow.Cameras();

    protected sealed override void OnUpdate()
    {
        if (RenderWindow.Around(cameras, Entities) is not { } window) Lacks("RenderCamera Entity");
        else if (TileManager.Current?.Grid is { Count: > 0 } grid && grid.Entities == Entities) Update(grid, window);
        else Lacks("TileManager 网格上下文");
    }

    protected abstract void Update(TileGrid grid, RenderWindow window);

    /// <summary>The game gets its camera and grid sooner or later; the map editor has them from the start or never.</summary>
    void Lacks(string what)
    {
        if (!WorldTileContextResolver.IsEditorWorld(World)) return;
        Debug.LogError($"[MapEditor] 编辑器 World 缺少 {what}，已停止 {GetType().Name}");
        Enabled = false;
    }
}
