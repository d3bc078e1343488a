using System.Xml.Linq;
using Engine.Resources;

namespace CheckContent;

/// <summary>Rules about one subject of the tables. Every class of this kind is found and run.</summary>
interface IRules
{
    void Check(Inspection content);
}

/// <summary>Likewise for content other than tables. These load it as the game does, so the game must have started.</summary>
interface IFileRules
{
    void Check(Inspection content);
}

/// <summary>The tables as rules see them, and what the rules have found. A fault ends the check of its row only.</summary>
public sealed class Inspection
{
    readonly Func<string, string?> textOf;
    readonly Dictionary<string, List<TableRow>> tables = [];
    readonly SortedSet<string> problems = new(StringComparer.Ordinal);

    Inspection(Func<string, string?> textOf) => this.textOf = textOf;

    public IReadOnlyCollection<string> Problems => problems;
    public int TableCount => tables.Count;
    public int RowCount => tables.Values.Sum(rows => rows.Count);

    /// <param name="textOf">The text of a table such as "ItemData", or null.</param>
    public static Inspection Of(Func<string, string?> textOf)
    {
        var inspection = new Inspection(textOf);
        foreach (var rules in TypeRegistry.CreateAll<IRules>(typeof(IRules).Assembly)) rules.Check(inspection);
        return inspection;
    }

    /// <summary>Goes on with views, structures, figures, effects and backgrounds.</summary>
    public Inspection AndFiles()
    {
        foreach (var rules in TypeRegistry.CreateAll<IFileRules>(typeof(IFileRules).Assembly)) rules.Check(this);
        return this;
    }

    /// <summary>Also checks whether a player can do in these worlds all that the game asks of him.</summary>
    public Inspection AndWorlds(IReadOnlyList<WorldStock> worlds)
    {
        Attempt(() => new ReachRules(this, worlds).Check());
        return this;
    }

    /// <summary>The names, without their ending, of the files in a folder of the content.</summary>
    internal static IEnumerable<string> NamesIn(string folder, string ending) =>
        Directory.GetFiles(ContentFolder.PathOf(folder), "*" + ending).Select(file => Path.GetFileName(file)[..^ending.Length]);

    internal bool HasRead(string table) => tables.ContainsKey(table);

    /// <summary>Whatever the loader throws or warns of is a problem of the file.</summary>
    internal void Load(string file, Action load)
    {
        Log.Message += Note;
        try
        {
            load();
        }
        catch (Exception fault) when (fault is ContentException or InvalidDataException or KeyNotFoundException or IOException)
        {
            problems.Add(fault is ContentException ? fault.Message : $"{file}: {fault.Message}");
        }
        finally
        {
            Log.Message -= Note;
        }

        void Note(LogMessage message)
        {
            if (message.Level != LogLevel.Info) problems.Add($"{file}: {message.Text}");
        }
    }

    internal List<TableRow> Rows(string table)
    {
        if (tables.TryGetValue(table, out var rows)) return rows;
        tables[table] = [];
        if (textOf(table) is not { } text) Require(false, table, "is missing");
        else Attempt(() => tables[table] = TableFile.Parse(text, TableFile.FileOf(table), row => row.Copy()));
        return tables[table];
    }

    internal void ForEachRow(string table, Action<TableRow> check)
    {
        foreach (var row in Rows(table)) Attempt(() => check(row));
    }

    /// <summary>With the record as the game reads it.</summary>
    internal void ForEach<T>(Action<T, TableRow> check) where T : ITableRecord<T> =>
        ForEachRow(typeof(T).Name, row => check(T.Parse(row), row));

    /// <summary>One value of every row that can be read.</summary>
    internal List<T> Read<T>(string table, Func<TableRow, T> read)
    {
        var values = new List<T>();
        ForEachRow(table, row => values.Add(read(row)));
        return values;
    }

    internal Table<T> Table<T>() where T : class, ITableRecord<T>, new() => new(Read(typeof(T).Name, T.Parse));

    internal void Require(bool holds, TableCell cell, string problem)
    {
        if (!holds) problems.Add(cell.Fault(problem).Message);
    }

    internal void Require(bool holds, string table, string problem)
    {
        if (!holds) problems.Add($"{TableFile.FileOf(table)}: {problem}");
    }

    internal void Require(bool holds, XElement element, string problem)
    {
        if (!holds) problems.Add(new ContentException(element, problem).Message);
    }

    void Attempt(Action check)
    {
        try
        {
            check();
        }
        catch (ContentException fault)
        {
            problems.Add(fault.Message);
        }
    }
}
