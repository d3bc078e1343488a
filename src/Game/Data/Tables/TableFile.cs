using System.Xml;
using Engine.Resources;

namespace Thornveil;

/// <summary>
/// The form that all content tables share: a root element, one child element for each row, and in it one child
/// element for each column. Rows are streamed; no document is built.
/// </summary>
public static class TableFile
{
    public const string Folder = "Thornveil/Config/";

    static readonly XmlReaderSettings Settings = new()
    {
        CloseInput = true,
        IgnoreComments = true,
        IgnoreProcessingInstructions = true,
        IgnoreWhitespace = true,
    };

    /// <summary>The records of a table such as "ItemData", in file order. A missing table is logged and has none.</summary>
    /// <exception cref="ContentException">A row is malformed.</exception>
    public static List<T> Read<T>(string table, Func<TableRow, T> parse, bool mayBeMissing = false)
    {
        if (PathOf(table) is { } path) return Parse(XmlReader.Create(File.OpenRead(path), Settings), FileOf(table), parse);
        if (!mayBeMissing) Debug.LogError($"没有找到Resources/{FileOf(table)}");
        return [];
    }

    public static List<T> Parse<T>(string text, string file, Func<TableRow, T> parse) =>
        Parse(XmlReader.Create(new StringReader(text), Settings), file, parse);

    public static string FileOf(string table) => $"{Folder}{table}.xml";

    /// <summary>Null when there is no such table.</summary>
    public static string? TextOf(string table) => PathOf(table) is { } path ? File.ReadAllText(path) : null;

    static string? PathOf(string table)
    {
        string path = ContentFolder.PathOf(Assets.Resolve(FileOf(table)));
        return File.Exists(path) ? path : null;
    }

    static List<T> Parse<T>(XmlReader reader, string file, Func<TableRow, T> parse)
    {
        using var xml = reader;
        var records = new List<T>();
        var row = new TableRow(file);
        try
        {
            xml.MoveToContent();
            while (xml.Read())
            {
                if (xml.NodeType != XmlNodeType.Element) continue;
                ReadColumns(xml, row);
                records.Add(parse(row));
            }
        }
        catch (XmlException e)
        {
            throw new ContentException(file, e.LineNumber, e.Message, e);
        }
        return records;
    }

    /// <summary>Reads from the start of a row element to its end.</summary>
    static void ReadColumns(XmlReader xml, TableRow row)
    {
        row.Begin(((IXmlLineInfo)xml).LineNumber);
        if (xml.IsEmptyElement) return;
        while (xml.Read() && xml.NodeType != XmlNodeType.EndElement)
            if (xml.NodeType == XmlNodeType.Element) row.Add(xml.LocalName, InnerText(xml));
    }

    /// <summary>Reads from the start of a column element to its end.</summary>
    static string InnerText(XmlReader xml)
    {
        string text = "";
        if (xml.IsEmptyElement) return text;
        for (int depth = xml.Depth; xml.Read() && xml.Depth > depth;) text += xml.Value;
        return text;
    }
}
