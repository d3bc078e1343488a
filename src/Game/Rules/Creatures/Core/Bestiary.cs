using System.Reflection;

namespace ThornveilCreatureSystem;

/// <summary>
/// All species. Each family has a file in <c>Species/</c> that adds its rows to this class, as static properties of the type
/// <see cref="Species"/>; they are found automatically.
/// </summary>
public static partial class Bestiary
{
    static readonly Species?[] ByKind = ReadRows();

    /// <summary>Null for what the shared loops leave alone, such as the fortress's guardian.</summary>
    public static Species? Find(int creatureId)
    {
        int kind = creatureId - UnitType.CREATURE;
        return kind >= 0 && kind < ByKind.Length ? ByKind[kind] : null;
    }

    static Species?[] ReadRows()
    {
        var byId = typeof(Bestiary).GetProperties(BindingFlags.Static | BindingFlags.Public | BindingFlags.NonPublic)
            .Select(property => property.GetValue(null))
            .OfType<Species>()
            .SelectMany(row => row.Ids.Select(id => (Id: id, Row: row)))
            .ToDictionary(entry => entry.Id, entry => entry.Row);
        return [.. Enumerable.Range(UnitType.CREATURE, byId.Keys.Max() - UnitType.CREATURE + 1).Select(byId.GetValueOrDefault)];
    }
}
