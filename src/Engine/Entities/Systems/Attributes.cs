namespace Engine.Entities;

/// <summary>A group runs its first members, then the middle ones, then the last; constraints order each of the three.</summary>
public enum Place { First = -1, Middle, Last }

[AttributeUsage(AttributeTargets.Class)]
public abstract class InAttribute(Type group, Place place) : Attribute
{
    public Type Group => group;
    public Place Place => place;
}

public sealed class InAttribute<TGroup>(Place place = Place.Middle) : InAttribute(typeof(TGroup), place)
    where TGroup : SystemGroup;

/// <summary>
/// Across groups it orders the ancestors that are siblings; across phases, or for an absent system, it says nothing.
/// </summary>
[AttributeUsage(AttributeTargets.Class, AllowMultiple = true)]
public abstract class OrderAttribute(Type other, bool comesFirst) : Attribute
{
    public Type Other => other;
    public bool ComesFirst => comesFirst;
}

public sealed class BeforeAttribute<T>() : OrderAttribute(typeof(T), comesFirst: true) where T : EntitySystem;

public sealed class AfterAttribute<T>() : OrderAttribute(typeof(T), comesFirst: false) where T : EntitySystem;

/// <summary>On a <see cref="Query"/> field: its system runs only while this query, or another of its gates, matches.</summary>
[AttributeUsage(AttributeTargets.Field)]
public sealed class GateAttribute : Attribute;
