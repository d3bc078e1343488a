using System.Reflection;

namespace Engine.Scene;

/// <summary>A public field or property of a behaviour that can be written.</summary>
sealed record Setting(string Name, Type Type, bool IsCopied, Func<object?, object?> Get, Action<object?, object?> Set)
{
    static readonly Dictionary<Type, Setting[]> byType = [];

    public static Setting[] Of(Type behaviour) =>
        byType.TryGetValue(behaviour, out var known) ? known : byType[behaviour] = [.. Discover(behaviour)];

    static IEnumerable<Setting> Discover(Type type)
    {
        const BindingFlags Visible = BindingFlags.Instance | BindingFlags.Public;
        foreach (var member in type.GetFields(Visible))
            if (!member.IsInitOnly) yield return From(member, member.FieldType, member.GetValue, member.SetValue);
        foreach (var member in type.GetProperties(Visible))
            if (member is { CanRead: true, SetMethod.IsPublic: true } && member.GetIndexParameters() is [])
                yield return From(member, member.PropertyType, member.GetValue, member.SetValue);
    }

    // A listener belongs to whoever subscribed to the original, so delegates stay behind.
    static Setting From(MemberInfo member, Type type, Func<object?, object?> get, Action<object?, object?> set)
    {
        bool staysBehind = Attribute.IsDefined(member, typeof(NotCopiedAttribute)) || type.IsSubclassOf(typeof(Delegate));
        return new(member.Name, type, IsCopied: !staysBehind, get, set);
    }
}
