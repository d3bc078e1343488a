using System.Collections;

namespace Thornveil.Launch;

/// <summary>Prints the content tables as the game has read them.</summary>
static class TableListing
{
    static IEnumerable<(string Name, IEnumerable<ITableRecord> Records)> Tables =>
    [
        (nameof(PlayerData), [ConfigManager.Instance.PlayerData]),
        .. from property in typeof(ConfigManager).GetProperties()
           where property.PropertyType.IsGenericType
           let table = property.GetValue(ConfigManager.Instance)
           select (property.PropertyType.GenericTypeArguments[0].Name, (IEnumerable<ITableRecord>)table),
    ];

    public static void PrintCounts() => Listing.Print(Tables.Select(table => (table.Name, $"{table.Records.Count(),4}")));

    /// <summary>The record with this id of every table that has one.</summary>
    public static void PrintRecords(int id)
    {
        var found = Tables.SelectMany(table => table.Records).Where(record => record.Id == id).ToList();
        if (found.Count == 0) throw new StartException($"No table has the id {id}.");
        foreach (var record in found)
        {
            Console.WriteLine(record.GetType().Name);
            Listing.Print(record.GetType().GetProperties().Select(column => (column.Name, Describe(column.GetValue(record)))));
        }
    }

    static string Describe(object? value) => value switch
    {
        Occupation footprint => Describe(footprint.Offsets),
        IList entries => string.Join(" | ", entries.Cast<object>()),
        _ => value?.ToString() ?? "",
    };
}
