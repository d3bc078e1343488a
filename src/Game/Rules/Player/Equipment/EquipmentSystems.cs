using Thornveil.Network;
using ThornveilBuffSystem;
using static Thornveil.ItemData;

namespace ThornveilPlayerSystem;

// A change of equipment takes three frames: the event becomes requests, the requests change the unit's values, and
// the pieces that are then worn are looked over for complete sets. The systems run in the opposite order.

/// <summary>The one way to change what a unit wears.</summary>
[In<BookkeepingGroup>, After<AddEquipmentSystem>]
public sealed class EquipEventSystem : EntitySystem
{
    readonly List<(Entity Unit, EquipmentSlot Slot, int ItemId)> events = [];

    /// <summary>A piece goes to the slot of its own tag. Id 0 empties the slot of the tag given.</summary>
    public void Equipment(Entity unitEntity, int itemId, ItemTagType itemTagType = ItemTagType.Unknow)
    {
        var tag = itemId == 0 ? itemTagType : ConfigManager.Instance.GetItemDataByItemId(itemId).Tag;
        if (EquipmentSlot.Of(tag) is not { } slot || !Entities.Exists(unitEntity)) return;
        events.Add((unitEntity, slot, itemId));
        if (!Entities.Has<UnLocalUnitComponent>(unitEntity))
            NetGameManager.Instance?.Report(new PlayerReport.Equipment(tag, itemId));
    }

    protected override void OnUpdate()
    {
        foreach (var (unit, slot, itemId) in events) slot.RequestChange(Entities, Commands, unit, itemId);
        events.Clear();
    }
}

[In<BookkeepingGroup>, After<UpdateEquipmentSystem>]
public sealed class RemoveEquipmentSystem : EntitySystem
{
    [Gate]
    readonly Query undressing = new Query()
        .Any<RemoveEquipmentWeapon, RemoveEquipmentHat, RemoveEquipmentCloth>()
        .Any<RemoveEquipmentShoes, RemoveEquipmentAccessory, RemoveEquipmentSpecial>();

    protected override void OnUpdate()
    {
        foreach (var unit in undressing)
            foreach (var slot in EquipmentSlot.All)
            {
                int piece = slot.TakeOff(Entities, Commands, unit) ?? 0;
                if (piece == 0) continue;
                EquipmentBonus.Withdraw(Entities, unit, piece);
                WithdrawSetBuffs(unit, piece);
            }
    }

    void WithdrawSetBuffs(Entity unit, int piece)
    {
        foreach (var set in ConfigManager.Instance.CoordinateDataMap.Where(set => set.Coordinates.Contains(piece)))
            foreach (var (buffId, _) in set.Buffs) World.GetSystem<BuffDestroySystem>().AddBuffToUnit(unit, (uint)buffId);
    }
}

[In<BookkeepingGroup>, After<RemoveEquipmentSystem>]
public sealed class AddEquipmentSystem : EntitySystem
{
    [Gate]
    readonly Query dressing = new Query()
        .Any<AddEquipmentWeapon, AddEquipmentHat, AddEquipmentCloth>()
        .Any<AddEquipmentShoes, AddEquipmentAccessory, AddEquipmentSpecial>();

    protected override void OnUpdate()
    {
        foreach (var unit in dressing)
            foreach (var slot in EquipmentSlot.All)
                if (slot.PutOn(Entities, Commands, unit) is int piece) EquipmentBonus.Grant(Entities, unit, piece);
    }
}

/// <summary>Grants the buffs of complete sets. One that the unit already has is only refreshed.</summary>
[In<BookkeepingGroup>]
public sealed class UpdateEquipmentSystem : EntitySystem
{
    [Gate] readonly Query changed = new Query().All<EquipmentChange>();

    protected override void OnUpdate()
    {
        foreach (var unit in changed)
        {
            Commands.Remove<EquipmentChange>(unit);
            // The last slot, the special one, belongs to no set.
            int[] worn = [.. EquipmentSlot.All.SkipLast(1).Select(slot => slot.Staying(Entities, unit))];
            foreach (var set in ConfigManager.Instance.CoordinateDataMap)
                if (set.Coordinates.Count > 0 && set.Coordinates.All(worn.Contains)) Grant(unit, set);
        }
    }

    void Grant(Entity unit, CoordinateData set)
    {
        foreach (var (buffId, level) in set.Buffs)
            World.GetSystem<BuffCreateSystem>().AddBuffToUnit(unit, (uint)buffId, level, BuffCreateSystem.Permanent);
    }
}
