using Engine.Graphics;

namespace Play.Tests;

/// <summary>Pixels that the real program has drawn.</summary>
public sealed class DrawnPictureTests(DrawnGallery gallery) : IClassFixture<DrawnGallery>
{
    /// <summary>A look that breaks, or a shader that does not compile, ends the gallery with an error.</summary>
    [Fact]
    public void EveryPageOfTheGalleryCanBeDrawn() => Assert.True(gallery.ExitCode == 0, gallery.Output);

    [Fact]
    public void TheInnerClipCutsInsideTheOuterOneAndThePictureStandsUpright()
    {
        var picture = gallery.PictureOf("drawing/quads");
        PackedColor At(float x, float y) => picture[(int)(667 + 64 * x), (int)(375 - 64 * y)];
        var paper = new PackedColor(0xFB, 0xEF, 0xD2, 255);
        var background = new PackedColor(0x5E, 0x6E, 0x92, 255);

        Assert.Equal([paper, background, background], [At(-3.2f, -4), At(-2.9f, -2.9f), At(0.1f, -4)]);
        Assert.True(At(-2.7f, -4.3f) is { R: > 150, G: < 100 }, "The apple's right half is seen.");
    }

    [Fact]
    public void EachFormatKeepsWhatItShould()
    {
        var picture = gallery.PictureOf("drawing/formats");

        var shown = Enum.GetValues<TextureFormat>().Select(format => picture[180 + 192 * (int)format, 375]);

        Assert.Equal([(32, 32), (128, 128), (128, 128), (32, 0), (128, 0), (128, 128)], shown.Select(c => ((int)c.R, (int)c.G)));
    }

    [Fact]
    public void InAPictureThatFadesAsOneNothingShinesThroughWhatLiesInFront()
    {
        var picture = gallery.PictureOf("drawing/one-picture");
        PackedColor At(float x, float y) => picture[(int)(667 + 64 * x), (int)(375 - 64 * y)];

        Assert.NotEqual(At(0.1f, 2.5f), At(1.1f, 1.5f));
        Assert.Equal(At(0.1f, -2.5f), At(1.1f, -3.5f));
    }

    [Fact]
    public void AtNightWaterIsBlueLavaGlowsAndTheDeepRockIsDark()
    {
        var picture = gallery.PictureOf("ground/hour-00");

        Assert.True(picture[800, 380] is { R: < 90, B: > 90 }, $"The pond is {picture[800, 380]}.");
        Assert.True(picture[950, 690] is { R: > 120, B: < 90 }, $"The lava is {picture[950, 690]}.");
        Assert.True(picture[1310, 730] is { R: < 40, G: < 40, B: > 10 and < 70 }, $"The rock is {picture[1310, 730]}.");
    }
}

/// <summary>One run of the gallery that takes a picture of every page.</summary>
public sealed class DrawnGallery : IAsyncLifetime
{
    readonly DirectoryInfo shots = Directory.CreateTempSubdirectory("thornveil-");

    public int ExitCode { get; private set; }
    public string Output { get; private set; } = "";

    public async ValueTask InitializeAsync() =>
        (ExitCode, Output) = await TheProgram.Run("--gallery", "--shots", shots.FullName);

    public ValueTask DisposeAsync()
    {
        shots.Delete(recursive: true);
        return ValueTask.CompletedTask;
    }

    public Pixels PictureOf(string page) =>
        Pixels.Load(Path.Combine(shots.FullName, $"{page}.png"), Screen.DesignWidth, Screen.DesignHeight);
}
