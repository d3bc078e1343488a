using Engine.Physics;
using static Thornveil.PlayerFigure;

namespace ThornveilUnitSystem;

// What players, items and bullets are made of. Creatures have a file of their own.

static class PlayerParts
{
    public static void Add(UnitBuilder unit)
    {
        var row = ConfigManager.Instance.PlayerData;
        var blob = PlayerBlob.Read(unit.Record.info);
        unit.With(new PlayerUnitComponent(blob.Id))
            .With(new Position(PlaceOf(unit)))
            .With(new GravityFactor(row.Gravity))
            .With(new PlayerInfomationComponent(blob.Hp, row.Hp, blob.Mp, row.Mp, atk: row.Damage, def: 0))
            .With<PlayerTimerComponent>()
            .With(new PlayerHpregenTimerCpt(ConfigManager.PLAYER_HP_REGEN_CD))
            .With(new PlayerMpregenTimerCpt(ConfigManager.PLAYER_MP_REGEN_CD))
            .With<TemperatureComponent>()
            .With(new TemperatureResistComponent(row.HeatResisting, row.ColdResistant));

        unit.With(new UnitFactionComponent(UnitAllegiance.PlayerTeamFactionId))
            .With<OwnerCombatIntent>()
            .With<PlayerLastDamageSourceComponent>()
            .WithList<UnitBeAttackBufferData>();

        unit.WithIf<UnitHaveGameObject>(row.HaveGameObject)
            .With(blob.Look)
            .With(new PlayerSpineComponent { loopAnima = AnimationType.Idle, opacity = 1 })
            .WithIf(blob.Weapon.ItemId > 0, new AddEquipmentWeapon(blob.Weapon.ItemId))
            .WithIf(blob.Hat.ItemId > 0, new AddEquipmentHat(blob.Hat.ItemId))
            .WithIf(blob.Cloth.ItemId > 0, new AddEquipmentCloth(blob.Cloth.ItemId))
            .WithIf(blob.Shoes.ItemId > 0, new AddEquipmentShoes(blob.Shoes.ItemId))
            .WithIf(blob.Accessory.ItemId > 0, new AddEquipmentAccessory(blob.Accessory.ItemId));
    }

    /// <summary>The players of other games stand behind this game's own, even before they first say where they are.</summary>
    static Vector3 PlaceOf(UnitBuilder unit) => unit.Record.local
        ? unit.PlaceIn(GameLayers.PLAYER_LAYER)
        : new(unit.Record.unitPos, GameLayers.PLAYER_LAYER);
}

static class ItemParts
{
    public static void Add(UnitBuilder unit, ItemUnitComponent pile, float now) => unit
        .With(pile)
        .With(new Position(unit.PlaceIn(GameLayers.ITEM_LAYER)))
        .With(Velocity.Along(unit.Record.angle, unit.Record.velocity))
        .With(new GravityFactor(1))
        .With(new ItemCreateTimeCpt(now))
        .With(new ItemUnitCombineCpt(now, CanStack(pile)))
        .With<UnitHaveGameObject>()
        .With(new ItemSurfaceComponent(opacity: 1));

    static bool CanStack(ItemUnitComponent pile) =>
        ConfigManager.Instance.ItemDataMap[pile.itemId].CanStack && pile.boundMagicId == 0;
}

static class BulletParts
{
    const int Arrow = UnitType.BULLET;

    public static void Add(UnitBuilder unit, ref XorShift32 random)
    {
        var record = unit.Record;
        var row = ConfigManager.Instance.BulletDataMap[unit.UnitIndex];
        var blob = BulletBlob.Read(record.info);
        var place = unit.PlaceIn(GameLayers.FX_FRONT_LAYER);

        unit.With(new BulletUnitComponent(record.creatorEntity, record.creatorUnitId))
            .With(blob.Bullet)
            .With<BulletTimerComponent>()
            .With(new BulletSweepComponent(record.unitPos))
            .WithIf<ArrowBulletComponent>(unit.UnitIndex == Arrow)
            .With(new Position(place))
            .With(Velocity.Along(record.angle, blob.Speed <= 0 && record.velocity > 0 ? record.velocity : blob.Speed))
            .With(new GravityFactor(row.Gravity))
            .With(new Rotation(record.angle))
            .With(new EffectSurfaceComponent { rotationAngle = new(0, 0, record.angle) });

        Sound3DCreateEvent.Post(unit.Commands, row.CreateAudio, record.unitPos, ref random);
        Sound3DCreateEvent.Post(unit.Commands, row.LoopAudio, record.unitPos, ref random, follow: unit.Entity);
        EffectCreateEvent.Post(unit.Commands, row.CreateEffectId, place);
        EffectCreateEvent.Post(unit.Commands, row.UpdateEffectId, place, follow: unit.Entity);
    }
}
