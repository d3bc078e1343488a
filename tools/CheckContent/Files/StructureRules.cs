using Thornveil.MapEditor;
using Thornveil.WorldGeneration;

namespace CheckContent;

/// <summary>The built-in structures hold only what the tables know, and the text of every sign finds its sign.</summary>
sealed class StructureRules : IFileRules
{
    const string Folder = WorldBuildingResourceLoader.Folder, Ending = ".bytes";

    public void Check(Inspection content)
    {
        var structures = new Dictionary<string, MapDocument>();
        foreach (string name in Inspection.NamesIn(Folder, Ending))
            content.Load(Folder + name + Ending, () => structures[name] = WorldBuildingResourceLoader.Load(Folder + name));

        content.ForEachRow(nameof(StructureSignData), row =>
        {
            var sign = StructureSignData.Parse(row);
            if (!structures.TryGetValue(sign.Structure, out var map)) throw row["structure"].Fault("there is no such structure");
            bool isInside = (uint)sign.I < map.Height && (uint)sign.J < map.Width;
            content.Require(isInside && map.GetCell(sign.I, sign.J).tileType == TileTypeConst.Sign, row["j"],
                "no sign stands there");
        });
    }
}
