using System.Xml.Linq;

namespace Engine.Animation;

/// <summary>
/// A set of effects by name, with the pictures, colours and kinds they share. Each is read when first asked for.
/// </summary>
public sealed class Effects
{
    internal const string Folder = "effects";

    readonly Dictionary<string, Effect> read = [];

    public Effects(IEnumerable<XElement> elements)
    {
        foreach (var element in elements)
        {
            string name = element.Required("name");
            bool isNew = element.Name.LocalName switch
            {
                "picture" => Pictures.TryAdd(name, ReadPicture(name, element)),
                "colors" => Colors.TryAdd(name, ReadColors(element)),
                "kind" => Kinds.TryAdd(name, element),
                "effect" => Sources.TryAdd(name, element),
                _ => throw new ContentException(element, $"<{element.Name}> has no meaning here."),
            };
            if (!isNew) throw new ContentException(element, $"\"{name}\" is there twice.");
        }
    }

    /// <summary>Those of the content folder.</summary>
    public static Effects Content => field ??= new(AnimationXml.ElementsIn(Folder));

    public IEnumerable<Effect> All => Sources.Keys.Select(name => this[name]);

    internal Dictionary<string, EffectPicture> Pictures { get; } = [];
    internal Dictionary<string, EffectColors> Colors { get; } = [];
    internal Dictionary<string, XElement> Kinds { get; } = [];
    internal Dictionary<string, XElement> Sources { get; } = [];

    public Effect this[string name] => Find(name) ?? throw new KeyNotFoundException($"There is no effect \"{name}\".");

    public Effect? Find(string name) =>
        read.GetValueOrDefault(name)
            ?? (Sources.TryGetValue(name, out var source) ? read[name] = new EffectReader(this).Read(source) : null);

    static EffectPicture ReadPicture(string name, XElement element) =>
        new(name, (int)element.Read("box", 64), (int)element.Read("frames", 1),
            (int)element.Read("variants", 1), element.Read("loop", 0));

    static EffectColors ReadColors(XElement element)
    {
        var middle = Tone("base", Color.White);
        var light = Tone("light", middle);
        return new(Tone("edge", middle), middle, light, Tone("core", light), Tone("glow", light), element.Read("lit", false));

        Color Tone(string name, Color otherwise) => element.Read(name, Color.Parse, otherwise);
    }
}
