namespace ThornveilPlayerSystem;

// Using an item of the bag at once, without aiming.
public sealed partial class ItemHandleSystem : EntitySystem
{
    public void UseItem(ItemModel itemModel)
    {
        if (ItemProxy.IsDirectEquipItem(itemModel)) UseItemEquipment(itemModel);
    }

    /// <summary>Puts the piece on; one that no slot takes stays in the bag.</summary>
    public void UseItemEquipment(ItemModel itemModel)
    {
        var (bag, data) = (ItemProxy.Instance, World.GetSystem<PlayerDataSystem>());
        if (data.PlayerModel is null || itemModel.ItemData.Tag.ToEquipmentIndex() is null) return;

        // Its slot is freed first, so that the piece which comes off finds room even in a full bag.
        var piece = itemModel.GetCopy();
        bag.RemoveItem(bag.FindSlot(item => item == itemModel));
        data.SetEquipment(piece);
        World.GetSystem<EquipEventSystem>().Equipment(UnitManager.Instance.GetLocalPlayer(), piece.ItemId);
        QuestTaskProxy.Report(TaskType.UseItem, piece.ItemId);
    }

    protected override void OnUpdate() { }
}
