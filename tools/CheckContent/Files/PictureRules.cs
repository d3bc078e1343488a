using System.Xml.Linq;
using Engine.Animation;
using Engine.Graphics;
using Engine.Resources;
using Engine.Scene;

namespace CheckContent;

/// <summary>What the game reads only when it is first seen can be read: figures, effects, timelines and backgrounds.</summary>
sealed class PictureRules : IFileRules
{
    public void Check(Inspection content)
    {
        content.Load("figures", () => _ = Rigs.Content.All.ToList());
        content.Load("effects", () => _ = Effects.Content.All.ToList());
        content.Load("interface/timelines.xml", () => _ = Timeline.All.ToList());

        foreach (var picture in ElementsIn(content, "effects").Where(element => element.Name == "picture"))
            RequirePicture(content, picture, $"effects/{picture.Attribute("name")?.Value}");
        foreach (var layer in ElementsIn(content, "backgrounds"))
            if (layer.Attribute("picture") is { } picture) RequirePicture(content, layer, picture.Value);
        foreach (string name in Inspection.NamesIn("backgrounds", ".xml"))
            content.Load($"backgrounds/{name}.xml", () => Assets.Load<SceneObject>($"backgrounds/{name}"));
    }

    static void RequirePicture(Inspection content, XElement element, string path) =>
        content.Require(Assets.Find<Sprite>(path) is not null, element, $"there is no picture \"{path}\"");

    static List<XElement> ElementsIn(Inspection content, string folder)
    {
        var elements = new List<XElement>();
        foreach (string name in Inspection.NamesIn(folder, ".xml"))
            content.Load(name, () => elements.AddRange(Assets.Load<XDocument>($"{folder}/{name}")!.Descendants()));
        return elements;
    }
}
