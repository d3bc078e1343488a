using Engine.Scene;
using Engine.Time;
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
    readonly int width, height;

    /// <summary>Fresh memory is slow, so another thread makes them. Until it is done, the entities are that thread's.</summary>
    readonly Task<EntityRange> cells;

    /// <summary>It is of no use before <see cref="TryAttachGrid"/> has succeeded.</summary>
    public MapEditorWorldHost(int width, int height)
    {
        this.width = width;
        this.height = height;
        TileManager = new() { ViewParent = GameObjectRoot };
        cameraEntity = EditorWorld.Entities.Create(new Position());
        cameras = EditorWorld.Entities.Query().All<Position, RenderCameraSizeComponent>();
        cells = Task.Run(() => TileGrid.CreateCells(EditorWorld.Entities, height, width));
    }

    public World EditorWorld { get; } = new(Systems);
    public SceneObject GameObjectRoot { get; } = new("MapEditorRenderGoRoot");
    public TileManager TileManager { get; }

    /// <summary>The cells that got a picture in the last update.</summary>
    public CellWindow Window { get; private set; }

    /// <summary>False while the cells are being made. Scripted frames wait for them, so that they are always the same.</summary>
    public bool TryAttachGrid()
    {
        if (!cells.IsCompleted && !Clock.IsScripted) return false;
        TileManager.AttachExternalGrid(EditorWorld, height, width, cells.GetAwaiter().GetResult());
        WorldTileContextResolver.Register(EditorWorld, TileManager);
        return true;
    }

    /// <summary>One frame. The shared systems ask for the current tile manager, so it is the editor's for all of it.</summary>
    public void Update(Rect view, float delta)
    {
        var entities = EditorWorld.Entities;
        entities.Get<Position>(cameraEntity).XY = view.Center;
        entities.Add(cameraEntity, new RenderCameraSizeComponent(Cells(view.Width), Cells(view.Height)));
        Window = CellWindow.Around(cameras, entities)!.Value;

        using var scope = TileManager.PushScopedInstance(TileManager);
        EditorWorld.Update(delta);

        static int Cells(float extent) => (int)MathF.Ceiling(extent) + Margin;
    }

    public void Dispose()
    {
        Task.WaitAny(cells);
        WorldTileContextResolver.Unregister(EditorWorld);
        EditorWorld.Dispose();
        TileManager.ReleaseExternalGrid();
        GameObjectRoot.Destroy();
    }
}
