using System.Xml.Linq;
using Engine.Resources;

namespace Engine.Scene;

/// <summary>
/// The upper-case elements of a template: each is a behaviour by class name, and its attributes are settings, whatever
/// their case. Behaviours are added at once and set in <see cref="Finish"/>, when every node they may name exists.
/// </summary>
public sealed class ComponentReader
{
    readonly List<(Behaviour Behaviour, XElement Element, XObject Place)> pending = [];

    public static bool IsComponent(XElement element) => char.IsUpper(element.Name.LocalName[0]);

    /// <param name="place">Where it stands in its file, if <paramref name="element"/> is a reworked copy.</param>
    public Behaviour Add(SceneObject node, XElement element, XObject? place = null)
    {
        string name = element.Name.LocalName;
        var type = TypeRegistry.Find<Behaviour>(name)
            ?? throw new ContentException(place ?? element, $"There is no component called {name}.");
        var behaviour = node.Add(type);
        pending.Add((behaviour, element, place ?? element));
        return behaviour;
    }

    public void Finish()
    {
        foreach (var (behaviour, element, place) in pending)
            foreach (var attribute in element.Attributes())
                Set(behaviour, attribute.Name.LocalName, attribute.Value, behaviour.Object, place);
        pending.Clear();
    }

    /// <param name="node">Where the paths of references begin.</param>
    internal static void Set(object target, string name, string text, SceneObject node, XObject place)
    {
        var type = target.GetType();
        var setting = Array.Find(Setting.Of(type), known => known.Name.Equals(name, StringComparison.OrdinalIgnoreCase))
            ?? throw new ContentException(place, $"{type.Name} has no setting \"{name}\".");
        try
        {
            setting.Set(target, SettingValues.Read(text, setting.Type, node));
        }
        catch (Exception e) when (e is FormatException or ArgumentException or OverflowException)
        {
            throw new ContentException(place, $"{type.Name}.{name}: {e.Message}", e);
        }
    }
}
