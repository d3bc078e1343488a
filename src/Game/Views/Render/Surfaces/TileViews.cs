using Engine.Scene;

namespace Thornveil;

/// <summary>The scene objects of plants and furniture, pooled by kind so that scrolling makes no new ones.</summary>
public static class TileViews
{
    /// <summary>A view that stands on the cell and shows its tile as it is now; null when the tile has no template.</summary>
    public static SceneObject? Place(Cell cell, bool isSnowy, SceneObject? parent = null)
    {
        string name = TileViewTemplates.NameOf(cell.Type, cell.State);
        var view = PoolCtrl.Instance.Take(name)
            ?? AssetManager.Instance.GetAsset<SceneObject>(TileViewTemplates.Folder + name)?.Instantiate();
        if (view is null) return null;
        view.SetParent(parent);
        view.LocalPosition = new(cell.Corner, GameLayers.GetPosZ(cell.J, GameLayers.TILE_BACK_LAYER));
        view.Active = true;

        var surface = view.Get<SurfaceBase>()!;
        surface.Init(cell.ExtraData, cell.Shape);
        if (TileFacingRules.UsesFlipX(cell.Type, cell.State)) surface.Facing = TileFacingRules.FacingFromShape(cell.Shape);
        surface.FitInto(cell);
        surface.ChangeSnow(isSnowy);
        if (cell.Has<TileInUseComponent>()) surface.ShowLongInUse();
        return view;
    }

    /// <summary>
    /// A view bears its template's name, and so goes back to the pool it came from, whatever its cell holds by now.
    /// </summary>
    public static void Release(SceneObject view) => PoolCtrl.Instance.Push(view.Name, view);
}
