using Engine.Graphics;
using Engine.Resources;
using Engine.Scene;
using static Thornveil.ItemData;

namespace Thornveil;

/// <summary>Items as things in the world, on a stand, a plate or in a hand: templates made from the item tables.</summary>
public static class ItemTemplates
{
    const string Equipment = "Thornveil/ABResources/Item/Equipment/";
    const string Consumable = "Thornveil/ABResources/Item/Consumable/";
    const string Placement = "Thornveil/ABResources/Item/Placement/";

    /// <summary>All weapons are drawn to one length.</summary>
    const float WeaponLength = 0.8f;

    public static void Register()
    {
        Assets.Provide(Equipment, MakeEquipment);
        Assets.Provide(Consumable, name => name.Split(' ', 3) is ["PF", _, var icon] ? Pictured(name, icon) : null);
        Assets.Provide(Placement, path => path.Split('/') is [_, var icon] ? Pictured(icon, icon) : null);
    }

    public static SceneObject? LoadEquipment(ItemTagType tag, string name) => Load($"{Equipment}{tag}/{name}");

    public static SceneObject? LoadConsumable(ItemData item) => Load($"{Consumable}PF {item.Tag} {item.Icon}");

    public static SceneObject? LoadPlacement(ItemData item) => Load($"{Placement}{item.Tag}/{item.Icon}");

    public static Sprite? IconOf(string icon) => Assets.Find<Sprite>($"{AtlasName.Item}/{icon}");

    static SceneObject? Load(string path) => AssetManager.Instance.GetAsset<SceneObject>(path);

    static SceneObject? MakeEquipment(string path)
    {
        if (path.Split('/') is not [var tag, var name]) return null;
        if (IconOfEquipment(name) is not { } icon) return null;

        var template = Pictured(name, icon);
        if (tag == nameof(ItemTagType.Weapon))
            template.Add(new FXWeapon
            {
                weapon = template.Children[0],
                tip = new("tip", template) { LocalPosition = new(WeaponLength, 0, 0) },
                pictureInHand = $"Weapon/{icon}",
            });
        return template;
    }

    static string? IconOfEquipment(string template)
    {
        if (template == PlayerSurfaceController.BareHands) return "tree-branch";
        var tables = ConfigManager.Instance;
        var equipment = tables.EquipmentDataMap.Values.FirstOrDefault(row => row.PrefabUrl == template);
        return equipment is null ? null : tables.GetItemDataByItemId(equipment.Id).Icon;
    }

    static SceneObject Pictured(string name, string icon)
    {
        var template = SceneObject.CreateTemplate(name);
        new SceneObject("picture", template) { Layer = RenderLayers.Tile_Back }.Add(new SpriteRenderer { Sprite = IconOf(icon) });
        return template;
    }
}
