using System.Collections;
using System.Diagnostics.CodeAnalysis;

namespace Thornveil;

/// <summary>What a row of a table becomes. A new one, with zeros and empty texts and lists, stands for "no such row".</summary>
public interface ITableRecord
{
    int Id { get; }
}

/// <inheritdoc/>
public interface ITableRecord<out TSelf> : ITableRecord
{
    static abstract TSelf Parse(TableRow row);
}

/// <summary>The records of one content table by id. It never changes, so any thread may read it.</summary>
public sealed class Table<T> : IReadOnlyCollection<T> where T : class, ITableRecord<T>, new()
{
    /// <summary>What a look-up returns for an unknown id.</summary>
    public static readonly T None = new();

    public static readonly Table<T> Empty = new([]);

    readonly Dictionary<int, T> byId;

    /// <summary>Of records with the same id the first counts, or with <paramref name="lastWins"/> the last.</summary>
    public Table(IReadOnlyCollection<T> records, bool lastWins = false)
    {
        byId = new(records.Count);
        foreach (var record in records)
            if (!byId.TryAdd(record.Id, record) && lastWins) byId[record.Id] = record;
    }

    public int Count => byId.Count;

    /// <summary>In the order of the file.</summary>
    public Dictionary<int, T>.ValueCollection Values => byId.Values;

    public T this[int id] => byId.TryGetValue(id, out var record) ? record : None;

    public bool ContainsKey(int id) => byId.ContainsKey(id);

    public bool TryGetValue(int id, [MaybeNullWhen(false)] out T record) => byId.TryGetValue(id, out record);

    public IEnumerator<T> GetEnumerator() => Values.GetEnumerator();

    IEnumerator IEnumerable.GetEnumerator() => GetEnumerator();

    /// <summary>Reads the table that has the name of the record type, unless another is given.</summary>
    public static Table<T> Load(string? name = null, bool lastWins = false) =>
        new(TableFile.Read(name ?? typeof(T).Name, T.Parse), lastWins);
}
