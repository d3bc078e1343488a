using static Thornveil.ItemData;

namespace ThornveilPlayerSystem;

/// <summary>The local player's gear loses one point in each frame with blows, however many there are.</summary>
public abstract class EquipmentWearSystem<TBlow> : EntitySystem where TBlow : struct, IComponent
{
    const int BreakingSound = 58;

    [Gate] readonly Query blows = new Query().All<TBlow>();

    protected abstract void OnBlow(PlayerModel player);

    protected sealed override void OnUpdate()
    {
        if (World.GetSystem<PlayerDataSystem>().PlayerModel is { } player) OnBlow(player);
        foreach (var blow in blows) Commands.Destroy(blow);
    }

    /// <summary>A piece that breaks is replaced from the bag, if there is anything for its slot.</summary>
    protected void WearDown(PlayerModel player, EquipmentIndex index)
    {
        if (player[index] is not { IsEmpty: false, ItemId: var itemId } piece) return;
        piece.OnUse();
        if (!piece.IsEmpty) return;

        var tag = index.ToItemTag();
        var replacement = player[index] = TakeReplacement(itemId, tag);
        World.GetSystem<EquipEventSystem>().Equipment(UnitManager.Instance.GetLocalPlayer(), replacement.ItemId, tag);
        PlayAtPlayer(BreakingSound);
    }

    protected void PlayAtPlayer(int audioId)
    {
        if (Entities.TryGet(UnitManager.Instance.GetLocalPlayer(), out Position at))
            Sound3DCreateEvent.Post(Entities, audioId, at.XY);
    }

    /// <summary>The same item if there is one, else any of its kind, with the durability that it has.</summary>
    static ItemModel TakeReplacement(int brokenItemId, ItemTagType tag)
    {
        var bag = ItemProxy.Instance;
        int slot = bag.FindSlot(item => item.ItemId == brokenItemId);
        if (slot == ItemProxy.NoSlot) slot = bag.FindSlot(item => item.ItemData.Tag == tag);
        var replacement = bag.GetItem(slot)?.GetCopy() ?? ItemProxy.CreateEmptyItem();
        bag.RemoveItem(slot);
        return replacement;
    }
}

[In<BookkeepingGroup>, Before<EquipEventSystem>]
public sealed class UseWeaponEquipment : EquipmentWearSystem<UseWeaponEquipmentCpt>
{
    const int PlainHitSound = 165;

    protected override void OnBlow(PlayerModel player)
    {
        int sound = ConfigManager.Instance.GetEquipmentDataByEquipmentId(player.Weapon?.ItemId ?? 0).HitAudio;
        PlayAtPlayer(sound == 0 ? PlainHitSound : sound);
        WearDown(player, EquipmentIndex.Weapon);
    }
}

[In<BookkeepingGroup>, Before<EquipEventSystem>]
public sealed class UseDefendEquipment : EquipmentWearSystem<UseDefendEuqipmentCpt>
{
    protected override void OnBlow(PlayerModel player)
    {
        for (var index = EquipmentIndex.Hat; index <= EquipmentIndex.Accessory; index++) WearDown(player, index);
    }
}
