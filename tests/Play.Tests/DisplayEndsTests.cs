namespace Play.Tests;

/// <summary>Logging off on X11: the display goes away under the real program, without warning.</summary>
public sealed class DisplayEndsTests : IDisposable
{
    readonly DirectoryInfo data = Directory.CreateTempSubdirectory("thornveil-");

    public void Dispose() => data.Delete(recursive: true);

    [Theory]
    [InlineData("""
        new world w seed 7
        empty bag
        give 110010 7
        """, """
        enter world w
        expect bag.count 110010 == 7
        """)]
    [InlineData("""
        start --new-world w --seed 7
        wait 20 frames
        """, """
        enter world w
        """)]
    [InlineData("""
        start --editor
        wait until view MapEditorBootstrap == appeared
        click MapEditorBootstrap/[CLK]NewFullWorld
        key Enter
        wait until editor == Editing
        choose entry 110010
        stroke left 15 10
        """, """
        start --editor
        wait until view MapEditorBootstrap == appeared
        click MapEditorBootstrap/Work1
        wait until editor == Editing
        expect map tile 15 10 == 110010
        """)]
    public async Task WhatWasDoneIsFoundAgain(string before, string afterwards)
    {
        Assert.SkipUnless(OperatingSystem.IsLinux(), "Only on Linux.");
        using (var display = new VirtualDisplay())
        {
            using var playing = TheProgram.Start([display.Setting, .. Steps($"{before}\nprint frame\nwait 3600 seconds")]);
            var complaints = playing.StandardError.ReadToEndAsync();
            Assert.StartsWith("frame", await playing.StandardOutput.ReadLineAsync() ?? await complaints);
            display.End();
            await playing.WaitForExitAsync();
            Assert.Equal("", await complaints);
            Assert.True(playing.ExitCode == 1, "A scenario that was cut off has not gone well.");
        }

        var (exitCode, output) = await TheProgram.Run(["--headless", .. Steps(afterwards)]);
        Assert.True(exitCode == 0, output);
    }

    string[] Steps(string steps)
    {
        string scenario = Path.Combine(data.FullName, "steps.txt");
        File.WriteAllText(scenario, steps);
        return ["--data", data.FullName, "--scenario", scenario];
    }
}
