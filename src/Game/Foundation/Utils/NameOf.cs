namespace Vesk.Utils;

/// <summary>The runtime forgets the names of types and members at each full collection, so they are kept here.</summary>
public static class NameOf
{
    public static string Type<T>() => OfType<T>.Name;

    /// <summary>Empty for a number that is no member.</summary>
    public static string Member<T>(T value) where T : struct, Enum => OfMembers<T>.Names.GetValueOrDefault(value, "");

    static class OfType<T>
    {
        public static readonly string Name = typeof(T).Name;
    }

    static class OfMembers<T> where T : struct, Enum
    {
        [Cache]
        public static readonly Dictionary<T, string> Names =
            Enum.GetValues<T>().ToDictionary(value => value, value => $"{value}");
    }
}
