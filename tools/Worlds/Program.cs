using Engine.Hosting;
using Worlds;

const string Usage = """
    Worlds --structures                            turns structures/*.txt into the game's map packages
    Worlds --walk [NAME]                           lets the player try every move in them, and lists his complaints
    Worlds --census --seeds N                      counts the structures in the worlds of the seeds 1 to N
    Worlds --world-picture --seed N [--out FILE] [--zoom Z] [--sky-island]
                                                   draws a whole world, Z pixels a cell, and lists its structures
    """;

var data = Directory.CreateTempSubdirectory("thornveil-");
try
{
    // With a seed the clocks move by frames alone, so a walk goes the same way on every run.
    App.Start(new(data.FullName) { Seed = 1, FaultsAreFatal = true });
    Startup.Launch();

    if (args is ["--structures"]) StructureShelf.Publish();
    else if (args is ["--walk", ..]) return StructureShelf.Walk(Option("--walk") ?? "") ? 0 : 1;
    else if (args is ["--census", ..] && uint.TryParse(Option("--seeds"), out uint seeds)) Census.Take(seeds);
    else if (args is ["--world-picture", ..] && uint.TryParse(Option("--seed"), out uint seed)
        && int.TryParse(Option("--zoom") ?? "1", out int zoom) && zoom > 0)
        WorldPicture.Draw(seed, zoom, args.Contains("--sky-island"), Option("--out") ?? $"world-{seed}.png");
    else return Fail(Usage);
    return 0;
}
catch (Exception fault) when (fault is ContentException or InvalidDataException or IOException)
{
    return Fail(fault.Message);
}
finally
{
    App.Stop();
    data.Delete(recursive: true);
}

string? Option(string name) => args.SkipWhile(word => word != name).ElementAtOrDefault(1);

static int Fail(string message)
{
    Console.Error.WriteLine(message);
    return 1;
}
