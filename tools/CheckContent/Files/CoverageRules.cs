namespace CheckContent;

/// <summary>A new table cannot slip past the checker.</summary>
sealed class CoverageRules : IFileRules
{
    public void Check(Inspection content)
    {
        foreach (string table in Inspection.NamesIn(TableFile.Folder, ".xml"))
            content.Require(content.HasRead(table), table, $"no rule looks at it; add it to {nameof(FormRules)}");
    }
}
