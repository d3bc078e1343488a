using CheckContent;

ResourcePaths.Register();
var inspection = Inspection.Of(TableFile.TextOf);
foreach (string problem in inspection.Problems) Console.Error.WriteLine(problem);
Console.WriteLine($"{inspection.RowCount} rows in {inspection.TableCount} tables: {inspection.Problems.Count} problems.");
return inspection.Problems.Count == 0 ? 0 : 1;
