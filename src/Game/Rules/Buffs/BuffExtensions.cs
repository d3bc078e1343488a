namespace Thornveil;

/// <summary>Questions about the buffs of a unit. Changes go through the request systems.</summary>
public static class BuffExtensions
{
    public static bool HasLocalBuff(this EntityManager entities, Entity unit, BuffId id) =>
        entities.IndexOfBuff<BuffComponent_Local>(unit, (uint)id) >= 0;

    /// <summary>Local or not.</summary>
    internal static bool HasBuff(this EntityManager entities, Entity unit, uint buffId) =>
        entities.IndexOfBuff<BuffComponent_Local>(unit, buffId) >= 0
        || entities.IndexOfBuff<BuffComponent_UnLocal>(unit, buffId) >= 0;

    /// <summary>-1 when the unit does not have it.</summary>
    internal static int IndexOfBuff<TEntry>(this EntityManager entities, Entity unit, uint buffId)
        where TEntry : struct, IBuffEntry
    {
        if (!entities.TryGetList<TEntry>(unit, out var buffs)) return -1;
        int index = buffs.Count - 1;
        while (index >= 0 && buffs[index].id != buffId) index--;
        return index;
    }
}
