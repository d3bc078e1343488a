using System.Xml.Linq;
using Engine.Graphics;
using Engine.Resources;
using Engine.Scene;

namespace Thornveil;

/// <summary>The looks of all tiles and walls that render entities show, as "ground/looks.xml" lists them.</summary>
[Cache]
public static class CellLooks
{
    public const string TilePath = "Thornveil/ABResources/Tile/EcsObject/PF_Tile_";
    public const string WallPath = "Thornveil/ABResources/Ecs_wall/PF_Wall_";

    const int Types = 64, States = 256;

    static readonly CellLook?[] tiles = new CellLook?[Types * States], walls = new CellLook?[Types * States];
    static readonly List<Sprite> bodies = [];
    static readonly HashSet<string> missed = [];

    static CellLooks()
    {
        var root = XmlFile.Load(ContentFolder.PathOf("ground/looks.xml")).Root!;
        foreach (var row in root.Elements("tiles").Elements()) Enter(row, tiles, isWall: false);
        foreach (var row in root.Elements("walls").Elements()) Enter(row, walls, isWall: true);
    }

    internal static IReadOnlyList<Sprite> Bodies => bodies;

    public static CellLook? FindTile(int type, int state) => (uint)type < Types ? tiles[type * States + state] : null;

    public static CellLook? FindWall(int type, int state) => (uint)type < Types ? walls[type * States + state] : null;

    /// <summary>For a tile that should have a look: where it has none, that is logged once.</summary>
    public static CellLook? OfTile(int type, int state) =>
        FindTile(type, state) ?? Miss($"获取不到预制物 path = {TilePath}{type}_{state}");

    /// <inheritdoc cref="OfTile"/>
    public static CellLook? OfWall(int type, int state) =>
        FindWall(type, state) ?? Miss($"获取不到墙壁预制物 path = {WallPath}{type}_{state}");

    static CellLook? Miss(string message)
    {
        if (missed.Add(message)) Debug.LogError(message);
        return null;
    }

    static void Enter(XElement row, CellLook?[] table, bool isWall)
    {
        try
        {
            var look = Read(row, isWall);
            foreach (string state in (Text(row, "states") ?? "0").Split(' '))
                table[(int)row.Attribute("type")! * States + byte.Parse(state)] = look;
        }
        catch (Exception problem)
            when (problem is FormatException or ArgumentException or IndexOutOfRangeException or OverflowException)
        {
            throw new ContentException(row, problem.Message, problem);
        }
    }

    static CellLook Read(XElement row, bool isWall)
    {
        string picture = Text(row, "picture") ?? throw new FormatException("A look needs a picture.");
        int variants = (int?)row.Attribute("variants") ?? 1;
        return row.Name.LocalName switch
        {
            "natural" => Block(GroundArt.Natural, (int?)row.Attribute("rank") ?? 0),
            "built" => Block(GroundArt.Built, Stratum.Ranks - 2),
            "roof" => Block(GroundArt.Roof, Stratum.Ranks - 1),
            "simple" => Block(edge: null, rank: 0),
            "fence" => new FenceLook(picture) { IsWall = isWall },
            "platform" => new PlatformLook(picture),
            "ledge" => new LedgeLook(picture),
            "hanging" => new ClimberLook(picture, topIsEnd: false),
            "rising" => new ClimberLook(picture, topIsEnd: true),
            "thing" => new ThingLook(picture, variants),
            "lamp" => new LampLook(picture, variants, ReadLight(row))
            {
                FlameSize = (float?)row.Attribute("flame") ?? 0,
                Lean = (float?)row.Attribute("lean") ?? 0,
            },
            var other => throw new FormatException($"There is no kind of look called {other}."),
        };

        BlockLook Block(EdgeStyle? edge, int rank) => new()
        {
            IsWall = isWall,
            Body = BodyOf(picture),
            Edge = edge,
            Rank = Math.Clamp(rank, 0, Stratum.Ranks - 1),
            Tint = Text(row, "tint") == "earth" ? GroundTint.Earth : null,
            Decorations = [.. row.Attributes().Select(DecorationOf).OfType<IDecoration>()],
        };
    }

    static IDecoration? DecorationOf(XAttribute word) => word.Name.LocalName switch
    {
        "turf" => new Turf(word.Value, word.Value == "grass" ? GroundTint.Turf : null),
        "reflects" => new Reflection(),
        "ore" => new Ore(word.Value),
        "ridge" => new Ridge(word.Value),
        "frame" => new Frame(word.Value),
        "overgrowth" => new Overgrowth(word.Value),
        "corner" => new CornerPiece(word.Value),
        "finds" => new Finds(word.Value),
        _ => null,
    };

    static TileLightCreateComponent ReadLight(XElement row)
    {
        float[] Numbers(string name, int count) => SettingValues.Numbers(Text(row, name) ?? "0", count);
        float[] twinkle = Numbers("twinkle", 2);
        return new(twinkle[0], twinkle[1], new Vector2(Numbers("at", 2)), new Vector3(Numbers("color", 3)),
            Numbers("strength", 1)[0]);
    }

    static byte BodyOf(string picture)
    {
        var body = GroundArt.Picture(picture);
        if (!bodies.Contains(body)) bodies.Add(body);
        return (byte)bodies.IndexOf(body);
    }

    static string? Text(XElement row, string name) => (string?)row.Attribute(name);
}
