using System.Xml.Linq;

namespace Workshop.Bench;

/// <summary>The content files that fix frames; they are built into the program.</summary>
static class EmbeddedXml
{
    /// <summary>The children of all documents whose names begin like this, in the order of those names.</summary>
    public static IEnumerable<XElement> Elements(string beginning)
    {
        var assembly = typeof(EmbeddedXml).Assembly;
        var names = assembly.GetManifestResourceNames().Where(name => name.StartsWith(beginning));
        foreach (var name in names.Order(StringComparer.Ordinal))
        {
            using var stream = assembly.GetManifestResourceStream(name)!;
            foreach (var element in XDocument.Load(stream).Root!.Elements()) yield return element;
        }
    }
}
