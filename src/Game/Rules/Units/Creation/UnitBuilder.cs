namespace ThornveilUnitSystem;

/// <summary>Puts a new unit together. Of two components of one type the later holds.</summary>
sealed record UnitBuilder(CommandBuffer Commands, Entity Entity, UnitCreateBufferData Record)
{
    public int UnitIndex => UnitManager.GetUnitIndex(Record.unitType, Record.unitKind);

    public Vector3 PlaceIn(int layer) => new(Record.unitPos, GameLayers.GetPosZ(UnitIds.DepthRank(Record.unitId), layer));

    /// <summary>Chance that depends on the unit id alone, so that every peer gives the unit the same look.</summary>
    public XorShift32 RandomFor(uint salt) => new(XorShift32.WangHash(Record.unitId + salt));

    public UnitBuilder With<T>(in T component = default) where T : struct, IComponent
    {
        Commands.Add(Entity, component);
        return this;
    }

    public UnitBuilder WithIf<T>(bool condition, in T component = default) where T : struct, IComponent =>
        condition ? With(component) : this;

    public UnitBuilder WithList<T>() where T : struct, IListElement
    {
        Commands.EnsureList<T>(Entity);
        return this;
    }
}
