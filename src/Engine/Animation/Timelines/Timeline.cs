using System.Xml.Linq;
using Engine.Resources;
using Engine.Scene;

namespace Engine.Animation;

/// <summary>A small film of nodes, from interface/timelines.xml. A <see cref="TimelinePlayer"/> plays it.</summary>
public sealed class Timeline
{
    const string File = "interface/timelines.xml";

    static Dictionary<string, XElement> Sources => field ??=
        XmlFile.Load(ContentFolder.PathOf(File)).Root!.Elements().ToDictionary(source => source.Required("name"));

    static readonly Dictionary<string, Timeline> read = [];

    public Timeline(XElement source)
    {
        Name = source.Required("name");
        Length = source.Read("length", 0);
        Nodes = [.. source.Elements("keys").Select(keys => new NodeKeys(keys))];
        Calls = [.. source.Elements("event").Select(call => (call.Read("at", 0), call.Required("call")))];
        Clips = [.. source.Elements().Where(ComponentReader.IsComponent)];
    }

    public static IEnumerable<Timeline> All => Sources.Keys.Select(name => Find(name)!);

    public string Name { get; }
    public float Length { get; }

    internal NodeKeys[] Nodes { get; }
    internal (float Time, string Name)[] Calls { get; }
    internal XElement[] Clips { get; }

    public static Timeline? Find(string name) =>
        read.GetValueOrDefault(name) ?? (Sources.TryGetValue(name, out var source) ? read[name] = new(source) : null);
}
