using Engine.Graphics;
using Engine.Scene;

namespace Thornveil;

/// <summary>The ghost that shows where an item will go: a copy of it, in a green light or a red one.</summary>
public sealed class ItemPreview : IDisposable
{
    static readonly Rect AroundAPoint = Rect.FromCenter(default, Vector2.One), AroundAStatue = new(-0.5f, 0, 1, 2);

    /// <summary>What is placed appears this many frames later. Its ghost stays until then, or the place would be empty.</summary>
    const int FramesUntilDrawn = 4;

    int framesToStay;

    Subject subject;

    SceneObject? root, ghost;
    PreviewLight light = null!;

    public void Follow(Ghost wanted)
    {
        if (wanted.IsShown) framesToStay = wanted.IsAllowed ? FramesUntilDrawn : 0;
        else if (framesToStay > 0)
        {
            framesToStay--;
            return;
        }

        if (!wanted.IsShown) Hide();
        else if (wanted.Statue is { } statue) ShowStatue(statue, wanted.Place, wanted.IsAllowed);
        else ShowItem(wanted.ItemId, wanted.Place, wanted.IsAllowed);
    }

    void ShowItem(int itemId, Vector2 place, bool isAllowed)
    {
        var wanted = new Subject(itemId);
        if (!IsBuiltFor(wanted)) Build(wanted, GhostOf(itemId), AreaOf(itemId));
        Show(place, isAllowed, isAllowed ? RenderLayers.TileHighLight : RenderLayers.TileHighLightRed);
    }

    void ShowStatue(ItemCreatureStatueModel statue, Vector2 feet, bool isAllowed)
    {
        var wanted = new Subject(statue.ItemId, statue.CreatureKind, statue.LoopAnima, statue.FaceLeft);
        if (!IsBuiltFor(wanted)) Build(wanted, GhostOf(statue), AroundAStatue);
        Show(feet, isAllowed, RenderLayers.CreatureHighLight);
    }

    void Hide()
    {
        if (root.Alive()) root.Active = false;
    }

    public void Dispose() => root?.Destroy();

    bool IsBuiltFor(Subject wanted) => root.Alive() && wanted == subject;

    void Build(Subject wanted, SceneObject? copy, Rect area)
    {
        Dispose();
        subject = wanted;
        root = new(nameof(ItemPreview));
        light = root.Add(new PreviewLight { Area = area });
        ghost = copy;
        ghost?.SetParent(root);
    }

    void Show(Vector2 place, bool isAllowed, int layer)
    {
        root!.Active = true;
        root.LocalPosition = new(place, GameLayers.PREVIEW_LAYER);
        light.IsAllowed = isAllowed;
        ghost?.SetLayer(layer);
    }

    static SceneObject? GhostOf(int itemId)
    {
        if (ConfigManager.IsWall(itemId))
            return Copy($"{CellLooks.WallPath}{ConfigManager.GetWallTypeById(itemId)}_{ConfigManager.GetWallStateById(itemId)}");

        if (ConfigManager.IsTile(itemId))
        {
            var tile = ConfigManager.Instance.GetTileDataByTileId(itemId);
            return Copy(tile.HaveGameObject
                ? TileViewTemplates.Folder + TileViewTemplates.NameOf(tile.Type, tile.State)
                : $"{CellLooks.TilePath}{tile.Type}_{tile.State}");
        }

        var icon = ItemTemplates.IconOf(ConfigManager.Instance.GetItemDataByItemId(itemId).Icon);
        return new SceneObject("icon").Add(new SpriteRenderer { Sprite = icon, Size = Vector2.One }).Object;

        static SceneObject? Copy(string path) => AssetManager.Instance.GetAsset<SceneObject>(path)?.Instantiate();
    }

    static SceneObject? GhostOf(ItemCreatureStatueModel statue)
    {
        var copy = UnitViewPool.InstantiateView(UnitManager.GetUnitIndex(UnitType.CREATURE, statue.CreatureKind));
        if (copy?.Get<CreatureSurfaceController>() is not { } view) return copy;
        view.ForceLoopAnimation((CreatureFigure.AnimationType)statue.LoopAnima);
        view.ApplySurfaceStateImmediate(burn: 0, freeze: 0, petrify: 1);
        view.Facing = statue.FaceLeft ? -1 : 1;
        return copy;
    }

    /// <summary>The cells that it would cover.</summary>
    static Rect AreaOf(int itemId)
    {
        if (!ConfigManager.IsPlaceItem(itemId)) return AroundAPoint;
        if (ConfigManager.Instance.GetTileDataByTileId(itemId).OccupationData is { } cells)
            return Rect.FromCorners(new(cells.MinJ, cells.MinI), new(cells.MaxJ + 1, cells.MaxI + 1));
        return new(Vector2.Zero, Vector2.One);
    }

    /// <summary>An item. Statues of the same item differ in what they show.</summary>
    readonly record struct Subject(int ItemId, short CreatureKind = 0, byte Pose = 0, bool FacesLeft = false);
}
