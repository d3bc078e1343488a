using ThornveilBuffSystem;

namespace ThornveilPlayerSystem;

/// <summary>
/// The bridge between the local player's entity and his <see cref="Thornveil.PlayerModel"/>. This file: every frame the
/// model follows the entity, and gear goes on and off.
/// </summary>
[In<BookkeepingGroup>, After<EquipEventSystem>]
public sealed partial class PlayerDataSystem : EntitySystem
{
    [Gate] readonly Query living = LocalPlayer.Living().All<TemperatureComponent>();

    /// <summary>Null until a world has been entered.</summary>
    public PlayerModel? PlayerModel { get; private set; }

    /// <summary>The row of what he wields; all zero for bare hands.</summary>
    public EquipmentData Weapon => ConfigManager.Instance.EquipmentDataMap[PlayerModel?.Weapon?.ItemId ?? 0];

    /// <summary>
    /// Puts the piece into the model's slot for its tag, and what was there into the bag. False when no slot takes it:
    /// then it is still the caller's. The unit itself is dressed by <see cref="EquipEventSystem"/>.
    /// </summary>
    public bool SetEquipment(ItemModel equipment, int freeSlot = ItemProxy.NoSlot)
    {
        if (PlayerModel is null || equipment.ItemData.Tag.ToEquipmentIndex() is not { } index) return false;
        SetEquipment(index, equipment, freeSlot);
        return true;
    }

    /// <summary>Null takes the piece off.</summary>
    /// <param name="freeSlot">For the piece that comes off; without one it goes wherever there is space.</param>
    public void SetEquipment(EquipmentIndex index, ItemModel? equipment, int freeSlot = ItemProxy.NoSlot)
    {
        if (PlayerModel is not { } player) return;
        if (player[index] is { } worn)
        {
            if (freeSlot == ItemProxy.NoSlot) ItemProxy.Instance.PickItem(worn.GetCopy());
            else ItemProxy.Instance.PickItemInto(freeSlot, worn, worn.ItemCount);
        }
        player[index] = equipment;
    }

    public void DisposePlayerModel()
    {
        PlayerModel?.Dispose();
        PlayerModel = null;
    }

    protected override void OnUpdate()
    {
        if (!living.TrySingle(out var player)) return;
        var vitals = Entities.Get<PlayerInfomationComponent>(player);
        if (PlayerModel is { } model)
        {
            model.HP = vitals.hp;
            model.HPMax = vitals.hpMax;
            model.MP = vitals.mp;
            model.MPMax = vitals.mpMax;
            model.HPMaxFromBuffs = BuffStats.Bonus(Entities, player, BuffStat.HPMax);
            model.MPMaxFromBuffs = BuffStats.Bonus(Entities, player, BuffStat.MPMax);
            model.Temperature = Entities.Get<TemperatureComponent>(player).temperature;
        }
        if (vitals.hp <= 0) Die(player);
    }

    protected override void OnDestroy() => DisposePlayerModel();
}
