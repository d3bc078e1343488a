using Thornveil.Network;
using ThornveilBuffSystem;
using static Thornveil.PlayerFigure;

namespace ThornveilPlayerSystem;

// Using an item from the bag at once, without aiming.
public sealed partial class ItemHandleSystem
{
    const int EatAudioId = 116, DrinkAudioId = 114;

    public void UseItem(ItemModel itemModel)
    {
        if (itemModel is ItemBoundMagicModel scroll) UseBoundMagicItem(scroll);
        else if (itemModel.ItemData.IsConsumable) UseItemConsumable(itemModel);
        else if (ItemProxy.IsDirectEquipItem(itemModel)) UseItemEquipment(itemModel);
        else if (itemModel is ItemCreatureStatueModel statue && players.TryFirst(out var player))
            SetUp(statue, Entities.Get<Position>(player).XY + Vector2.UnitX);
    }

    /// <summary>False while the item cools down, or his hand is still busy with the last bite.</summary>
    public bool UseItemConsumable(ItemModel itemModel)
    {
        var view = UnitManager.Instance.GetLocalPlayerView();
        bool isBusy = itemModel.CurCD > 0 || view?.BackHandAnimation is AnimationType.Eat or AnimationType.Drink;
        if (isBusy || !players.TryFirst(out var player)) return false;

        int itemId = itemModel.ItemId;
        var food = ConfigManager.Instance.GetConsumableDataByConsumableId(itemId);
        int audioId = food.Anima == ConsumableData.AnimaType.Eat ? EatAudioId : DrinkAudioId;
        Sound3DCreateEvent.PostUnvaried(Commands, audioId, Entities.Get<Position>(player).XY);
        foreach (var (buffId, level, seconds) in food.Buffs)
            World.GetSystem<BuffCreateSystem>().AddBuffToUnit(player, (uint)buffId, level, seconds);

        view?.Consume(itemId);
        Entities.Get<PlayerSpineComponent>(player).consumeItemId = itemId;
        NetGameManager.Instance?.Report(new PlayerReport.Consumed(itemId));
        UseUp(itemModel);
        Click();
        return true;
    }

    /// <summary>A known magic is refilled, and raised if the scroll's is higher; a new one takes the scroll's slot.</summary>
    public void UseBoundMagicItem(ItemBoundMagicModel scroll)
    {
        var magics = MagicProxy.Instance;
        var scrollId = scroll.ItemId;
        var magic = scroll.BoundMagicData;
        int slot = Bag.FindSlot(item => item == scroll);
        if (slot == ItemProxy.NoSlot || scroll.ItemCount <= 0 || magic.Id == 0) return;

        if (magics.GetItemMagicModelByKind(magic.Kind) is { } learned)
        {
            learned.ItemId = Math.Max(learned.ItemId, magic.Id);
            learned.ItemCount = learned.ItemData.StackMax;
            Bag.RemoveItem(slot);
            Facade.Instance.PostNotification(MagicProxy.NOTI_RECHARGE_MAGIC, magic.Kind, learned.RechargeTime);
            TipsManager.GetInstance().AddTips($"{learned.GetDisplayName()} 充能成功");
        }
        else
        {
            learned = MagicProxy.CreateItemMagicModel(magic.Kind, magic.Id, scroll.GetChargeStackMax());
            magics.AddItemMagicModel(learned);
            Bag.TryReplaceInventoryItem(scroll, learned.GetCopy());
        }
        QuestTaskProxy.Report(TaskType.UseItem, scrollId);
        Click();
    }

    /// <summary>Puts the piece on; one that no slot takes stays in the bag.</summary>
    public void UseItemEquipment(ItemModel itemModel)
    {
        var data = World.GetSystem<PlayerDataSystem>();
        if (data.PlayerModel is null || itemModel.ItemData.Tag.ToEquipmentIndex() is null) return;

        // The piece that comes off takes its slot: the key that has drawn the sword brings back the pickaxe.
        var piece = itemModel.GetCopy();
        int slot = Bag.FindSlot(item => item == itemModel);
        Bag.RemoveItem(slot);
        itemModel.ItemCount = 0;
        data.SetEquipment(piece, slot);
        World.GetSystem<EquipEventSystem>().Equipment(UnitManager.Instance.GetLocalPlayer(), piece.ItemId);
        QuestTaskProxy.Report(TaskType.UseItem, piece.ItemId);
        Click();
    }

    void SetUp(ItemCreatureStatueModel statue, Vector2 place)
    {
        var player = UnitManager.Instance.GetLocalPlayer();
        Click();
        if (StatueSpot.Near(place, Entities.Get<Position>(player).XY, statue.CreatureKind) is not { } spot)
        {
            TipsManager.GetInstance().AddTips("这里太挤，放不下它");
            return;
        }

        var pose = UnitManager.GetCreatureStatueCreateInfo(statue.LoopAnima, statue.FaceLeft);

        // Nothing would bring a thing of stone back from beyond the edge of the world.
        var grid = TileManager.Instance.Grid;
        spot = Vector2.Clamp(spot, Vector2.Zero, new(grid.Width, grid.Height));
        UnitManager.Instance.CreateLocalCreature(
            spot, pose, statue.CreatureKind, player, creatorUnitId: Entities.Get<UnitIDComponent>(player).id);
        UseUp(statue);
    }
}
