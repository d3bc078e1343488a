using Engine.Graphics;

namespace Play.Tests;

/// <summary>The program on a machine that lacks something.</summary>
public sealed class MachineTests : IDisposable
{
    readonly DirectoryInfo scratch = Directory.CreateTempSubdirectory("thornveil-");

    public void Dispose() => scratch.Delete(recursive: true);

    [LinuxTheory]
    [InlineData("SDL_OPENGL_LIBRARY=/nowhere/libGL.so"), InlineData("LIBGL_ALWAYS_INDIRECT=1")]
    public async Task WithoutADriverItSaysWhatToInstall(string lack)
    {
        var (exitCode, output) = await TheProgram.Run(lack, "--frames", "1", "--data", scratch.FullName);

        Assert.Contains("install libgl1 libgl1-mesa-dri", output);
        Assert.Equal(2, exitCode);
    }

    [LinuxTheory, InlineData("libfontconfig.so.1")]
    public async Task WithoutALibraryItSaysWhatToInstall(string library)
    {
        File.WriteAllText(PathOf(library), "no library");

        var (exitCode, output) = await TheProgram.Run(
            $"LD_LIBRARY_PATH={scratch.FullName}", "--frames", "1", "--data", scratch.FullName);

        Assert.Equal((2, "The game needs fontconfig. On Debian or Ubuntu: sudo apt install libfontconfig1."),
            (exitCode, output.Trim()));
    }

    [LinuxTheory, InlineData("text/styles")]
    public async Task WithoutAnyFontLettersAreBoxesAndItIsSaidOnce(string page)
    {
        File.WriteAllText(PathOf("fonts.conf"), "<fontconfig/>");

        var (_, output) = await TheProgram.Run(
            $"FONTCONFIG_FILE={PathOf("fonts.conf")}", "--gallery", "--page", page, "--shots", scratch.FullName);

        Assert.Single(output.Split('\n'), line => line.Contains("No Chinese font"));
        var firstLabel = Pixels.Load(PathOf($"{page}.png"), Screen.DesignWidth, Screen.DesignHeight).Crop(240, 120, 150, 30);
        Assert.InRange(firstLabel.All.ToArray().Count(pixel => pixel.R < 170), 100, 2000);
    }

    string PathOf(string name) => Path.Combine(scratch.FullName, name);
}

/// <summary>For what is brought about by means that only Linux has.</summary>
public sealed class LinuxTheoryAttribute : TheoryAttribute
{
    public LinuxTheoryAttribute() => Skip = OperatingSystem.IsLinux() ? null : "Only on Linux.";
}
