using System.Xml;
using Engine.Resources;
using Thornveil;

namespace Benchmarks;

sealed class TablesBench() : BenchGroup("tables")
{
    const int Rounds = 100;

    /// <summary>Results go here, so that the compiler cannot drop the loops.</summary>
    long sink;

    public override void Run(Report report)
    {
        string[] files =
        [
            .. from property in typeof(ConfigManager).GetProperties()
               let record = property.PropertyType.GenericTypeArguments.FirstOrDefault(property.PropertyType)
               where record.IsAssignableTo(typeof(ITableRecord))
               select ContentFolder.PathOf(TableFile.FileOf(record.Name)),
        ];
        var tables = new ConfigManager();
        var plainRead =
            report.Reference($"the standard XML reader over the {files.Length} files", Timing.Of(() => RunOver(files)));
        report.Add("loading all tables", Timing.Of(tables.Init), plainRead, Budget.TimesTheReference(3));

        int[] ids = [.. tables.TileDataMap.Select(tile => tile.Id)];
        var plain = ids.ToDictionary(id => id);
        var plainLookUp = report.Reference($"{ids.Length * Rounds * 2:N0} look-ups in a dictionary", Timing.Of(() =>
        {
            for (int round = 0; round < Rounds; round++)
                foreach (int id in ids) sink += plain[id] + (plain.ContainsKey(-id) ? 1 : 0);
        }));
        report.Add("as many tiles and items by id, known or not", Timing.Of(() =>
        {
            for (int round = 0; round < Rounds; round++)
                foreach (int id in ids) sink += tables.GetTileDataByTileId(id).Type + tables.GetItemDataByItemId(-id).StackMax;
        }), plainLookUp, Budget.TimesTheReference(3).WithoutAllocation);
    }

    void RunOver(string[] files)
    {
        foreach (string file in files)
        {
            using var xml = XmlReader.Create(file);
            while (xml.Read()) sink++;
        }
    }
}
