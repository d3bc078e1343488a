using System.Xml.Linq;
using Engine.Resources;
using Engine.Scene;

namespace Engine.Interface;

/// <summary>
/// Skins as templates: <c>Assets.Load&lt;SceneObject&gt;(path)</c> leads here for a file that begins with "skin".
/// </summary>
public static class SkinFile
{
    public static SkinNode Read(XElement skin) => new SkinReader(Theme.Current).Read(skin);

    public static SceneObject Build(SkinNode skin, string name) => new SkinBuilder(Theme.Current).Build(skin, name);

    /// <summary>A template from a skin that is written in code.</summary>
    public static SceneObject Parse(string xml, string name = "skin") => Build(Read(XmlFile.Parse(xml, name).Root!), name);

    internal static void Register()
    {
        TemplateFile.AddFormat("skin", (root, name) => Build(Read(root), name));
        SettingValues.AddParser(text => Theme.Current.TryColor(text, out var color) ? color : Color.Parse(text));
    }
}
