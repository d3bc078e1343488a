namespace Thornveil;

/// <summary>A record of "item.sav": a pile that lies in the world.</summary>
/// <param name="IsPersistent">It belongs to a structure, and is never cleared away.</param>
public sealed record SavedItem(Vector2 Position, short Kind, InfoBlob Pile, bool IsPersistent)
{
    const int PileLength = 16;

    public static IEnumerable<SavedItem> AllOf(EntityManager entities) =>
        from item in entities.Query().All<ItemUnitComponent>().None<UnLocalUnitComponent, UnitDestroyComponent>().ToList()
        where entities.Get<ItemUnitComponent>(item).count > 0
        select new SavedItem(
            entities.Get<Position>(item).XY, entities.Get<UnitKindComponent>(item).kind,
            ItemBlob.Write(entities.Get<ItemUnitComponent>(item)), UnitManager.Instance.IsPersistent(item));

    /// <summary>Those that left a bag or a cell a moment ago, and are about to appear.</summary>
    public static IEnumerable<SavedItem> QueuedIn(UnitManager units, EntityManager entities) =>
        from record in units.PendingRecords.ToArray().Concat(Requests(entities).Select(request => request.ToRecord(0)))
        where record is { unitType: UnitType.ITEM, local: true, info.Length: <= PileLength }
        select new SavedItem(record.unitPos, record.unitKind, record.info, units.IsToBePersistent(record.unitId));

    public static SavedItem Read(BytePackage record) =>
        new(new(record.ReadFloat(), record.ReadFloat()), record.ReadShort(),
            new(record.ReadBytes(PileLength)), record.ReadBool());

    public static void Write(BytePackage file, SavedItem item)
    {
        file.WriteFloat(item.Position.X);
        file.WriteFloat(item.Position.Y);
        file.WriteShort(item.Kind);
        file.WriteBytes(item.Pile.Span);
        file.WriteBytes(new byte[PileLength - item.Pile.Length]);
        file.WriteBool(item.IsPersistent);
    }

    public void Restore(UnitManager units)
    {
        uint id = units.CreateLocalItemWithExplicitUnitId(units.NextUnitId(), Position, Pile, Kind);
        if (IsPersistent) units.MarkMapEntityPersistent(id);
    }

    static IEnumerable<UnitCreateComponent> Requests(EntityManager entities) =>
    [
        .. entities.Query().All<UnitCreateComponent>().ToList().Select(entities.GetOrDefault<UnitCreateComponent>),
        .. from entity in entities.Query().All<UnitCreateDelayComponent>().ToList()
           select entities.Get<UnitCreateDelayComponent>(entity).request,
    ];
}
