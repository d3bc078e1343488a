using System.Diagnostics;

namespace Play.Tests;

/// <summary>
/// Each run of the real program tells which version it found in the first cell, the last cell and the bag, writes the
/// next version into all three, begins to save, and is killed at a random moment.
/// </summary>
public sealed class KilledWhileSavingTests : IDisposable
{
    const int Kills = 50, Lanes = 5;

    /// <summary>A version is a kind of wall and a number of bricks.</summary>
    const int Bricks = 110000;

    readonly DirectoryInfo root = Directory.CreateTempSubdirectory("thornveil-");

    /// <summary>
    /// A kill comes a random time after one of these folders has appeared. The last stage, in which old and new files lie
    /// side by side, is so short that a moment drawn from the whole save would hardly ever fall into it.
    /// </summary>
    static readonly (string Folder, int Milliseconds)[] Stages =
        [("Saving/Copying", 30), ("Saving/BackUp/w", 80), ("Saved", 4), ("Saved", 20)];

    public void Dispose() => root.Delete(recursive: true);

    [Fact]
    public async Task TheOldOrTheNewWorldComesBackWholeWithItsCharacter()
    {
        string first = root.CreateSubdirectory("first").FullName;
        Play(first, "--new-world w --seed 7", version: 1, program => program.WaitForExit());
        var lanes = await Task.WhenAll(Enumerable.Range(0, Lanes).Select(lane => Task.Factory.StartNew(
            () => Lane(CopyOf(first, $"{lane}"), new(lane)).ToList(), TaskCreationOptions.LongRunning)));
        var kills = lanes.SelectMany(lane => lane).ToList();

        foreach (var (kill, count) in kills.CountBy(kill => kill)) Console.WriteLine($"{count} × {kill}");
        Assert.Contains(kills, kill => !kill.CameBackNew && kill.Left.Contains("BackUp"));
        Assert.Contains(kills, kill => kill.CameBackNew && kill.Left.Contains("Saved"));
    }

    /// <summary>One more run than there are kills to count, because each is judged by the run after it.</summary>
    static IEnumerable<(bool CameBackNew, string Left)> Lane(string data, Random random)
    {
        var stored = 1;
        var left = "";
        for (int kills = 0; kills <= Kills / Lanes; kills++)
        {
            var stage = Stages[random.Next(Stages.Length)];
            var began = DateTime.UtcNow;
            int[] found = Play(data, "--world w", version: kills + 2, program =>
            {
                string folder = Path.Combine(data, "Archives", stage.Folder);
                while (!program.HasExited && Directory.GetLastWriteTimeUtc(folder) < began) Thread.Sleep(1);
                Thread.Sleep(random.Next(stage.Milliseconds));
            });

            Assert.True(found.Distinct().Count() == 1, $"mixed: {string.Join(' ', found)} after a kill that left {left}");
            Assert.Contains(found[0], new[] { stored, kills + 1 });
            if (kills > 0) yield return (found[0] != stored, left);
            stored = found[0];
            left = Leftovers(data);
        }
    }

    /// <summary>
    /// Returns the three versions that it found. It saves as soon as it can and finishes the save on its way out: more frames
    /// would write the same files, and only cost time.
    /// </summary>
    static int[] Play(string data, string options, int version, Action<Process> waitForTheMoment)
    {
        string scenario = Path.Combine(data, "steps.txt");
        File.WriteAllText(scenario, $"""
            start {options}
            wait until can-save == yes
            print wall 0 0
            print wall 511 2559
            print bag.count {Bricks}
            set wall 0 0 {version}
            set wall 511 2559 {version}
            empty bag
            give {Bricks} {version}
            wait until wall 0 0 == {version}
            begin save
            """);

        using var program = TheProgram.Start("--headless", "--data", data, "--scenario", scenario);
        var complaints = program.StandardError.ReadToEndAsync();
        int Printed() =>
            int.Parse(program.StandardOutput.ReadLine()?.Split(": ")[^1] ?? throw new IOException(complaints.Result));

        int[] found = [Printed(), Printed(), Printed()];
        waitForTheMoment(program);
        program.Kill();
        program.WaitForExit();
        return found;
    }

    /// <summary>They tell how far the save had come.</summary>
    static string Leftovers(string data)
    {
        string[] stages = ["Saving/Copying", "Saving/BackUp/w", "BackUp/w", "Saved"];
        return string.Join(' ', stages.Where(name => Directory.Exists(Path.Combine(data, "Archives", name))));
    }

    string CopyOf(string folder, string name)
    {
        string copy = Path.Combine(root.FullName, name);
        foreach (string file in Directory.GetFiles(folder, "*", SearchOption.AllDirectories))
        {
            var target = new FileInfo(Path.Combine(copy, Path.GetRelativePath(folder, file)));
            target.Directory!.Create();
            File.Copy(file, target.FullName);
        }
        return copy;
    }
}
