using Engine.Graphics;
using Engine.Resources;

namespace Engine.Interface;

/// <summary>The measures of a picture in canvas units.</summary>
/// <param name="Border">The rim that keeps its size when the picture is stretched.</param>
/// <param name="Bleed">How far ink, shadow and glow reach beyond <paramref name="Size"/>.</param>
public readonly record struct PictureMeasures(Vector2 Size, Sides Border = default, Sides Bleed = default);

/// <summary>The pictures of the interface, as "pictures.xml" lists them.</summary>
public static class Pictures
{
    const float IconSize = 32;

    static Dictionary<Sprite, PictureMeasures> Listed => field ??= ReadList();

    /// <summary>By the name a skin gives it, which is a path below the interface's folder.</summary>
    public static Sprite Named(string name) => Sprite.Load(Theme.Folder + name);

    /// <summary>In a picture that is not listed, a pixel is a unit.</summary>
    public static PictureMeasures MeasuresOf(Sprite sprite) =>
        Listed.TryGetValue(sprite, out var measures) ? measures : new(sprite.Size);

    static Dictionary<Sprite, PictureMeasures> ReadList()
    {
        var entries = XmlFile.Load(ContentFolder.PathOf(Theme.Folder + "pictures.xml")).Root!.Elements()
            .Select(SkinNode.From).ToDictionary(entry => entry.Name);
        var listed = new Dictionary<Sprite, PictureMeasures>();
        foreach (var (name, entry) in entries)
        {
            var model = entry["like"] is { } like
                ? entries.GetValueOrDefault(like) ?? throw entry.Fault($"there is no \"{like}\"")
                : entry;
            if (Assets.Find<Sprite>(Theme.Folder + name) is { } sprite)
                listed[sprite] = new(model.Pair("size", IconSize), model.Sides("border"), model.Sides("bleed"));
        }
        return listed;
    }
}
