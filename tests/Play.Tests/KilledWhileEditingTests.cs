using System.Diagnostics;

namespace Play.Tests;

/// <summary>The real program edits a whole world, and is killed as its second automatic save begins to be written.</summary>
public sealed class KilledWhileEditingTests : IDisposable
{
    const int Wood = 110010;

    readonly DirectoryInfo data = Directory.CreateTempSubdirectory("thornveil-");

    public void Dispose() => data.Delete(recursive: true);

    [Fact]
    public async Task WhatTheLastAutosaveHeldIsFoundAgain()
    {
        using var editing = Edit($"""
            click MapEditorBootstrap/[CLK]NewFullWorld
            key Enter
            wait until editor == Editing
            choose entry {Wood}
            stroke left 15 10
            wait 61 seconds
            stroke left 15 12
            print editor
            wait 3600 seconds
            """);
        try
        {
            Assert.EndsWith("Editing", editing.StandardOutput.ReadLine());
            var work = new DirectoryInfo(Path.Combine(data.FullName, "MapEditor", "Autosaves")).GetDirectories().Single();
            var firstSaved = work.LastWriteTimeUtc;
            while (!editing.HasExited && Directory.GetLastWriteTimeUtc(work.FullName) == firstSaved) Thread.Sleep(1);
            Assert.False(editing.HasExited, "It would have saved on its way out.");
        }
        finally
        {
            editing.Kill();
            editing.WaitForExit();
        }

        var (exitCode, output) = await TheProgram.RunToItsEnd(Edit($"""
            click MapEditorBootstrap/Work1
            wait until editor == Editing
            expect map tile 15 10 == {Wood}
            """));
        Assert.True(exitCode == 0, output);
    }

    Process Edit(string steps)
    {
        string scenario = Path.Combine(data.FullName, "steps.txt");
        File.WriteAllText(scenario, $"start --editor\nwait until view MapEditorBootstrap == appeared\n{steps}");
        return TheProgram.Start("--headless", "--data", data.FullName, "--scenario", scenario);
    }
}
