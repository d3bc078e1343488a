using Engine.Graphics;
using Engine.Interface;
using Engine.Scene;

namespace Thornveil.MapEditor;

/// <summary>Stands in for the items, creatures and markers of a map, which come to life only in a world.</summary>
sealed class MapObjectPictures(SceneObject parent)
{
    const float ItemDepth = -10, CreatureDepth = -50, ItemSize = 0.75f, CreatureSize = 1.25f;
    const int SortingOrder = 30, LongestName = 32;

    static readonly Color ItemColor = new(0.95f, 0.86f, 0.38f), CreatureColor = new(0.5f, 0.92f, 0.72f);

    readonly SceneObject root = new("MapEditorEntityVisualRoot", parent);
    readonly Dictionary<object, SceneObject> pictures = new(ReferenceEqualityComparer.Instance);

    public void Show(MapDocument document)
    {
        var present = new HashSet<object>([.. document.Entities, .. document.Markers], ReferenceEqualityComparer.Instance);
        foreach (var (shown, picture) in pictures)
        {
            if (present.Contains(shown)) continue;
            picture.Destroy();
            pictures.Remove(shown);
        }

        foreach (var entity in document.Entities.Where(entity => !pictures.ContainsKey(entity))) pictures[entity] = Draw(entity);
        foreach (var marker in document.Markers.Where(marker => !pictures.ContainsKey(marker))) pictures[marker] = Draw(marker);
    }

    SceneObject Draw(MapEntitySnapshot entity)
    {
        bool isItem = entity.kind == MapEntityKind.Item;
        var picture = new SceneObject($"Entity_{entity.guid}", root)
        {
            LocalPosition = new(entity.x, entity.y + 0.5f, isItem ? ItemDepth : CreatureDepth),
            LocalScale = new(entity.flipX ? -1 : 1, 1),
        };

        string iconName = isItem
            ? ConfigManager.Instance.ItemDataMap[entity.typeId].Icon
            : ConfigSafe.GetCreatureColorfulIconName(entity.typeId);
        if (MapEditorPalette.IconNamed(iconName) is { } icon)
        {
            var size = icon.Size / Math.Max(icon.Width, icon.Height) * (isItem ? ItemSize : CreatureSize);
            picture.Add(new SpriteRenderer { Sprite = icon, Size = size, SortingOrder = SortingOrder });
        }
        else if (isItem) Write(picture, $"物品 {entity.typeId}", ItemColor);
        else Write(picture, $"生物 {entity.typeId}", CreatureColor);
        return picture;
    }

    SceneObject Draw(MapMarker marker)
    {
        var picture = new SceneObject($"Marker_{marker.guid}", root)
        {
            LocalPosition = new(marker.j + 0.5f, marker.i + 0.5f, CreatureDepth),
        };
        picture.Add(new SpriteRenderer { Sprite = Sprite.White, Size = Vector2.One, Color = Color.Black.WithAlpha(0.45f) });
        Write(new SceneObject("Name", picture), marker.name.Shorten(LongestName), Color.White);
        return picture;
    }

    static void Write(SceneObject picture, string words, Color color) =>
        picture.Add(new WorldText { Text = words, Color = color }).Renderer.SortingOrder = SortingOrder;
}
