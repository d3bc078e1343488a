using Engine.Animation;
using Engine.Graphics;

namespace ThornveilUnitSystem;

/// <summary>Shows the icon of a pile flying into the pile that has absorbed it.</summary>
[In<SoundAndEffectGroup>]
public sealed class ItemCombineAnimaSystem : EntitySystem
{
    const string Pool = "ItemCombineAnima";
    const float Depth = -30, FlightSeconds = 0.2f, SwellsTo = 1.2f;

    [Gate] readonly Query merges = new Query().All<ItemCombineAnimaCpt>();

    protected override void OnUpdate()
    {
        foreach (var merge in merges)
        {
            Play(Entities.Get<ItemCombineAnimaCpt>(merge));
            Commands.Destroy(merge);
        }
    }

    static void Play(ItemCombineAnimaCpt merge)
    {
        if ((PoolCtrl.Instance.Take(Pool) ?? UnitViewPool.InstantiateView(UnitType.ITEM)) is not { } icon) return;
        icon.Get<SpriteRenderer>()!.Sprite = ItemTemplates.IconOf(ConfigManager.Instance.ItemDataMap[merge.itemId].Icon);
        icon.LocalPosition = new(merge.startPos, Depth);
        icon.LocalScale = Vector2.One;
        icon.Active = true;

        Tween.To(1, SwellsTo, FlightSeconds / 2, scale => icon.LocalScale = new(scale)).Delayed(FlightSeconds / 2).BoundTo(icon);
        Tween.To(() => merge.startPos, merge.endPos, FlightSeconds, place => icon.LocalPosition = new(place, Depth))
            .BoundTo(icon)
            .OnComplete(() => PoolCtrl.Instance.Push(Pool, icon));
    }
}
