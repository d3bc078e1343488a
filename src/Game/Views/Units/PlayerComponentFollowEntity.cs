using ThornveilPlayerSystem;
using ThornveilUnitSystem;
using static Thornveil.ItemData;
using static Thornveil.PlayerFigure;

namespace Thornveil;

public sealed class PlayerComponentFollowEntity : FigureFollowEntity<PlayerSurfaceController>
{
    /// <summary>Where players stand together, this game's own is in front.</summary>
    const int OrderOfOthers = -1;

    /// <summary>A swimmer whom a stroke has just lifted is still this deep.</summary>
    const float KneeHeight = 0.7f;

    bool wasDead;
    (short Kind, int SaddleId)? shownMount;

    public override void ResetAnima()
    {
        // Even when it is already idling: the view's last player may have done so in the saddle.
        Surface.SetLoopAnimation(AnimationType.Idle);
        Surface.ActAnimation = AnimationType.None;
    }

    protected override void OnEntityChanged()
    {
        base.OnEntityChanged();
        Surface.Entity = Entity;
        Surface.Renderer.SortingOrder = Entities.Has<UnLocalUnitComponent>(Entity) ? OrderOfOthers : 0;
        Surface.HoldingItemData = Table<ItemData>.None;
        Surface.Poisoned = false;
        Surface.IsHeadInWater = false;
        Surface.IsDigging = false;
        Surface.GiveUpMount();
        shownMount = null;
        Surface.Resurrection();
        ShowLook();

        // The arms still do what this view's last player did, and what this one is at began before he was seen.
        Surface.FrontHandAnimation = Surface.BackHandAnimation = AnimationType.None;
        Surface.SetHandle(ArmAction.none, Entities.GetOrDefault<PlayerSpineComponent>(Entity).curArmAction);
    }

    protected override void Show()
    {
        var figure = Entities.Get<PlayerSpineComponent>(Entity);
        ShowLook();
        FollowLife();
        ShowMount(figure);
        ShowLoop(figure.loopAnima);
        // An act is asked for in one frame, and then plays to its end.
        if (figure.actAnima != AnimationType.None) Surface.ActAnimation = figure.actAnima;
        Surface.IsInteracting = PlayerSurfaceController.IsFurniturePose(figure.loopAnima);
        ShowBearing(figure.faceLeft, figure.opacity, figure.injured);
        Surface.Poisoned = !wasDead && Entities.HasBuff(Entity, (uint)BuffId.Poisoned);
        Surface.IsHeadInWater = !wasDead && Entities.Has<UnitUnderWaterComponent>(Entity);

        Surface.IsAiming = figure.touchWorldPos is not null;
        Surface.Target = figure.touchWorldPos ?? default;
        Surface.SetHandle(figure.preArmAction, figure.curArmAction);
        if (Entities.Has<UnLocalUnitComponent>(Entity)) ShowRemoteHand(figure);
        if (figure.consumeItemId != 0) Surface.Consume(figure.consumeItemId);
    }

    /// <summary>Judged by the place, since players of other games have no physics here.</summary>
    bool IsAfloat => Immersion.Covers(Object.Position.AsVector2() + new Vector2(0, KneeHeight), TileManager.Instance.Grid);

    /// <summary>A fall that ends in standing is a landing, for other players too. Whoever comes down running runs on.</summary>
    void ShowLoop(AnimationType loop)
    {
        bool lands = Surface.LoopAnimation == AnimationType.Air_Down && loop == AnimationType.Idle && !IsAfloat;
        Surface.LoopAnimation = loop;
        if (lands && Surface.ActAnimation == AnimationType.None) Surface.ActAnimation = AnimationType.Land;
    }

    /// <summary>The mount is out of sight while he sits on furniture or lies dead.</summary>
    void ShowMount(in PlayerSpineComponent figure)
    {
        bool isInSaddle = !wasDead && !PlayerSurfaceController.IsFurniturePose(figure.loopAnima);
        (short Kind, int SaddleId)? mount =
            isInSaddle && Riding.MountOf(Entity) is { } ridden ? (ridden.mountKind, ridden.saddleId) : null;
        if (mount == shownMount) return;
        shownMount = mount;

        Surface.GiveUpMount();
        if (mount is (var kind, var saddleId)) Surface.TakeMount(MountView(UnitType.CREATURE + kind, saddleId));
        Surface.ApplySpineStateFromEntityImmediate();
    }

    static CreatureSurfaceController? MountView(int creatureId, int saddleId)
    {
        var view = UnitViewPool.InstantiateView(creatureId)?.Get<CreatureSurfaceController>();
        if (view is null) return null;
        view.SetSaddle(saddleId);
        if (creatureId == CreatureIDConst.ALPACA && saddleId == ItemIDConst.ITEM_ID_DARK_ALPACA_SADDLE)
            view.SetCreatureSkin("Dark");
        ShowElement(view, creatureId);
        return view;
    }

    void FollowLife()
    {
        bool isDead = Entities.Has<UnitDieComponent>(Entity);
        if (wasDead && !isDead) Surface.Resurrection();
        wasDead = isDead;
    }

    /// <summary>The view is dressed again only for what has changed. Without an entity it is stripped bare.</summary>
    void ShowLook()
    {
        if (Entities.TryGet(Entity, out PlayerAppearanceComponent look))
            (Surface.Gender, Surface.HairColor, Surface.Hairstyle, Surface.EyeColor) = look;

        Surface.Weapon = Piece(ItemTagType.Weapon);
        Surface.Hat = Piece(ItemTagType.Hat);
        Surface.Cloth = Piece(ItemTagType.Cloth);
        Surface.Shoes = Piece(ItemTagType.Shoes);
        Surface.Accessory = Piece(ItemTagType.Accessory);
    }

    EquipmentData Piece(ItemTagType slot) =>
        ConfigManager.Instance.EquipmentDataMap[EquipmentSlot.Of(slot)!.Shown(Entities, Entity)];

    /// <summary>The local player's item handler drives his back hand itself; that of another player comes by network.</summary>
    void ShowRemoteHand(in PlayerSpineComponent figure)
    {
        // What he eats or drinks is gone when the clip says so, however unevenly his messages come.
        bool isAtMeal = Surface.BackHandAnimation is AnimationType.Eat or AnimationType.Drink;
        if (!isAtMeal) Surface.HoldingItemData = ConfigManager.Instance.ItemDataMap[figure.netThrowHoldItemId];
        if (isAtMeal || figure.netBackHandAnimation != 0) Surface.BackHandAnimation = (AnimationType)figure.netBackHandAnimation;
    }
}
