using System.Reflection;
using System.Reflection.Emit;
using Engine.Resources;

namespace Engine.Entities;

/// <summary>While a linked group is copied: turns every reference to a member into one to that member's copy.</summary>
sealed class CopiedEntities
{
    delegate ref Entity FieldOf<T>(ref T component);

    public readonly List<(Entity Original, Entity Copy)> Pairs = [];

    [NotPrecompiled]
    public void Apply<T>(ref T component) where T : struct
    {
        foreach (var fieldOf in EntityFields<T>.All)
        {
            ref var entity = ref fieldOf(ref component);
            entity = CopyOf(entity);
        }
    }

    Entity CopyOf(Entity entity)
    {
        foreach (var (original, copy) in Pairs)
            if (original == entity) return copy;
        return entity;
    }

    /// <summary>Found by reflection, once a type, so that no component can forget to announce a field.</summary>
    static class EntityFields<T>
    {
        public static readonly FieldOf<T>[] All = [.. PathsIn(typeof(T)).Select(Accessor)];

        static IEnumerable<FieldInfo[]> PathsIn(Type type)
        {
            if (type == typeof(Entity)) return [[]];
            if (!type.IsValueType || type.IsPrimitive) return [];
            return from member in type.GetFields(BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic)
                   from rest in PathsIn(member.FieldType)
                   select (FieldInfo[])[member, .. rest];
        }

        static FieldOf<T> Accessor(FieldInfo[] path)
        {
            var method = new DynamicMethod("FieldOf", typeof(Entity).MakeByRefType(), [typeof(T).MakeByRefType()], true);
            var code = method.GetILGenerator();
            code.Emit(OpCodes.Ldarg_0);
            foreach (var member in path) code.Emit(OpCodes.Ldflda, member);
            code.Emit(OpCodes.Ret);
            return method.CreateDelegate<FieldOf<T>>();
        }
    }
}
