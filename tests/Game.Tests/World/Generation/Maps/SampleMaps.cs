using Thornveil.MapEditor;

namespace Thornveil.Tests;

static class SampleMaps
{
    public static readonly MapCell MudCell = new() { tileType = 1 };

    public static MapDocument Empty(int width = 3, int height = 3, string name = "小岛") =>
        MapDocument.Create(name, "作者", MapWorkType.Section, width, height);

    /// <summary>33 x 40, so that three of its four chunks are cut off; one record of every kind.</summary>
    public static MapDocument Furnished()
    {
        var map = Empty(33, 40);
        map.SetCell(0, 0,
            new() { tileType = -2, tileState = 3, wallType = 0x0405, wallState = 6, waterVolume = 7, lavaVolume = 8 });
        map.SetCell(39, 32, MudCell);
        map.ReplaceSparseData(
            [new() { cellIndex = 34, extraType = "Chest/v1", payload = [1, 2, 3] }],
            [new() { rootCellIndex = 35, itemId = 7, width = 2, shape = 128, flipX = true, occupiedCellIndices = [35, 36] }],
            [new() { guid = "e", kind = MapEntityKind.Creature, typeId = 200000, x = 2.99f, y = 1, flipX = true, payload = [9] }],
            [new() { guid = "m", type = MapMarkerType.SectionAnchor, i = 38, j = 2, name = "门口" }]);
        return map;
    }
}
