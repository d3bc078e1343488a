namespace Thornveil;

/// <summary>Hands out the rows of one table by id; of two rows with the same id the first counts.</summary>
public abstract class TableProvider<T>(string tableName) : XmlInfoProvider where T : class, ITableRecord<T>, new()
{
    Table<T> rows = Table<T>.Empty;

    public override void Init() => rows = Table<T>.Load(tableName);

    public override void Dispose() => rows = Table<T>.Empty;

    /// <summary>A record with id 0 when there is no such row.</summary>
    public virtual T Get(int id) => rows[id];

    /// <summary>In the order of the file.</summary>
    public virtual IReadOnlyCollection<T> GetWholeList() => rows.Values;
}
