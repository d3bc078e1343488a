using System.Globalization;
using Thornveil.MapEditor;
using Thornveil.WorldGeneration;
using static Thornveil.TileChestExtraData;

namespace Worlds;

/// <summary>Reads the text form of a structure, which structures/README.md describes, into a map document.</summary>
public sealed class StructureDrawing
{
    readonly record struct Symbol(short Type, byte State, bool FacesLeft);

    readonly Dictionary<(string Layer, char Sign), Symbol> legend = [];
    readonly List<StructureSignData> signs = [];
    readonly Dictionary<string, Action<string>> sections;
    string name = "";

    StructureDrawing() => sections = new()
    {
        ["legend"] = ReadSymbol,
        ["walls"] = line => ReadRow(line, "wall", PaintWall),
        ["tiles"] = line => ReadRow(line, "tile", PlaceTile),
        ["liquids"] = line => ReadRow(line, "liquid", Pour),
        ["contents"] = ReadContent,
        ["signs"] = ReadSign,
        ["units"] = ReadUnit,
        ["markers"] = ReadMarker,
    };

    public MapDocument Map { get => field ?? throw new FormatException("the size must come first"); private set; }
    public Structure Structure => new(WorldBuildingResourceLoader.Folder + name, Map, signs);

    /// <summary>The row that lies level with the top of the ground outside.</summary>
    public int GroundI { get; private set; }

    public bool IsBuried { get; private set; }

    /// <summary>Where a visit begins: at the doors, and in the rooms that lie behind a wall to break.</summary>
    public List<(int I, int J)> WaysIn { get; } = [];

    /// <exception cref="ContentException">A line makes no sense.</exception>
    /// <exception cref="InvalidDataException">The game would refuse the structure.</exception>
    public static StructureDrawing Read(string file)
    {
        var drawing = new StructureDrawing();
        Action<string> section = drawing.ReadHead;
        foreach (var (index, line) in File.ReadLines(file).Index().Where(line => line.Item is not ("" or [';', ..])))
        {
            try
            {
                if (drawing.sections.TryGetValue(line, out var next)) section = next;
                else section(line);
            }
            catch (Exception fault) when (fault is FormatException or ArgumentException or IndexOutOfRangeException)
            {
                throw new ContentException(file, index + 1, fault.Message, fault);
            }
        }

        drawing.OpenEmptyGraves();
        WorldBuildingResourceLoader.ValidateSection(drawing.Map, file);
        return drawing;
    }

    void ReadHead(string line)
    {
        if (line.Split(' ', 2) is ["name", var given]) name = given;
        if (line.Split(' ') is ["ground", var row]) GroundI = int.Parse(row);
        IsBuried |= line == "biome underground";
        if (line.Split(' ') is ["size", var columns, var rows])
            Map = MapDocument.Create(
                name, StructureSignData.Author, MapWorkType.Section, int.Parse(columns), int.Parse(rows));
    }

    void ReadSymbol(string line)
    {
        string[] words = line.Split(' '), kind = words[2].Split('/');
        string state = words[1] == "liquid" ? words[4] : kind[1];
        legend.Add((words[1], line[0]), new(short.Parse(kind[0]), byte.Parse(state), words[^1] == "left"));
    }

    void ReadRow(string line, string layer, Action<int, int, Symbol> draw)
    {
        int bar = line.IndexOf('|'), i = int.Parse(line[..bar]);
        string row = line[(bar + 1)..^1];
        if (row.Length != Map.Width) throw new FormatException($"the row has {row.Length} columns, not {Map.Width}");
        foreach (var (j, sign) in row.Index().Where(cell => cell.Item != '.'))
        {
            if (!legend.TryGetValue((layer, sign), out var symbol)) throw new FormatException($"no {layer} is '{sign}'");
            draw(i, j, symbol);
        }
    }

    void PaintWall(int i, int j, Symbol wall) =>
        Map.SetCell(i, j, Map.GetCell(i, j) with { wallType = wall.Type, wallState = wall.State });

    void Pour(int i, int j, Symbol liquid) => Map.SetCell(i, j,
        liquid.Type == 0
            ? Map.GetCell(i, j) with { waterVolume = liquid.State }
            : Map.GetCell(i, j) with { lavaVolume = liquid.State });

