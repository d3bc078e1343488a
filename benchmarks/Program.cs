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
string[] wanted = [.. args.Where(word => word != "--tsv")];

if (wanted.Except(groups.Select(group => group.Name)).FirstOrDefault() is { } unknown)
{
    string known = string.Join(", ", groups.Select(group => group.Name).Distinct());
    Console.Error.WriteLine($"There is no group \"{unknown}\". There are: {known}.");
    return 2;
}

var report = new Report(asTsv: args.Contains("--tsv"));
foreach (var group in groups.Where(group => wanted is [] || wanted.Contains(group.Name)).OrderBy(group => group.Name))
{
    report.Begin(group.Name);
    group.Run(report);

    // A window that stayed open would have the next group wait for the driver.
    Window.Close();
    Device.IsBypassed = false;
}
return report.AllWithinBudget ? 0 : 1;
