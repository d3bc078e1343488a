using System.Xml.Linq;
using Engine.Scene;

namespace Engine.Animation;

/// <summary>Reads one effect. Kinds and used effects are written out, so that playing it looks nothing up.</summary>
sealed class EffectReader(Effects library)
{
    const int DeepestUse = 5;

    /// <summary>What the &lt;use&gt; lines above a line do to it.</summary>
    readonly record struct Setting(float Scale, float Late, EffectColors? Colors, int Depth);

    readonly List<EffectLine> lines = [];

    /// <summary>Every effect knows the width and height of whoever it follows.</summary>
    readonly List<EffectValue> values = [new(PlayingEffect.SizeValue, new(64, 112, 0, 0), Least: 1)];

    public Effect Read(XElement source)
    {
        Include(source, new(1, 0, ColorsOf(source) ?? library.Colors.GetValueOrDefault("plain"), 0));
        return new() { Name = source.Required("name"), Lines = [.. lines], Values = [.. values] };
    }

    void Include(XElement effect, Setting setting)
    {
        if (setting.Depth > DeepestUse) throw new ContentException(effect, "The effect uses itself.");
        foreach (var element in effect.Elements())
        {
            if (element.Name == "value") AddValue(element);
            else if (element.Name == "use") Use(element, setting);
            else AddLine(element, setting, isOffspring: false);
        }
    }

    void Use(XElement use, Setting outer) => Include(
        Named(library.Sources, use, "effect") ?? throw new ContentException(use, "<use> needs \"effect\"."),
        new(outer.Scale * use.Read("scale", 1), outer.Late + use.Read("at", 0), ColorsOf(use) ?? outer.Colors, outer.Depth + 1));

    void AddValue(XElement element)
    {
        string name = element.Required("name");
        if (values.Exists(value => value.Name == name)) return;
        var start = element.Read("is", ParseValue, Vector4.One);
        var range = element.Read("range", ParseAmount, new(float.MinValue, float.MaxValue));
        values.Add(new(name, start, range.From, range.To));
    }

    EffectLine AddLine(XElement element, Setting setting, bool isOffspring)
    {
        if (!Enum.TryParse(element.Name.LocalName, ignoreCase: true, out LineKind kind))
            throw new ContentException(element, $"<{element.Name}> is not a line of an effect.");

        var words = new LineWords(element, library);
        var line = new EffectLine
        {
            Kind = kind,
            Index = lines.Count,
            IsOffspring = isOffspring,
            Scale = setting.Scale,
            Colors = words.Read("colors", name => Entry(library.Colors, name), setting.Colors)
                ?? throw new ContentException(element, "The line has no colours."),
            Grow = words.Read("grow", Keys.Parse, Keys.Parse(kind is LineKind.Beam or LineKind.Light ? "0:1 1:0" : "0:1")),
            Fade = words.Read("fade", Keys.Parse, Keys.Parse("0:1")),
        };
        lines.Add(line);
        ReadBirth(line, words, setting.Late);
        ReadWay(line, words);
        ReadLook(line, words);
        words.RefuseUnread();

        var offspring = element.Elements().ToLookup(child => child.Word("when") == "hit");
        line.AtEnd = [.. offspring[false].Select(child => AddLine(child, setting with { Late = 0 }, isOffspring: true))];
        line.AtHit = [.. offspring[true].Select(child => AddLine(child, setting with { Late = 0 }, isOffspring: true))];
        return line;
    }

    void ReadBirth(EffectLine line, LineWords words, float late)
    {
        line.StartsAtStop = words.Is("at", "stop");
        line.Start = line.StartsAtStop ? 0 : late + words.Number("at");
        line.Duration = words.NumberIfAny("for");
        line.Step = words.NumberIfAny("step");
        line.Every = words.Number("every");
        line.Count = words.Read("count", ParseAmount, 8);
        line.Rate = words.Read("rate", ParseAmount, 10);
        line.Place = words.Read("place", ParseAmounts, (0, 0));
        line.Area = words.Read("area", text => AnimationXml.Choice<Area>(text.Split(' ')[0]), Area.Point);
        line.AreaSize = words.Read("area", text => text.Split(' ') is [_, var size] ? ParseAmounts(size) : default, default);
        line.Quality = (int)words.Number("quality");
        line.Life = words.Read("life", ParseAmount, line.HasPieces ? 0.4f : 0.2f);
        line.Stays = words.Is("stay", "yes");
        line.Follows = words.Read("follow", SettingValues.Switch, line.Kind == LineKind.One);
    }

