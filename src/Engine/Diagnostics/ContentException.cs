using System.Xml;
using System.Xml.Linq;

namespace Engine.Diagnostics;

/// <summary>A content file says something that cannot be; the message names the place.</summary>
public sealed class ContentException(string file, int line, string problem, Exception? cause = null)
    : Exception($"{file}({line}): {problem}", cause)
{
    /// <param name="place">Any node of a document read by <see cref="Resources.XmlFile"/>.</param>
    public ContentException(XObject place, string problem, Exception? cause = null)
        : this(Resources.XmlFile.NameOf(place), ((IXmlLineInfo)place).LineNumber, problem, cause) { }
}
