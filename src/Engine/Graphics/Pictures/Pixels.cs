using System.Buffers.Binary;
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using SkiaSharp;

namespace Engine.Graphics;

/// <summary>A picture in memory, top row first.</summary>
public sealed class Pixels(int width, int height)
{
    const int PngSizeOffset = 16, Largest = 8192;

    readonly PackedColor[] all = new PackedColor[width * height];

    public int Width => width;
    public int Height => height;
    public Span<PackedColor> All => all;
    public Span<byte> Bytes => MemoryMarshal.AsBytes(All);

    public ref PackedColor this[int x, int y] => ref all[y * width + x];

    public Span<PackedColor> Row(int y) => all.AsSpan(y * width, width);

    public static Pixels Filled(int width, int height, PackedColor color)
    {
        var pixels = new Pixels(width, height);
        pixels.All.Fill(color);
        return pixels;
    }

    /// <summary>A loud chequerboard: stands in for what could not be loaded.</summary>
    public static Pixels Missing(int width, int height)
    {
        const int Square = 8;
        var pixels = Filled(width, height, new(255, 0, 255, 255));
        for (int y = 0; y < height; y++)
            for (int x = 0; x < width; x++)
                if ((x / Square + y / Square) % 2 == 0) pixels[x, y] = new(40, 0, 40, 255);
        return pixels;
    }

    /// <summary>The size in the header of a PNG file; null when it is not one.</summary>
    public static (int Width, int Height)? SizeOf(string file)
    {
        Span<byte> header = stackalloc byte[PngSizeOffset + 8];
        using var handle = File.OpenHandle(file);
        if (RandomAccess.Read(handle, header, 0) < header.Length || !header[1..].StartsWith("PNG"u8)) return null;
        int width = BinaryPrimitives.ReadInt32BigEndian(header[PngSizeOffset..]);
        int height = BinaryPrimitives.ReadInt32BigEndian(header[(PngSizeOffset + 4)..]);
        return width is > 0 and <= Largest && height is > 0 and <= Largest ? (width, height) : null;
    }

    /// <summary>A file that cannot be read is logged and comes back as <see cref="Missing"/> of the expected size.</summary>
    public static unsafe Pixels Load(string file, int width, int height)
    {
        var pixels = new Pixels(width, height);
        using var codec = SKCodec.Create(file);
        fixed (byte* bytes = pixels.Bytes)
            if (codec?.GetPixels(pixels.Info, (nint)bytes) == SKCodecResult.Success) return pixels;
        Log.WarningOnce($"[Pixels] \"{file}\" cannot be read as a picture of {width} × {height}.");
        return Missing(width, height);
    }

    /// <summary>Like <see cref="Load"/> and <see cref="Halved"/>, but decodes into memory that the caller lends.</summary>
    internal static unsafe Pixels LoadHalved(string file, int width, int height, Span<PackedColor> scratch)
    {
        var whole = MemoryMarshal.AsBytes(scratch[..(width * height)]);
        using var codec = SKCodec.Create(file);
        fixed (byte* bytes = whole)
            if (codec?.GetPixels(InfoOf(width, height), (nint)bytes) == SKCodecResult.Success) return Halve(whole, width, height);
        return Load(file, width, height).Halved();
    }

    /// <summary>Null for bytes that are not a picture, or one that is too large.</summary>
    public static Pixels? Decode(byte[] file)
    {
        if (SKBitmap.DecodeBounds(file) is not { Width: > 0 and <= Largest, Height: > 0 and <= Largest } size) return null;
        var pixels = new Pixels(size.Width, size.Height);
        using var bitmap = SKBitmap.Decode(file, pixels.Info);
        bitmap?.GetPixelSpan().CopyTo(pixels.Bytes);
        return bitmap is null ? null : pixels;
    }

    public void Save(string file)
    {
        Directory.CreateDirectory(Path.GetDirectoryName(Path.GetFullPath(file))!);
        using var image = SKImage.FromPixelCopy(Info, Bytes);
        using var pixmap = image.PeekPixels();
        using var png = pixmap.Encode(new SKPngEncoderOptions(SKPngEncoderFilterFlags.Sub, zLibLevel: 2))!;
        File.WriteAllBytes(file, png.AsSpan());
    }

    /// <summary>A part of the picture. Where it reaches beyond the edge, the outermost pixels repeat.</summary>
    public Pixels Crop(int left, int top, int cropWidth, int cropHeight)
    {
        var part = new Pixels(cropWidth, cropHeight);
        for (int y = 0; y < cropHeight; y++)
        {
            Span<PackedColor> from = Row(Math.Clamp(top + y, 0, height - 1)), to = part.Row(y);
            for (int x = 0; x < cropWidth; x++) to[x] = from[Math.Clamp(left + x, 0, width - 1)];
        }
        return part;
    }

    /// <summary>Half as wide and high, each pixel the mean of four.</summary>
    public Pixels Halved() => Halve(Bytes, width, height);

    public Pixels FlippedVertically()
    {
        var flipped = new Pixels(width, height);
        for (int y = 0; y < height; y++) Row(y).CopyTo(flipped.Row(height - 1 - y));
        return flipped;
    }

    /// <summary>Optimised from its first call on, because that comes while the game starts.</summary>
    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    static Pixels Halve(ReadOnlySpan<byte> bytes, int width, int height)
    {
        var half = new Pixels(width / 2, height / 2);
        int stride = width * 4;
        for (int y = 0; y < half.Height; y++)
        {
            ReadOnlySpan<byte> upper = bytes.Slice(2 * y * stride, stride), lower = bytes.Slice((2 * y + 1) * stride, stride);
            var to = MemoryMarshal.AsBytes(half.Row(y));
            for (int channel = 0; channel < to.Length; channel++)
            {
                int from = channel + (channel & ~3);
                to[channel] = (byte)((upper[from] + upper[from + 4] + lower[from] + lower[from + 4] + 2) / 4);
            }
        }
        return half;
    }

    SKImageInfo Info => InfoOf(width, height);

    static SKImageInfo InfoOf(int width, int height) => new(width, height, SKColorType.Rgba8888, SKAlphaType.Premul);
}
