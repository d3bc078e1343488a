using System.Xml.Linq;

namespace Engine.Animation;

/// <summary>Reads the clips of one rig from all that its families and the rig itself say, the oldest family first.</summary>
sealed class ClipReader(Rig rig, IEnumerable<XElement> sources)
{
    const float UsualFade = 0.12f;

    static readonly (string Word, Channel Channel, Func<float, Vector2> Widen)[] Channels =
    [
        ("turn", Channel.Turn, degrees => new(degrees, 0)),
        ("move", Channel.Move, up => new(0, up)),
        ("size", Channel.Size, height => new(1 / height, height)),
    ];

    readonly ILookup<string, XElement> versions = sources.ToLookup(clip => clip.Required("name"));

    public Dictionary<string, Clip> ReadAll() => versions.ToDictionary(clip => clip.Key, clip => Read(clip.Last()));

    Clip Read(XElement source)
    {
        var model = source.Word("from") is { } from ? Read(ModelOf(source, from)) : null;
        float speed = source.Read("speed", 1), amount = source.Read("amount", 1);
        float length = source.Read("length", model?.Length / Math.Abs(speed) ?? 1);
        float? loopStart = source.Read("loop", ParseLoop, model?.LoopStart / Math.Abs(speed));
        float cycle = loopStart == 0 ? length : 0;
        var timing = new Retiming(speed, speed < 0 ? length : 0);

        List<BoneKeys> bones = [.. model?.Bones.Select(keys => keys.Changed(timing, amount, cycle)) ?? []];
        foreach (var bone in source.Elements("bone")) PutBone(bone, bones, bone.Read("add", source.Read("add", false)), cycle);

        List<SlotKeys> slots = [.. model?.Slots.Select(keys => keys.Retimed(timing, cycle)) ?? []];
        foreach (var slot in source.Elements("slot")) PutSlot(slot, slots, cycle);

        var events = source.Elements("event").Any()
            ? source.Elements("event").Select(ReadEvent)
            : model?.Events.Select(inherited => inherited with { Time = timing.Of(inherited.Time) }) ?? [];

        return new()
        {
            Name = source.Required("name"),
            Length = length > (loopStart ?? 0)
                ? length
                : throw new ContentException(source, "The clip ends before it can begin."),
            LoopStart = loopStart,
            Fade = source.Read("fade", model?.Fade ?? UsualFade),
            Track = (int)source.Read("track", model?.Track ?? 0),
            OnFloor = source.Read("floor", model?.OnFloor ?? false),
            Stride = source.Read("stride", model?.Stride * amount ?? 0),
            Events = [.. events.OrderBy(clipEvent => clipEvent.Time)],
            Bones = [.. bones],
            Slots = [.. slots],
        };
    }

    /// <summary>From its own name: what the family says. From another: what this species makes of it.</summary>
    XElement ModelOf(XElement source, string from) =>
        versions[from].TakeWhile(version => version != source).LastOrDefault()
        ?? throw new ContentException(source, $"{rig.Name} has no clip \"{from}\" to start from.");

    void PutBone(XElement element, List<BoneKeys> all, bool adds, float cycle)
    {
        // A family's clip may move parts that this species lacks.
        int bone = rig.IndexOfBone(element.Required("name"));
        if (bone == Bone.None) return;

        if (element.Word("like") is { } like)
        {
            var later = new Retiming(1, element.Read("late", 0));
            foreach (var keys in all.FindAll(keys => rig.Bones[keys.Bone].Name == like))
                Put(keys.Changed(later, element.Read("amount", 1), cycle) with { Bone = bone, Adds = adds });
        }
        foreach (var (word, channel, widen) in Channels)
            if (element.Read(word, text => Keys.Parse(text, cycle, widen), null) is { } keys) Put(new(bone, channel, keys, adds));

        void Put(BoneKeys keys)
        {
            all.RemoveAll(old => old.Bone == bone && old.Channel == keys.Channel);
            all.Add(keys);
        }
    }

    void PutSlot(XElement element, List<SlotKeys> all, float cycle)
    {
        int slot = rig.IndexOfSlot(element.Required("name"));
        if (slot < 0) return;
        all.RemoveAll(old => old.Slot == slot);
        all.Add(new(
            slot,
            element.Read("show", text => Steps<string?>.Parse(text, AnimationXml.NameOrNone), null),
            element.Read("alpha", text => Keys.Parse(text, cycle, alpha => new(alpha)), null),
            element.Read("tint", text => Steps<Color>.Parse(text, Color.Parse), null),
            element.Read("above", text => Steps<int>.Parse(text, rig.IndexOfSlot), null)));
    }

    static ClipEvent ReadEvent(XElement element) =>
        new(element.Read("at", 0), element.Required("name"), (int)element.Read("number", 0), element.Word("text") ?? "");

    static float? ParseLoop(string text) => text switch { "yes" => 0, "no" => null, _ => AnimationXml.Number(text) };
}
