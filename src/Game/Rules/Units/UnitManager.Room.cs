using Thornveil.Network;

namespace Thornveil;

// Units in an online room: the host alone makes items and creatures, and tells the others.
public sealed partial class UnitManager
{
    static bool IsGuest => !NetGameManager.HasAuthority;

    /// <summary>0 outside a room, and until the host has said it.</summary>
    static uint AssignedPlayerId => NetGameManager.Instance?.LocalUnitId ?? 0;

    public static bool ShouldDeferLocalPlayerSpawnForOnlineClient() => !NetGameManager.HasAuthority;

    /// <summary>The records of the units that are ordered and not registered yet.</summary>
    public IEnumerable<UnitCreateBufferData> Unborn => PendingRecords.ToArray().Concat(expected.Values);

    public bool IsUnborn(uint unitId)
    {
        foreach (var record in PendingRecords)
            if (record.unitId == unitId) return true;
        foreach (var record in expected.Values)
            if (record.unitId == unitId) return true;
        return false;
    }

    /// <summary>Without the last frame that a unit otherwise has, so that its id is free at once. It need not be born.</summary>
    public void RemoveAtOnce(uint unitId)
    {
        for (int index = PendingRecords.Count - 1; index >= 0; index--)
            if (PendingRecords[index].unitId == unitId) PendingRecords.RemoveAt(index);
        foreach (var (unborn, _) in expected.Where(entry => entry.Value.unitId == unitId).ToList())
        {
            expected.Remove(unborn);
            entityMgr.Destroy(unborn);
        }

        var unit = GetEntity(unitId);
        RemoveGameObject(unitId);
        RemoveEntity(unitId);
        entityMgr.Destroy(unit);
    }

    /// <summary>All that other games simulate, before the host sends them anew.</summary>
    public void RemoveRemoteUnits()
    {
        var born = unitEntityDic.Where(entry => entityMgr.Has<UnLocalUnitComponent>(entry.Value)).Select(entry => entry.Key);
        foreach (uint id in born.Concat(Unborn.Where(record => !record.local).Select(record => record.unitId)).ToList())
            RemoveAtOnce(id);
    }

    /// <summary>True for an item or a creature that a guest meant to make himself: the host is asked instead.</summary>
    internal static bool HandOverToHost(in UnitCreateBufferData record)
    {
        if (record is not { unitType: UnitType.CREATURE or UnitType.ITEM, local: true } || !IsGuest) return false;
        AskHost(record);
        return true;
    }

    uint EnqueueOrAskHost(UnitCreateComponent order)
    {
        if (!IsGuest) return EnqueueAndAnnounce(order);
        AskHost(order.ToRecord(0));
        return 0;
    }

    uint EnqueueAndAnnounce(UnitCreateComponent order)
    {
        var record = order.ToRecord(NextUnitId());
        Enqueue(record);
        NetGameManager.Instance?.BroadcastHostAuthoritativeEntitySpawnIfNeeded(record);
        return record.unitId;
    }

    /// <summary>The host refuses a creature that has no creator.</summary>
    static void AskHost(in UnitCreateBufferData record)
    {
        uint creator = CreatorOrSelf(record.creatorUnitId);
        if (creator != 0 || record.unitType == UnitType.ITEM)
            NetGameManager.Instance?.SendClientEntitySpawnRequestForWorldEntity(
                record with { unitId = 0, creatorUnitId = creator });
    }

    static uint CreatorOrSelf(uint creatorUnitId) =>
        creatorUnitId != 0 ? creatorUnitId : NetGameManager.Instance?.GetReportingUnitId() ?? 0;
}
