using System.Diagnostics;
using Benchmarks;
using Engine.Graphics;
using Engine.Hosting;
using Engine.Resources;

if (args is [BareEcho.Argument])
{
    await BareEcho.ServeAsync();
    return 0;
}

// bench [GROUP...] [--tsv]
var groups = TypeRegistry.CreateAll<BenchGroup>(typeof(BenchGroup).Assembly);
string[] known = [.. groups.Select(group => group.Name).Distinct().Order()];
string[] wanted = [.. args.Where(word => word != "--tsv")];

if (wanted.Except(known).FirstOrDefault() is { } unknown)
{
    Console.Error.WriteLine($"There is no group \"{unknown}\". There are: {string.Join(", ", known)}.");
    return 2;
}

if (wanted is not [var name]) return (wanted is [] ? known : wanted).Max(RunAlone);

var report = new Report(asTsv: args.Contains("--tsv"));
report.Begin(name);
foreach (var group in groups.Where(group => group.Name == name))
{
    group.Run(report);

    // A window that stayed open would make the next of them wait for the driver.
    Window.Close();
    Device.IsBypassed = false;
}
return report.AllWithinBudget ? 0 : 1;

// Otherwise a group would draw without the pictures that an earlier one has sent to its own window.
int RunAlone(string group)
{
    string[] words = [typeof(BenchGroup).Assembly.Location, group, .. args.Except(wanted)];
    using var process = Process.Start("dotnet", words);
    process.WaitForExit();
    return process.ExitCode;
}
