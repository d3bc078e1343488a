using Engine.Entities;
using SkiaSharp;
using Thornveil.WorldGeneration;
using ThornveilWorldSystem;

namespace Worlds;

/// <summary>A freshly generated world as one picture, in the colours of the minimap.</summary>
static class WorldPicture
{
    const float WallShade = 0.55f;

    static readonly SKColor Sky = new(168, 212, 240), Water = new(42, 118, 220), Lava = new(255, 96, 24);
    static readonly SKColor BirthFlag = new(255, 0, 200);

    public static void Draw(uint seed, int zoom, bool withSkyIsland, string file)
    {
        TileManager.Instance.BuildGrid();
        var grid = TileManager.Instance.Grid;
        var generator = new WorldGenerator(grid, seed);
        generator.Finish();
        WorldCtrl.Instance.WorldInfo = new() { seed = seed };
        if (withSkyIsland) World.Default!.GetSystem<WorldGenerateTileSystem>().GenSkyIslands();

        using var cells = new SKBitmap(grid.Width, grid.Height);
        var rowsFromTheTop = Enumerable.Range(0, grid.Height).Reverse();
        cells.Pixels = [.. rowsFromTheTop.SelectMany(i => grid.Box(i, 0, 1, grid.Width)).Select(ColorOf)];
        foreach (var cell in grid.Box(generator.World.BirthPointI, generator.World.BirthPointJ, height: 8, width: 1))
            cells.SetPixel(cell.J, grid.Height - 1 - cell.I, BirthFlag);

        var size = new SKSizeI(grid.Width * zoom, grid.Height * zoom);
        using var picture = cells.Resize(size, new SKSamplingOptions(SKFilterMode.Nearest));
        using var output = File.Create(file);
        picture.Encode(output, SKEncodedImageFormat.Png, quality: 100);

        Console.WriteLine($"Seed {seed}: born in column {generator.World.BirthPointJ}, row {generator.World.BirthPointI}.");
        foreach (var place in generator.Structures.OrderBy(place => place.originJ))
            Console.WriteLine($"  column {place.originJ,4}  row {place.originI,3}  {place.width,2} x {place.height,2}  " +
                Path.GetFileName(place.resourcePath));
    }

    static SKColor ColorOf(Cell cell) => cell switch
    {
        { Lava: > 0 } => Lava,
        { Water: > 0 } => Water,
        { IsEmpty: false } => Shaded(ConfigManager.Instance.MiniMapDataMap[cell.TileId].Color, 1),
        { HasWall: true } => Shaded(ConfigManager.Instance.WallDataMap[cell.WallType].Color, WallShade),
        _ => Sky,
    };

    static SKColor Shaded(MapColor color, float light) =>
        new((byte)(color.R * light), (byte)(color.G * light), (byte)(color.B * light));
}
