using System.Xml.Linq;

namespace Engine.Animation;

/// <summary>A set of rigs by name. Each is read, with its clips, when it is first asked for.</summary>
public sealed class Rigs(IEnumerable<XElement> rigElements, IEnumerable<XElement> clipElements)
{
    internal const string Folder = "figures";

    readonly Dictionary<string, XElement> sources = rigElements.ToDictionary(rig => rig.Required("name"));
    readonly ILookup<string, XElement> clipsByOwner =
        clipElements.ToLookup(clip => clip.Word("for") ?? clip.Parent!.Required("for"));
    readonly Dictionary<string, Rig?> read = [];

    /// <summary>Those of the content folder.</summary>
    public static Rigs Content => field ??=
        new(AnimationXml.ElementsIn($"{Folder}/rigs"), AnimationXml.ElementsIn($"{Folder}/clips"));

    public IEnumerable<Rig> All => sources.Keys.Select(name => this[name]);

    public Rig this[string name] => Find(name) ?? throw new KeyNotFoundException($"There is no rig \"{name}\".");

    public Rig? Find(string name)
    {
        if (!sources.TryGetValue(name, out var source)) return null;
        if (read.TryGetValue(name, out var known)) return known ?? throw new ContentException(source, $"{name} cannot be read.");

        // The empty entry breaks a cycle of families.
        read[name] = null;
        var family = source.Word("from") is { } from
            ? Find(from) ?? throw new ContentException(source, $"There is no rig \"{from}\".")
            : null;
        var rig = RigReader.Read(source, family);
        rig.Clips = new ClipReader(rig, ClipsOf(rig)).ReadAll();
        return read[name] = rig;
    }

    IEnumerable<XElement> ClipsOf(Rig? rig) => rig is null ? [] : ClipsOf(rig.Family).Concat(clipsByOwner[rig.Name]);
}
