using System.Xml;
using System.Xml.Linq;

namespace Engine.Diagnostics;

/// <summary>A content file says something that cannot be; the message names the place.</summary>
public sealed class ContentException(string file, int line, string problem, Exception? cause = null)
    : Exception($"{file}({line}): {problem}", cause)
{
    /// <summary>A document's note of the file it came from.</summary>
    internal sealed record Origin(string Name);

    /// <param name="place">Any node of a document read by <c>XmlFile</c>.</param>
    public ContentException(XObject place, string problem, Exception? cause = null)
        : this(place.Document?.Annotation<Origin>()?.Name ?? "(no file)", ((IXmlLineInfo)place).LineNumber, problem, cause) { }
}
