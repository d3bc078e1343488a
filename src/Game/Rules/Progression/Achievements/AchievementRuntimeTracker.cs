using Engine.Time;
using ThornveilPlayerSystem;
using static Thornveil.AchievementConditionType;

namespace Thornveil;

/// <summary>
/// Measures what nobody reports because it is a state: what the player holds, wears, knows and suffers, and whether he has
/// built a room. It rests outside a world, where an empty bag means nothing.
/// </summary>
sealed class AchievementRuntimeTracker(AchievementService service)
{
    const float StateRefreshInterval = 2;

    /// <summary>A run of placements makes one check.</summary>
    const float RoomCheckDelay = 0.15f;

    ItemProxy? observedItemProxy;
    double nextStateRefresh;
    bool initialRoomCheckQueued;

    /// <summary>Around the cell in which he last placed something.</summary>
    (int I, int J, float Delay, double Time)? roomCheck;

    public void RequestRoomRecheck(int tileI, int tileJ)
    {
        if (service.HasPending(ValidRoom)) QueueRoomCheck(tileI, tileJ, RoomCheckDelay);
    }

    public void BindItemProxy(ItemProxy? bag)
    {
        if (bag == observedItemProxy) return;
        observedItemProxy?.onItemChanged -= OnItemChanged;
        observedItemProxy = bag;
        observedItemProxy?.onItemChanged += OnItemChanged;
    }

    public void Update()
    {
        if (UnitManager.Current is not { } units || !units.TryGetLocalPlayerEntity(out var player))
        {
            BindItemProxy(null);
            roomCheck = null;
            return;
        }

        var entities = World.Default!.Entities;
        BindItemProxy(service.HasPending(OwnItem) ? ItemProxy.IfPresent : null);
        if (Clock.Real >= nextStateRefresh) RefreshCurrentStates(entities, player);
        if (!initialRoomCheckQueued) QueueInitialRoomCheck(entities.Get<Position>(player).Value);
        if (roomCheck is { } check && Clock.Real >= check.Time) RefreshValidRoom(check.I, check.J, check.Delay);
    }

    void RefreshCurrentStates(EntityManager entities, Entity player)
    {
        nextStateRefresh = Clock.Real + StateRefreshInterval;
        service.Batch(() =>
        {
            RefreshOwnedItems();
            if (service.HasPending(EquipItem)) RefreshEquipment(entities, player);
            foreach (int buffId in service.CollectPendingTargets(TriggerBuff))
                if (entities.HasLocalBuff(player, (BuffId)buffId)) service.SetCurrent(TriggerBuff, buffId, 1);
            if (service.HasPending(LearnMagicCount) || service.HasPending(OwnMagicLevel))
                service.RefreshMagicState(MagicProxy.Instance);
        });
    }

    /// <param name="itemId">Not above 0 when a slot or the bag was emptied.</param>
    void OnItemChanged(int code, int index, int itemId)
    {
        if (itemId > 0) service.SetCurrent(OwnItem, itemId, observedItemProxy!.GetItemCount(itemId));
        else service.Batch(RefreshOwnedItems);
    }

    void RefreshOwnedItems()
    {
        if (observedItemProxy is not { } bag) return;
        foreach (int itemId in service.CollectPendingTargets(OwnItem))
            service.SetCurrent(OwnItem, itemId, bag.GetItemCount(itemId));
    }

    void RefreshEquipment(EntityManager entities, Entity player)
    {
        var worn = EquipmentSlot.All.Select(slot => slot.Worn(entities, player)).Where(id => id > 0).ToHashSet();
        foreach (int itemId in service.CollectPendingTargets(EquipItem))
            service.SetCurrent(EquipItem, itemId, worn.Contains(itemId) ? 1 : 0);
        service.SetCurrent(EquipItem, 0, worn.Count);
    }

    void QueueInitialRoomCheck(Vector3 place)
    {
        initialRoomCheckQueued = true;
        RequestRoomRecheck(Round.Down(place.Y), Round.Down(place.X));
    }

    void QueueRoomCheck(int i, int j, float delay) => roomCheck = (i, j, delay, Clock.Real + delay);

    /// <summary>
    /// In a slow game, and for a guest, what he has placed may not stand there yet. So the room is looked at again, soon at first
    /// and then as seldom as the other states.
    /// </summary>
    void RefreshValidRoom(int i, int j, float delay)
    {
        if (AchievementRoomValidator.HasValidRoomNear(TileManager.Instance.Grid[i, j])) service.SetCurrent(ValidRoom, 0, 1);
        if (service.HasPending(ValidRoom)) QueueRoomCheck(i, j, MathF.Min(2 * delay, StateRefreshInterval));
        else roomCheck = null;
    }
}
