using System.Globalization;
using System.Xml.Linq;
using Engine.Resources;
using Engine.Scene;

namespace Engine.Animation;

/// <summary>The small language that rigs, clips, effects and timelines share.</summary>
static class AnimationXml
{
    public static float Number(string text) => float.Parse(text, CultureInfo.InvariantCulture);

    public static Vector2 Pair(string text) => Pair(text, number => new(number));

    public static Vector2 Pair(string text, Func<float, Vector2> widen) =>
        text.Split(',') is [var x, var y] ? new(Number(x), Number(y)) : widen(Number(text));

    /// <summary>"left,bottom width,height".</summary>
    public static Rect Box(string text) =>
        text.Split(' ') is [var corner, var size]
            ? new(Pair(corner), Pair(size))
            : throw new FormatException($"\"{text}\" is not a box.");

    /// <summary>"-" stands for none.</summary>
    public static string? NameOrNone(string text) => text == "-" ? null : text;

    public static T Choice<T>(string text) where T : struct, Enum =>
        Enum.TryParse(text, ignoreCase: true, out T choice)
            ? choice
            : throw new FormatException($"\"{text}\" is not a valid {typeof(T).Name}.");

    /// <summary>The top elements of all XML files in a content folder, in the order of the file names.</summary>
    public static IEnumerable<XElement> ElementsIn(string folder) =>
        Directory.GetFiles(ContentFolder.PathOf(folder), "*.xml")
            .Order(StringComparer.Ordinal)
            .SelectMany(file => XmlFile.Load(file).Root!.Elements());

    extension(XElement element)
    {
        public string? Word(string name) => element.Attribute(name)?.Value;

        public string Required(string name) =>
            element.Word(name) ?? throw new ContentException(element, $"<{element.Name}> needs \"{name}\".");

        /// <summary>What cannot be read is reported with its file and line.</summary>
        public T Read<T>(string name, Func<string, T> parse, T otherwise)
        {
            try
            {
                return element.Word(name) is { } text ? parse(text) : otherwise;
            }
            catch (FormatException e)
            {
                throw new ContentException(element, $"{name}: {e.Message}", e);
            }
        }

        public float Read(string name, float otherwise) => element.Read(name, Number, otherwise);

        public bool Read(string name, bool otherwise) => element.Read(name, SettingValues.Switch, otherwise);
    }
}