    void PlaceTile(int i, int j, Symbol symbol)
    {
        var tile = new Block(symbol.Type, symbol.State).Data;
        var cover = tile.OccupationData ?? new([default]);
        var cells = cover.Offsets.Select(offset => Map.GetIndex(i + offset.I, j + offset.J)).ToList();
        foreach (int index in cells)
        {
            var cell = Map.GetCellByIndex(index);
            if (cell.tileType != TileTypeConst.Empty)
                throw new FormatException($"the {tile.Name} in column {j} runs into another tile");
            Map.SetCellByIndex(index, cell with { tileType = symbol.Type, tileState = symbol.State });
        }

        if (MapEditorTileExtraRegistry.TryCreateDefault(cells[0], symbol.Type, out var extra)) Map.Extras.Add(cells[0], extra);
        if (tile.IsCrossTile || symbol.FacesLeft)
            Map.MultiTiles.Add(cells[0], new()
            {
                rootCellIndex = cells[0],
                itemId = tile.Id,
                occupiedCellIndices = cells,
                width = (short)(cover.MaxJ - cover.MinJ + 1),
                height = (short)(cover.MaxI - cover.MinI + 1),
                flipX = symbol.FacesLeft,
                shape = symbol.FacesLeft ? TileFacingRules.FlipXShapeMask : default,
            });
    }

    void ReadContent(string line)
    {
        int[] numbers = [.. line.Split(' ').Take(5).Select(int.Parse)];
        var slot = numbers[2];
        var itemId = numbers[3];
        var count = numbers[4];
        var extra = Map.Extras.GetValueOrDefault(Map.GetIndex(numbers[1], numbers[0]));
        if (extra?.extraType == MapEditorTileExtraRegistry.ChestV1)
        {
            var slots = MapEditorTileExtraRegistry.DecodeChest(extra.payload);
            slots[slot] = new ChestData(slot, itemId, count);
            extra.payload = MapEditorTileExtraRegistry.EncodeChest(slots);
        }
        else if (extra?.extraType == MapEditorTileExtraRegistry.SingleContainerV1)
            extra.payload = MapEditorTileExtraRegistry.EncodeSingleContainer(itemId, count);
        else throw new FormatException("no container has its root there");
    }

    /// <summary>A ghoul may rise from a grave without a record; one with an empty record is merely empty.</summary>
    void OpenEmptyGraves()
    {
        foreach (var (index, extra) in Map.Extras.ToList())
            if (Map.GetCellByIndex(index).tileType == TileTypeConst.TombStone
                && MapEditorTileExtraRegistry.DecodeChest(extra.payload).All(slot => slot.isEmpty)) Map.Extras.Remove(index);
    }

    void ReadSign(string line)
    {
        string[] words = line.Split(' ', 3);
        var sign = new StructureSignData(name, int.Parse(words[1]), int.Parse(words[0]), words[2].Replace(@"\n", "\n"));
        if (Map.GetCell(sign.I, sign.J).tileType != TileTypeConst.Sign) throw new FormatException("there is no sign to write on");
        if (TileSignExtraData.Normalize(sign.Text) != sign.Text) throw new FormatException("the text does not fit on a sign");
        signs.Add(sign);
    }

    void ReadUnit(string line)
    {
        string[] words = line.Split(' ');
        var kind = Enum.Parse<MapEntityKind>(words[0], ignoreCase: true);
        int typeId = int.Parse(words[3]);
        byte[] record = kind == MapEntityKind.Item ? UnitManager.GetDropItemInfo(typeId, int.Parse(words[4])).Span.ToArray() : [];
        var when = words[6] == "now" ? MapEntityActivationMode.Immediate : MapEntityActivationMode.PlayerProximity;
        Map.Entities.Add(new()
        {
            guid = $"unit-{Map.Entities.Count}",
            kind = kind,
            typeId = typeId,
            flipX = words[5] == "left",
            x = float.Parse(words[1], CultureInfo.InvariantCulture),
            y = float.Parse(words[2], CultureInfo.InvariantCulture),
            payload = MapEntityPayloadCodec.Encode(record, new(persistent: true, when)),
        });
    }

    /// <summary>Only the anchor is stored.</summary>
    void ReadMarker(string line)
    {
        string[] words = line.Split(' ');
        var (i, j) = (int.Parse(words[2]), int.Parse(words[1]));
        if (words[0] != "anchor") WaysIn.Add((i, j));
        else Map.Markers.Add(new() { guid = "anchor", type = MapMarkerType.SectionAnchor, i = i, j = j, name = words[3] });
    }
}
