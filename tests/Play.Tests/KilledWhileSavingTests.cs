using System.Diagnostics;

namespace Play.Tests;

/// <summary>
/// Each run of the real program tells which version it found in the first cell, the last cell and the bag, writes the
/// next version into all three, begins to save, and is killed at a random moment.
/// </summary>
public class KilledWhileSavingTests
{
    const int Kills = 50, Lanes = 5;

    /// <summary>A version is a kind of wall and a number of bricks.</summary>
    const int Bricks = 110000;

    [Fact]
    public async Task TheOldOrTheNewWorldComesBackWholeWithItsCharacter()
    {
        bool[][] lanes = await Task.WhenAll(Enumerable.Range(0, Lanes).Select(lane => Task.Run(() => Lane(new Random(lane)))));
        var cameBackNew = lanes.SelectMany(outcomes => outcomes).ToList();

        Console.WriteLine($"Of {Kills} kills, {cameBackNew.Count(isNew => isNew)} came after the save was decided.");
        Assert.Contains(true, cameBackNew);
        Assert.Contains(false, cameBackNew);
    }

    static bool[] Lane(Random random)
    {
        var data = Directory.CreateTempSubdirectory("thornveil-");
        try
        {
            // The delay follows the length of a save on this machine: longer after a kill that came early, and
            // the other way round.
            var (_, reach) = Run(data, "new world w seed 7", version: 1, killAfter: null);
            var outcomes = new List<bool>();
            for (int version = 2, stored = 1; outcomes.Count < Kills / Lanes; version++)
            {
                var (found, _) = Run(data, "enter world w", version, reach * (0.2 + 1.2 * random.NextDouble()));
                Assert.True(found is [var first, var last, var bag] && first == last && last == bag,
                    $"mixed: {string.Join(' ', found)}");
                Assert.Contains(found[0], new[] { stored, version - 1 });
                if (version > 2) outcomes.Add(found[0] != stored);
                if (version > 2) reach *= outcomes[^1] ? 0.8 : 1.25;
                stored = found[0];
            }
            return [.. outcomes];
        }
        finally
        {
            data.Delete(recursive: true);
        }
    }

    /// <summary>Answers the three versions that it found, and how long it was left to save.</summary>
    static (int[] Found, TimeSpan Saving) Run(DirectoryInfo data, string enter, int version, TimeSpan? killAfter)
    {
        string scenario = Path.Combine(data.FullName, "steps.txt");
        File.WriteAllText(scenario, $"""
            {enter}
            print wall 0 0
            print wall 511 2559
            print bag.count {Bricks}
            set wall 0 0 {version}
            set wall 511 2559 {version}
            empty bag
            give {Bricks} {version}
            print saving
            save world
            print saving
            """);

        using var program = TheProgram.Start("--headless", "--data", data.FullName, "--scenario", scenario);
        var complaints = program.StandardError.ReadToEndAsync();
        string Printed() => program.StandardOutput.ReadLine()?.Split(": ")[^1] ?? throw new IOException(complaints.Result);

        int[] found = [int.Parse(Printed()), int.Parse(Printed()), int.Parse(Printed())];
        Printed();
        var watch = Stopwatch.StartNew();
        if (killAfter is { } delay) Thread.Sleep(delay);
        else Printed();
        var saving = watch.Elapsed;
        program.Kill();
        program.WaitForExit();
        return (found, saving);
    }
}
