using System.Globalization;
using System.Xml.Linq;

namespace Thornveil;

/// <summary>
/// A row of the tables behind the account files. Unlike a <see cref="TableRow"/> it forgives: a column that is missing or
/// unreadable has its default, and the content checker is what complains.
/// </summary>
public readonly struct LooseRow(XElement element)
{
    /// <summary>Null when there is no such table.</summary>
    /// <exception cref="ContentException">It is not well-formed.</exception>
    public static XDocument? Load(string table)
    {
        try
        {
            return TableFile.TextOf(table) is { } text ? XDocument.Parse(text) : null;
        }
        catch (System.Xml.XmlException e)
        {
            throw new ContentException(TableFile.FileOf(table), e.LineNumber, e.Message, e);
        }
    }

    /// <summary>The elements of this name, at any depth.</summary>
    public static LooseRow[] In(XDocument? table, string name = "row") =>
        [.. table?.Descendants(name).Select(found => new LooseRow(found)) ?? []];

    public string Text(string column) => element.Element(column)?.Value ?? "";

    public int Int(string column, int otherwise = 0) => ToInt(Text(column)) ?? otherwise;

    /// <summary>"true", "false" or a number.</summary>
    public bool Flag(string column, bool otherwise = false)
    {
        if (bool.TryParse(Text(column), out bool flag)) return flag;
        return ToInt(Text(column)) is { } number ? number != 0 : otherwise;
    }

    /// <summary>The pieces that are numbers.</summary>
    public IEnumerable<int> Ints(string column, string separators) =>
        Text(column).Split(separators.ToCharArray()).Select(ToInt).OfType<int>();

    public static int? ToInt(string text) => int.TryParse(text, CultureInfo.InvariantCulture, out int number) ? number : null;
}
