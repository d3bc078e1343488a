using System.Xml.Linq;
using Engine.Resources;
using Engine.Scene;

namespace Engine.Animation;

/// <summary>
/// Code that runs over the whole length of a timeline. An upper-case element names its class; the attributes are its
/// public fields, as with behaviours. Each <see cref="TimelinePlayer.Play"/> makes a new one; a replay uses it again.
/// </summary>
public abstract class CustomClip
{
    protected TimelinePlayer Director { get; private set; } = null!;

    protected internal virtual void OnStart(float length) { }

    protected internal virtual void OnFrame(float time, float length) { }

    internal static CustomClip Create(XElement source, TimelinePlayer director)
    {
        string name = source.Name.LocalName;
        var clip = TypeRegistry.Create<CustomClip>(
            TypeRegistry.Find<CustomClip>(name) ?? throw new ContentException(source, $"There is no clip called {name}."));
        clip.Director = director;
        foreach (var attribute in source.Attributes())
        {
            var (node, text) = director.Locate(attribute.Value);
            ComponentReader.Set(clip, attribute.Name.LocalName, text, node, source);
        }
        return clip;
    }
}
