using System.Collections.Concurrent;
using System.Diagnostics;
using SkiaSharp;

namespace Workshop.Bench;

/// <summary>Draws pictures into files, on all cores.</summary>
static class PictureWriter
{
    public static void Draw(IReadOnlyList<Exhibit> exhibits, string folder)
    {
        var largestFirst =
            from exhibit in exhibits
            where !exhibit.IsPreview
            orderby exhibit.Picture.Width * exhibit.Picture.Height descending
            select exhibit.Picture;
        var isOurs = largestFirst.ToLookup(picture => Signature.MayOverwrite(Path.Combine(folder, picture.Path)));
        foreach (var picture in isOurs[false]) Console.WriteLine($"kept, because somebody replaced it: {picture.Path}");
        var pictures = isOurs[true].ToList();
        var clock = Stopwatch.StartNew();
        var cut = new ConcurrentBag<string>();
        int done = 0;
        Parallel.ForEach(Partitioner.Create(pictures, EnumerablePartitionerOptions.NoBuffering), picture =>
        {
            using var bitmap = picture.Render();
            if (!picture.Repeats && !picture.Joins && TouchedEdge(bitmap) is { } edge) cut.Add($"{picture.Path} ({edge})");
            Save(bitmap, Path.Combine(folder, picture.Path));
            Progress(Interlocked.Increment(ref done), pictures.Count);
        });
        Console.Error.WriteLine($"\r{done} pictures in {clock.Elapsed.TotalSeconds:0.0} s → {folder}          ");
        foreach (string name in cut.Order(StringComparer.Ordinal)) Console.WriteLine($"cut off by its frame: {name}");
    }

    public static void Save(SKBitmap bitmap, string path)
    {
        Directory.CreateDirectory(Path.GetDirectoryName(Path.GetFullPath(path))!);
        using var data = bitmap.Encode(SKEncodedImageFormat.Png, 100);
        File.WriteAllBytes(path, Signature.Sign(data.AsSpan()));
    }

    static void Progress(int done, int all)
    {
        if (!Console.IsErrorRedirected && (done % 10 == 0 || done == all)) Console.Error.Write($"\r{done}/{all}");
    }

    /// <summary>An outline that reaches the picture's rim is cut off in the game.</summary>
    static string? TouchedEdge(SKBitmap bitmap)
    {
        const int visible = 100;
        bool Row(int y) => Enumerable.Range(0, bitmap.Width).Any(x => bitmap.GetPixel(x, y).Alpha > visible);
        bool Column(int x) => Enumerable.Range(0, bitmap.Height).Any(y => bitmap.GetPixel(x, y).Alpha > visible);
        var edges = new List<string>();
        if (Row(0)) edges.Add("top");
        if (Row(bitmap.Height - 1)) edges.Add("bottom");
        if (Column(0)) edges.Add("left");
        if (Column(bitmap.Width - 1)) edges.Add("right");
        return edges.Count == 0 ? null : string.Join(", ", edges);
    }
}