    void ReadWay(EffectLine line, LineWords words)
    {
        line.Speed = words.Read("speed", ParseAmount, 0);
        line.Heading = words.Read("angle", ParseHeading, Heading.Angle);
        if (line.Heading == Heading.Angle) line.Angle = words.Read("angle", ParseAmount, 0);
        line.Gravity = words.Number("gravity");
        line.Drag = words.Number("drag");
        line.Wind = words.Number("wind");
        line.Sway = words.Read("sway", AnimationXml.Pair, default);
        line.Orbit = words.Read("orbit", ParseAmount, 0);
        line.Reach = words.Read("reach", Keys.Parse, null);
        line.Flat = words.NumberIfAny("flat");
        line.OnHit = words.Read("hits", text => AnimationXml.Choice<OnHit>(text.Split(' ')[0]), OnHit.No);
        line.Bounce = words.Read("hits", text => text.Split(' ') is [_, var kept] ? AnimationXml.Number(kept) : 0.4f, 0);
    }

    void ReadLook(EffectLine line, LineWords words)
    {
        line.Picture = words.Read("picture", name => Entry(library.Pictures, name), library.Pictures.GetValueOrDefault("dot"));
        line.Size = words.Read("size", ParseAmount, line.Kind == LineKind.Light ? 120 : 12);
        line.Tint = words.Read("tint", text => text[0] == '#' ? Color.Parse(text) : Color.White, Color.White);
        line.TintValue = words.Read<int?>("tint", text => text[0] == '#' ? null : IndexOfValue(text), null);
        line.Turn = words.Read("turn", ParseAmount, 0);
        line.Spin = words.Read("spin", ParseAmount, 0);
        line.Pulse = words.Read("pulse", AnimationXml.Pair, default);
        line.Flip = words.Read("flip", AnimationXml.Choice<Flip>, Flip.No);
        line.Stretch = words.Number("stretch");
        line.Tail = words.Number("tail");
        line.Glow = words.Number("glow");
        line.Width = words.NumberIfAny("width") ?? 6;
        line.FacesWay = words.Is("face", "way");
        line.Adds = words.Is("blend", "add");
        line.IsBehind = words.Is("behind", "yes");
        line.Melts = words.Is("melt", "yes");
        line.IsUpright = words.Is("upright", "yes");
    }

    static Vector4 ParseValue(string text) =>
        text[0] == '#' ? Color.Parse(text).ToVector() : new(AnimationXml.Pair(text), 0, 0);

    static Heading ParseHeading(string text) => text switch
    {
        "out" => Heading.Out,
        "in" => Heading.In,
        _ => Heading.Angle,
    };

    (Amount, Amount) ParseAmounts(string text) =>
        text.Split(',') is [var x, var y] ? (ParseAmount(x), ParseAmount(y)) : (ParseAmount(text), 0);

    Amount ParseAmount(string text)
    {
        if (char.IsLetter(text[0])) text = "1*" + text;
        var factors = text.Split('*');
        var ends = factors[0].Split('~');
        var amount = new Amount(AnimationXml.Number(ends[0]), AnimationXml.Number(ends[^1]));
        if (factors is not [_, var value]) return amount;
        int axis = value.EndsWith(".y") ? 1 : 0;
        return amount with { Value = IndexOfValue(value.Split('.')[0]), Axis = axis };
    }

    int IndexOfValue(string name)
    {
        int index = values.FindIndex(value => value.Name == name);
        return index >= 0 ? index : throw new FormatException($"There is no value \"{name}\".");
    }

    EffectColors? ColorsOf(XElement element) => Named(library.Colors, element, "colors");

    static T? Named<T>(Dictionary<string, T> entries, XElement element, string word) where T : class =>
        element.Read(word, name => Entry(entries, name), null);

    static T Entry<T>(Dictionary<string, T> entries, string name) =>
        entries.TryGetValue(name, out var entry) ? entry : throw new FormatException($"There is no \"{name}\".");

    /// <summary>The words of a line and of the kinds behind it; the nearest one that has a word decides it.</summary>
    sealed class LineWords
    {
        readonly Dictionary<string, XElement> speakers = [];
        readonly HashSet<string> asked = ["name", "kind", "when"];

        public LineWords(XElement line, Effects library)
        {
            for (XElement? speaker = line; speaker is not null; speaker = Named(library.Kinds, speaker, "kind"))
                foreach (var attribute in speaker.Attributes()) speakers.TryAdd(attribute.Name.LocalName, speaker);
        }

        public T Read<T>(string word, Func<string, T> parse, T otherwise)
        {
            asked.Add(word);
            return speakers.TryGetValue(word, out var speaker) ? speaker.Read(word, parse, otherwise) : otherwise;
        }

        public float Number(string word) => Read(word, AnimationXml.Number, 0);

        public float? NumberIfAny(string word) => Read<float?>(word, text => AnimationXml.Number(text), null);

        public bool Is(string word, string value) => Read(word, text => text == value, false);

        public void RefuseUnread()
        {
            foreach (var (word, speaker) in speakers)
                if (!asked.Contains(word)) throw new ContentException(speaker, $"\"{word}\" is not a word of a line.");
        }
    }
}
