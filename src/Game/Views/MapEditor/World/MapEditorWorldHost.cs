using Engine.Maths;
using Engine.Scene;
using ThornveilRenderCameraSystem;

namespace Thornveil.MapEditor;

/// <summary>
/// The entity world in which one map is shown. It has a grid of its own and the game's render systems, but no rules: nothing
/// flows, falls or grows, so it never differs from the document.
/// </summary>
public sealed class MapEditorWorldHost : IDisposable
{
    /// <summary>Cells that are drawn beyond the view, both sides together.</summary>
    const int Margin = 8;

    static readonly Type[] Systems =
    [
        typeof(AddRenderTileSignSystem), typeof(RenderTileSystem), typeof(RenderWallSystem), typeof(RenderTileGameObjectSystem),
        typeof(RenderTileMatUpdateSystem), typeof(RenderWallMatUpdateSystem),
        typeof(ReRenderTileSystem), typeof(ReRenderWallSystem), typeof(ReRenderLinkTileSystem), typeof(ReRenderLinkWallSystem),
        typeof(RemoveRenderTileSystem), typeof(RemoveRenderTilePartSystem), typeof(RetiredPictureSystem), typeof(CellDrawSystem),
        typeof(LiquidRenderSystem), typeof(LiquidWaveUpdateSystem),
        typeof(TileLightCreateSystem), typeof(TileLightSWSystem), typeof(TileLightTwinkleUpdateSystem), typeof(LampDrawSystem),
    ];

    readonly Entity cameraEntity;
    readonly Query cameras;

    public MapEditorWorldHost(int width, int height)
    {
        TileManager = new() { ViewParent = GameObjectRoot };
        TileManager.AttachExternalGrid(EditorWorld, height, width, TileGrid.CreateCells(EditorWorld.Entities, height, width));
        WorldTileContextResolver.Register(EditorWorld, TileManager);
        cameraEntity = EditorWorld.Entities.Create(new Position());
        cameras = EditorWorld.Entities.Query().All<Position, RenderCameraSizeComponent>();
    }

    public World EditorWorld { get; } = new(Systems);
    public SceneObject GameObjectRoot { get; } = new("MapEditorRenderGoRoot");
    public TileManager TileManager { get; }

    /// <summary>The cells that got a picture in the last update.</summary>
    public RenderWindow Window { get; private set; }

    /// <summary>One frame. The shared systems ask for the current tile manager, so it is the editor's for all of it.</summary>
    public void Update(Rect view, float delta)
    {
        var entities = EditorWorld.Entities;
        entities.Get<Position>(cameraEntity).XY = view.Center;
        entities.Add(cameraEntity, new RenderCameraSizeComponent(Cells(view.Width), Cells(view.Height)));
        Window = RenderWindow.Around(cameras, entities)!.Value;

        using var scope = TileManager.PushScopedInstance(TileManager);
        EditorWorld.Update(delta);

        static int Cells(float extent) => (int)MathF.Ceiling(extent) + Margin;
    }

    public void Dispose()
    {
        WorldTileContextResolver.Unregister(EditorWorld);
        EditorWorld.Dispose();
        TileManager.ReleaseExternalGrid();
        GameObjectRoot.Destroy();
    }
}
