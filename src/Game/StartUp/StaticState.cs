using System.Reflection;
using Engine.Hosting;

namespace Thornveil;

/// <summary>Carries out every <see cref="ResetWithGameAttribute"/> of the game.</summary>
static class StaticState
{
    const BindingFlags Statics = BindingFlags.Static | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly;

    [Cache] static List<(MemberInfo Member, string? By)>? marked;

    public static void ForgetWhenTheAppStops()
    {
        App.Stopped -= Forget;
        App.Stopped += Forget;
    }

    static void Forget()
    {
        marked ??= FindMarked();

        // The methods come first, because they may still need what the others hold.
        foreach (var (member, by) in marked)
        {
            if (by is null) continue;
            var owner = member as Type ?? member.DeclaringType!;
            owner.GetMethod(by, Statics, [])!.Invoke(null, null);
        }
        foreach (var (member, by) in marked)
            if (by is null) Array.ForEach(FieldsOf(member), Reset);
    }

    static List<(MemberInfo, string?)> FindMarked() =>
    [
        .. from type in typeof(StaticState).Assembly.GetTypes().SelectMany(WithGenericBases).Distinct()
           where !type.ContainsGenericParameters
           from member in type.GetMembers(Statics).Where(member => member is not (Type or MethodBase)).Prepend(type)
           let mark = member.GetCustomAttribute<ResetWithGameAttribute>(inherit: false)
           where mark is not null
           select (member, mark.By),
    ];

    /// <summary>A generic class has statics of its own for each argument.</summary>
    static IEnumerable<Type> WithGenericBases(Type type) =>
        type.BaseType is { IsGenericType: true } parent ? [type, .. WithGenericBases(parent)] : [type];

    static FieldInfo[] FieldsOf(MemberInfo member) => member switch
    {
        Type type => [.. type.GetFields(Statics).Where(field => !field.IsLiteral && !field.IsInitOnly)],
        PropertyInfo => [member.DeclaringType!.GetField($"<{member.Name}>k__BackingField", Statics)!],
        _ => [member.DeclaringType!.GetField(member.Name, Statics)!],
    };

    static void Reset(FieldInfo field)
    {
        if (field.IsInitOnly) field.FieldType.GetMethod("Clear", [])!.Invoke(field.GetValue(null), null);
        else field.SetValue(null, null);
    }
}
