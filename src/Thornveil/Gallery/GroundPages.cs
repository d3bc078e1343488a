using Engine.Scene;
using ThornveilTileComponent;
using Vesk.Utils;

namespace Thornveil.Gallery;

/// <summary>Tiles, walls, light and liquids, drawn by the systems that draw the game.</summary>
sealed class GroundPages : IPages
{
    const float Settling = 0.7f;

    static readonly string[] Blob = ["#####", "#####", "## ##", "#####", "#####"];
    static readonly string[] Sample = ["## ", "###", "# #"];

    static readonly string[] HillTiles =
    [
        "       rrr                LLLLL  ",
        "     rrrrrrr      _____     v    ",
        "   rrrr   rrrr    _         v    ",
        "     w  p  w                v  FF",
        "     w     w  ===\\            FFF",
        "gg   G            \\         III F",
        "mmg  G f  c        \\    C   IIIFF",
        "mmmggwwwwwwwggggss~~~~~~ggggmmmFF",
        "mmmmmmmmmmmmmmmmss~~u~~~mmmmmmSSS",
        "mmmmmmmmkkmmmmmmms~~u~~mmmmmmSSSS",
        "mmSSmmmmmkmmmSSmmsssssmmmmSSSSSSS",
        "SSSSSm     mSSSSSSSSSSSSSSSS1SSSS",
        "SSS2S   i                SSSSS3SS",
        "SSSS               B       SSSSSS",
        "SSSSSMMM  c      SSSS^^^^^SSSSSSS",
        "SSSSSSSSSSSSMMSSSSSS^^^^^^SS11SSS",
        "SSSSSSS11SSSSSSSSSSSSSSSSSSSSSSSS",
    ];

    static readonly string[] HillWalls =
    [
        "      wwwww                      ",
        "     wwwwwww                     ",
        "     wwGGwMw                     ",
        "      wGGwMw                     ",
        "      wwwwwwfff          II      ",
        "mmmmmmmmmmmmmmmm        mmmmmmmmm",
        "mmmmmmmmmmmmmmmmmm     mmmmmmmmmm",
        .. Enumerable.Repeat("mmmmmmmmmmmmmmmmmmmmmmmmmmmmmmmmm", 2),
        .. Enumerable.Repeat("mmmmmmmmmSSSSSSSSSSSSSSSSSSSSSSSS", 2),
        .. Enumerable.Repeat("SSSSSSSSSSSSSSSSSSSSSSSSSSSSSSSSS", 4),
    ];

    static readonly Dictionary<char, int> Tiles = new()
    {
        ['m'] = 10000,
        ['g'] = 10002,
        ['S'] = 20000,
        ['M'] = 20002,
        ['s'] = 140000,
        ['k'] = 110001,
        ['F'] = 260001,
        ['I'] = 110008,
        ['1'] = 130003,
        ['2'] = 130001,
        ['3'] = 130005,
        ['w'] = 110010,
        ['r'] = 110016,
        ['G'] = 110002,
        ['L'] = 110003,
        ['='] = 100000,
        ['\\'] = 100001,
        ['_'] = 100006,
        ['v'] = 190010,
        ['u'] = 190013,
        ['C'] = 180000,
        ['i'] = 180001,
        ['p'] = 180004,
        ['c'] = 180005,
        ['B'] = 180008,
        ['f'] = 200023,
    };

    static readonly Dictionary<char, short> Walls = new()
    {
        ['m'] = WallTypeConst.NatureMud,
        ['S'] = WallTypeConst.NatureStone,
        ['w'] = WallTypeConst.Wood,
        ['G'] = WallTypeConst.Glass,
        ['M'] = WallTypeConst.Mirror,
        ['f'] = WallTypeConst.WoodenFence,
        ['I'] = WallTypeConst.IronFence,
    };

    public IEnumerable<Page> All =>
    [
        new("ground/blobs", _ => Blobs()) { Seconds = Settling },
        new("ground/blocks", _ => Samples(isWall: false)) { Seconds = Settling },
        new("ground/walls", _ => Samples(isWall: true)) { Seconds = Settling },
        .. from hour in (int[])[0, 6, 12, 18] select new Page($"ground/hour-{hour:00}", _ => Hill(hour)) { Seconds = Settling },
        new("ground/previews", Previews),
    ];

    /// <summary>Every piece of each kind of border.</summary>
    static void Blobs()
    {
        var stage = new GroundStage(17, 31);
        foreach (var (index, sign) in "mSswrGIL".Index())
            stage.Paint(Blob, 9 - index / 4 * 7, 2 + index % 4 * 7,
                (cell, _) => GroundStage.Put(cell, sign == 's' ? 110005 : Tiles[sign]));
    }

    static void Samples(bool isWall)
    {
        const int Columns = 9;
        var stage = new GroundStage(21, 37);
        RenderManager.Instance.ViewScale = 1.25f;
        var config = ConfigManager.Instance;
        var kinds = isWall
            ? config.WallDataMap.Values.Select(wall => ((short)wall.Type, (byte)0))
            : config.TileDataMap.Values.Where(tile => tile is { IsFullBlock: true, HaveEcsObject: true })
                .Select(tile => (tile.Type, tile.State));
        foreach (var (index, (type, state)) in kinds.Index())
            stage.Paint(Sample, 17 - index / Columns * 4, 1 + index % Columns * 4, (cell, _) =>
            {
                if (isWall) cell.WriteWall(type);
                else cell.Write(type, state);
                cell.Mark<HaveEcsObject>(!isWall);
            });
    }

    static void Hill(float hour)
    {
        var stage = new GroundStage(HillTiles.Length, HillTiles[0].Length, hour);
        stage.Paint(HillWalls, 0, 0, (cell, sign) => cell.WriteWall(Walls[sign]));
        stage.Paint(HillTiles, 0, 0, (cell, sign) =>
        {
            if (Tiles.TryGetValue(sign, out int id)) GroundStage.Put(cell, id);
            cell.WriteLiquids(sign is '~' or 'u' ? byte.MaxValue : default, sign == '^' ? byte.MaxValue : default);
            if (sign == 'C') cell.Add<AddTileHightlightComponent>();
        });
    }

    static void Previews(SceneObject root)
    {
        const int Columns = 12;
        string[] paths = [.. Tiles.Values.Select(id => $"{CellLooks.TilePath}{id / 10000}_{id % 10000}"),
            .. Walls.Values.Select(type => $"{CellLooks.WallPath}{type}_0")];
        foreach (var (index, path) in paths.Index())
        {
            var ghost = ResFacade.Instantiate(path, root)!;
            ghost.LocalPosition = new(index % Columns * 1.6f - 9.5f, 3 - index / Columns * 3, 0);
            if (index % 5 == 4) ghost.GetInChildren<CellPreview>()!.Color = new(1, 0.4f, 0.4f, 0.7f);
        }
    }
}
