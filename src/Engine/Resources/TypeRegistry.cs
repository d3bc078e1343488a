using System.Reflection;

namespace Engine.Resources;

/// <summary>
/// The one place where a class name written in content or sent in a command becomes a class. Only classes of
/// registered assemblies are known, and only as the kind that the caller expects.
/// </summary>
public static class TypeRegistry
{
    static readonly HashSet<Assembly> assemblies = [];
    static readonly Dictionary<string, List<Type>> byName = [];

    static TypeRegistry() => Register(typeof(TypeRegistry).Assembly);

    public static void Register(Assembly assembly)
    {
        if (!assemblies.Add(assembly)) return;
        foreach (var type in assembly.GetTypes().Where(IsConcrete))
        {
            if (!byName.TryGetValue(type.Name, out var namesakes)) byName[type.Name] = namesakes = [];
            namesakes.Add(type);
        }
    }

    /// <summary>The class with this bare name that is a <typeparamref name="TKind"/>, or null.</summary>
    public static Type? Find<TKind>(string name) => byName.GetValueOrDefault(name)?.Find(typeof(TKind).IsAssignableFrom);

    /// <summary>Every concrete <typeparamref name="TKind"/> of an assembly, ordered by full name.</summary>
    public static IEnumerable<Type> AllOf<TKind>(Assembly assembly) =>
        assembly.GetTypes()
            .Where(type => IsConcrete(type) && typeof(TKind).IsAssignableFrom(type))
            .OrderBy(type => type.FullName, StringComparer.Ordinal);

    public static TKind Create<TKind>(Type type) => (TKind)Activator.CreateInstance(type, nonPublic: true)!;

    /// <summary>One new object of every concrete <typeparamref name="TKind"/> of an assembly.</summary>
    public static List<TKind> CreateAll<TKind>(Assembly assembly) => [.. AllOf<TKind>(assembly).Select(Create<TKind>)];

    static bool IsConcrete(Type type) => type is { IsClass: true, IsAbstract: false, ContainsGenericParameters: false };
}
