using Engine.Graphics;

namespace Thornveil;

/// <summary>A dropped pile shows its item's icon, fades with it and shrinks on its way into the bag.</summary>
public sealed class ItemComponentFollowEntity : ComponentFollowEntity
{
    SpriteRenderer Picture => field ??= Object.Get<SpriteRenderer>()!;

    public override void ResetAnima() => Object.LocalScale = Vector2.One;

    protected override void OnEntityChanged()
    {
        if (Entities.TryGet(Entity, out ItemUnitComponent pile))
            Picture.Sprite = ItemTemplates.IconOf(ItemProxy.CreateItem(pile with { count = 1 }).GetUIIconName());
    }

    protected override void Show()
    {
        Picture.Color = Picture.Color.WithAlpha(Entities.Get<ItemSurfaceComponent>(Entity).opacity);
        Object.LocalScale = new(Entities.TryGet(Entity, out ItemPickUpVisualComponent flight) ? flight.scale : 1);
    }
}
