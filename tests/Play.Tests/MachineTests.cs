using Engine.Graphics;

namespace Play.Tests;

/// <summary>The program on a machine that lacks something.</summary>
public sealed class MachineTests : IDisposable
{
    readonly DirectoryInfo scratch = Directory.CreateTempSubdirectory("thornveil-");

    public void Dispose() => scratch.Delete(recursive: true);

    [Theory]
    [InlineData("SDL_OPENGL_LIBRARY=/nowhere/libGL.so"), InlineData("LIBGL_ALWAYS_INDIRECT=1")]
    public async Task WithoutADriverItSaysWhatToInstall(string lack)
    {
        Assert.SkipUnless(OperatingSystem.IsLinux(), "Only on Linux.");
        var (exitCode, output) = await TheProgram.Run(lack, "--frames", "1", "--data", scratch.FullName);

        Assert.Contains("install libgl1 libgl1-mesa-dri", output);
        Assert.Equal(2, exitCode);
    }

    [Fact]
    public async Task WithoutALibraryItSaysWhatToInstall()
    {
        Assert.SkipUnless(OperatingSystem.IsLinux(), "Only on Linux.");
        File.WriteAllText(PathOf("libfontconfig.so.1"), "no library");

        var (exitCode, output) = await TheProgram.Run(
            $"LD_LIBRARY_PATH={scratch.FullName}", "--frames", "1", "--data", scratch.FullName);

        Assert.Equal((2, "The game needs fontconfig. On Debian or Ubuntu: sudo apt install libfontconfig1."),
            (exitCode, output.Trim()));
    }

    [Fact]
    public async Task WithoutAnyFontLettersAreBoxesAndItIsSaidOnce()
    {
        Assert.SkipUnless(OperatingSystem.IsLinux(), "Only on Linux.");
        const string Page = "text/styles";
        File.WriteAllText(PathOf("fonts.conf"), "<fontconfig/>");

        var (_, output) = await TheProgram.Run(
            $"FONTCONFIG_FILE={PathOf("fonts.conf")}", "--gallery", "--page", Page, "--shots", scratch.FullName);

        Assert.Single(output.Split('\n'), line => line.Contains("No Chinese font"));
        var firstLabel = Pixels.Load(PathOf($"{Page}.png"), Screen.DesignWidth, Screen.DesignHeight).Crop(240, 120, 150, 30);
        Assert.InRange(firstLabel.All.ToArray().Count(pixel => pixel.R < 170), 100, 2000);
    }

    string PathOf(string name) => Path.Combine(scratch.FullName, name);
}
