using System.Xml;
using System.Xml.Linq;

namespace Engine.Resources;

/// <summary>Reads XML so that every node knows its file and line, for errors that a person can act on.</summary>
public static class XmlFile
{
    public static XDocument Load(string file) => Parse(File.ReadAllText(file), file);

    public static XDocument Parse(string text, string name)
    {
        try
        {
            var document = XDocument.Parse(text, LoadOptions.SetLineInfo);
            document.AddAnnotation(new ContentException.Origin(name));
            return document;
        }
        catch (XmlException e)
        {
            throw new ContentException(name, e.LineNumber, e.Message, e);
        }
    }
}
