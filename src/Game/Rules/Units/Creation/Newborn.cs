namespace ThornveilUnitSystem;

/// <summary>A unit that is being put together. Of two components of one type the later holds.</summary>
sealed record Newborn(CommandBuffer Commands, Entity Entity, UnitCreateBufferData Record)
{
    public int UnitIndex => UnitManager.GetUnitIndex(Record.unitType, Record.unitKind);

    public Vector3 PlaceIn(int layer) => new(Record.unitPos, GameLayers.GetPosZ(UnitIds.DepthRank(Record.unitId), layer));

    /// <summary>Chance that depends on the unit id alone, so that every peer gives the unit the same look.</summary>
    public XorShift32 Luck(uint subject) => new(XorShift32.WangHash(Record.unitId + subject));

    public Newborn With<T>(in T component = default) where T : struct, IComponent
    {
        Commands.Add(Entity, component);
        return this;
    }

    public Newborn WithIf<T>(bool condition, in T component = default) where T : struct, IComponent =>
        condition ? With(component) : this;

    public Newborn WithList<T>() where T : struct, IListElement
    {
        Commands.EnsureList<T>(Entity);
        return this;
    }
}
