namespace Thornveil.Network;

/// <summary>Something that happened to a unit here, which the others in a room must hear of.</summary>
public abstract record UnitReport
{
    /// <summary>A guest wants an item or a creature; the host makes it and gives it its id.</summary>
    public sealed record SpawnWanted(UnitCreateBufferData Record) : UnitReport;

    public sealed record Spawned(UnitCreateBufferData Record) : UnitReport;

    public sealed record Saddled(uint UnitId, int SaddleId) : UnitReport;

    public sealed record Despawned(uint UnitId, int UnitType) : UnitReport;
}

public sealed partial class NetGameManager
{
    readonly HashSet<uint> announcedUnits = [];

    /// <summary>For the connection: a host sends these to the room, a guest to the host.</summary>
    public event Action<UnitReport>? UnitReported;

    /// <summary>The id that the host gave this peer's player; 0 until then.</summary>
    public uint LocalUnitId { get; internal set; }

    public void Report(UnitReport report) => UnitReported?.Invoke(report);

    /// <summary>Once a unit. A guest announces only his bullets, and only when he has the host's world.</summary>
    public void AnnounceSpawn(in UnitCreateBufferData record)
    {
        if ((IsHost || (record.unitType == UnitType.BULLET && WorldInitDone)) && announcedUnits.Add(record.unitId))
            Report(new UnitReport.Spawned(record));
    }

    /// <summary>Only the host speaks for creatures.</summary>
    public void AnnounceDespawn(uint unitId, int unitType)
    {
        if (IsHost || (unitType != UnitType.CREATURE && WorldInitDone)) Report(new UnitReport.Despawned(unitId, unitType));
    }

    public void UnregisterHostSpawnBroadcastUnit(uint unitId) => announcedUnits.Remove(unitId);
}
