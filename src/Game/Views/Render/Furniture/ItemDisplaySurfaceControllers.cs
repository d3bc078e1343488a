using Engine.Scene;

namespace Thornveil;

/// <summary>Furniture that holds one item and shows it.</summary>
public abstract class ItemDisplaySurfaceController : SurfaceBase
{
    /// <summary>Where, how large and how turned the item is shown.</summary>
    public SceneObject area = null!;

    /// <summary>Null when it is empty, or holds something that it cannot show.</summary>
    public SceneObject? Shown { get; private set; }

    public int ItemId
    {
        get;
        set
        {
            if (field == value) return;
            field = value;
            Shown?.DestroyNow();
            Shown = value == 0 ? null : Exhibit(TemplateFor(ConfigManager.Instance.GetItemDataByItemId(value)), area);
            Body.Find("set")?.Active = value == 0;
        }
    }

    public override void ChangeExtraData(byte[] info) => ItemId = new TileSingleContainerEventData(info).itemId;

    protected abstract SceneObject? TemplateFor(ItemData item);

    protected static SceneObject? EquipmentTemplate(ItemData item) =>
        item.IsEquipment && ConfigManager.Instance.EquipmentDataMap.TryGetValue(item.Id, out var equipment)
            ? ItemTemplates.LoadEquipment(item.Tag, equipment.PrefabUrl)
            : null;
}

public sealed class ItemFrameSurfaceController : ItemDisplaySurfaceController
{
    protected override SceneObject? TemplateFor(ItemData item) => item.IsEmpty ? null : ItemTemplates.LoadPlacement(item);
}

public sealed class WeaponStandSurfaceController : ItemDisplaySurfaceController
{
    protected override SceneObject? TemplateFor(ItemData item) => EquipmentTemplate(item);
}

public class ArmorStandSurfaceController : ItemDisplaySurfaceController
{
    protected override SceneObject? TemplateFor(ItemData item) => EquipmentTemplate(item);
}

/// <summary>An armour stand that is dressed by code instead of by its tile. The game has none.</summary>
public sealed class ArmorStandController : ArmorStandSurfaceController
{
    public EquipmentData EquipmentData
    {
        get;
        set
        {
            field = value;
            ItemId = value.Id;
        }
    } = Table<EquipmentData>.None;

    public override void ChangeExtraData(byte[] info) { }
}

/// <summary>Knife and fork lie beside it while it is empty.</summary>
public sealed class DinnerPlateSurfaceController : ItemDisplaySurfaceController
{
    protected override SceneObject? TemplateFor(ItemData item) => item.IsConsumable ? ItemTemplates.LoadConsumable(item) : null;
}
