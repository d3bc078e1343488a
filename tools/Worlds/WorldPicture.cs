using SkiaSharp;
using Thornveil.WorldGeneration;

namespace Worlds;

/// <summary>A freshly generated world as one picture, in the colours of the minimap.</summary>
static class WorldPicture
{
    const float WallShade = 0.55f;

    static readonly SKColor Sky = new(168, 212, 240), Water = new(42, 118, 220), Lava = new(255, 96, 24), Birth = new(255, 0, 200);

    public static void Draw(uint seed, int zoom, string file)
    {
        TileManager.Instance.BuildGrid();
        var grid = TileManager.Instance.Grid;
        var generator = new WorldGenerator(grid, seed);
        generator.Finish();

        using var cells = new SKBitmap(grid.Width, grid.Height);
        cells.Pixels = [.. Enumerable.Range(0, grid.Height).Reverse().SelectMany(i => grid.Box(i, 0, 1, grid.Width)).Select(ColorOf)];
        for (int above = 1; above <= 8; above++) cells.SetPixel(generator.World.BirthPointJ, Math.Max(0, grid.Height - generator.World.BirthPointI - above), Birth);

        using var picture = cells.Resize(new SKSizeI(grid.Width * zoom, grid.Height * zoom), new SKSamplingOptions(SKFilterMode.Nearest));
        using var output = File.Create(file);
        picture.Encode(output, SKEncodedImageFormat.Png, quality: 100);

        Console.WriteLine($"Seed {seed}: born in column {generator.World.BirthPointJ}, row {generator.World.BirthPointI}.");
        foreach (var place in generator.Structures.OrderBy(place => place.originJ))
            Console.WriteLine($"  column {place.originJ,4}  row {place.originI,3}  {place.width,2} x {place.height,2}  {Path.GetFileName(place.resourcePath)}");
    }

    static SKColor ColorOf(Cell cell) => cell switch
    {
        { Lava: > 0 } => Lava,
        { Water: > 0 } => Water,
        { IsEmpty: false } => Shaded(ConfigManager.Instance.MiniMapDataMap[cell.TileId].Color, 1),
        { HasWall: true } => Shaded(ConfigManager.Instance.WallDataMap[cell.WallType].Color, WallShade),
        _ => Sky,
    };

    static SKColor Shaded(MapColor color, float light) => new((byte)(color.R * light), (byte)(color.G * light), (byte)(color.B * light));
}
