using SkiaSharp;

namespace Thornveil.MapEditor;

/// <summary>The small picture of a work in the editor's list: one cell for each pixel, skipping cells of large maps.</summary>
public static class MapThumbnailGenerator
{
    public const int MaxThumbnailWidth = 256, MaxThumbnailHeight = 128;

    public static byte[] GeneratePng(MapDocument document)
    {
        int width = Math.Min(MaxThumbnailWidth, document.Width), height = Math.Min(MaxThumbnailHeight, document.Height);
        using var picture = new SKBitmap(width, height, SKColorType.Rgba8888, SKAlphaType.Unpremul);
        for (int y = 0; y < height; y++)
            for (int x = 0; x < width; x++)
            {
                var cell = document.GetCell(y * document.Height / height, x * document.Width / width);
                picture.SetPixel(x, height - 1 - y, CellColor(cell));
            }

        using var png = picture.Encode(SKEncodedImageFormat.Png, quality: 100);
        return png.ToArray();
    }

    public static void Write(MapDocument document, string workDirectory) =>
        File.WriteAllBytes(Path.Combine(workDirectory, MapPackageCodec.ThumbnailFileName), GeneratePng(document));

    public static SKColor CellColor(MapCell cell) => cell switch
    {
        { lavaVolume: > 0 } => new(220, 72, 24),
        { waterVolume: > 0 } => new(42, 118, 190),
        { tileType: not 0 } => EarthyShade((uint)(cell.tileType * 1103515245 + cell.tileState * 12345)),
        { wallType: not 0 } => new(56, 61, 66),
        _ => new(12, 18, 25),
    };

    static SKColor EarthyShade(uint hash) =>
        new((byte)(70 + (hash & 63)), (byte)(72 + (hash >> 6 & 63)), (byte)(65 + (hash >> 12 & 63)));
}
