using System.Xml.Linq;
using Engine.Resources;

namespace Engine.Scene;

/// <summary>
/// Templates written as XML; <c>Assets.Load&lt;SceneObject&gt;(path)</c> leads here. The root element names the format.
/// The plain one is a <c>template</c> of nested <c>node</c>s with name, pos, z, turn, scale, active and layer.
/// </summary>
public static class TemplateFile
{
    static readonly Dictionary<string, Func<XElement, string, SceneObject>> formats = new() { ["template"] = ReadPlain };

    /// <param name="read">Gets the root element and the file's name; returns the template.</param>
    public static void AddFormat(string rootElement, Func<XElement, string, SceneObject> read) => formats[rootElement] = read;

    /// <summary>Null for XML that is not a template.</summary>
    public static SceneObject? Load(string file) => Read(XmlFile.Load(file), Path.GetFileNameWithoutExtension(file));

    public static SceneObject? Read(XDocument document, string name) =>
        formats.GetValueOrDefault(document.Root!.Name.LocalName)?.Invoke(document.Root, name);

    /// <summary>A plain node with all below it, for formats that have such nodes in them.</summary>
    public static void AddNode(SceneObject parent, XElement element, ComponentReader components) =>
        Fill(new("node", parent) { Layer = parent.Layer }, element, components);

    static SceneObject ReadPlain(XElement root, string name)
    {
        var template = SceneObject.CreateTemplate(name);
        var components = new ComponentReader();
        Fill(template, root, components);
        components.Finish();
        return template;
    }

    static void Fill(SceneObject node, XElement element, ComponentReader components)
    {
        foreach (var attribute in element.Attributes())
        {
            try { Set(node, attribute.Name.LocalName, attribute.Value); }
            catch (FormatException e) { throw new ContentException(attribute, e.Message, e); }
        }

        foreach (var inner in element.Elements())
        {
            if (ComponentReader.IsComponent(inner)) components.Add(node, inner);
            else if (inner.Name == "node") AddNode(node, inner, components);
            else throw new ContentException(inner, $"<{inner.Name}> is neither a node nor a component.");
        }
    }

    static void Set(SceneObject node, string attribute, string text)
    {
        switch (attribute)
        {
            case "name": node.Name = text; break;
            case "pos": node.LocalPosition = new(new Vector2(SettingValues.Numbers(text, 2)), node.LocalPosition.Z); break;
            case "z": node.LocalPosition = node.LocalPosition with { Z = SettingValues.Numbers(text, 1)[0] }; break;
            case "turn": node.LocalRotation = SettingValues.Numbers(text, 1)[0]; break;
            case "scale": node.LocalScale = new(SettingValues.Numbers(text, 2)); break;
            case "active": node.Active = SettingValues.Switch(text); break;
            case "layer": node.Layer = int.Parse(text); break;
            default: throw new FormatException($"A node has no \"{attribute}\".");
        }
    }
}
