using CheckContent;
using Engine.Hosting;

var scratch = Directory.CreateTempSubdirectory("thornveil-");
try
{
    App.Start(new(scratch.FullName));
    bool hasStarted = TryLaunch();
    var inspection = Inspection.Of(TableFile.TextOf);
    if (hasStarted) inspection.AndFiles().AndWorlds(WorldStock.OfSomeWorlds());
    foreach (string problem in inspection.Problems) Console.Error.WriteLine(problem);
    Console.WriteLine($"{inspection.RowCount} rows in {inspection.TableCount} tables: {inspection.Problems.Count} problems.");
    return hasStarted && inspection.Problems.Count == 0 ? 0 : 1;
}
finally
{
    App.Stop();
    scratch.Delete(recursive: true);
}

static bool TryLaunch()
{
    try
    {
        Thornveil.Startup.Launch();
        return true;
    }
    catch (ContentException fault)
    {
        Console.Error.WriteLine($"The game does not start: {fault.Message}");
        return false;
    }
}
