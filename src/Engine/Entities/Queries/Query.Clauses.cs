namespace Engine.Entities;

// What a query asks for. Clauses add up: All<A, B>().All<C>() asks for all three.
public sealed partial class Query
{
    ComponentType[] all = [], any = [], none = [];
    bool withDisabled;

    /// <summary>The entity has every one of these.</summary>
    public Query All<A>() where A : struct, IEntityData => Include(ref all, ComponentType<A>.Value);

    public Query All<A, B>()
        where A : struct, IEntityData where B : struct, IEntityData =>
        All<A>().All<B>();

    public Query All<A, B, C>()
        where A : struct, IEntityData where B : struct, IEntityData where C : struct, IEntityData =>
        All<A, B>().All<C>();

    public Query All<A, B, C, D>()
        where A : struct, IEntityData where B : struct, IEntityData where C : struct, IEntityData where D : struct, IEntityData =>
        All<A, B, C>().All<D>();

    /// <summary>The entity has at least one of all that are named with Any.</summary>
    public Query Any<A>() where A : struct, IEntityData => Include(ref any, ComponentType<A>.Value);

    public Query Any<A, B>()
        where A : struct, IEntityData where B : struct, IEntityData =>
        Any<A>().Any<B>();

    public Query Any<A, B, C>()
        where A : struct, IEntityData where B : struct, IEntityData where C : struct, IEntityData =>
        Any<A, B>().Any<C>();

    public Query Any<A, B, C, D>()
        where A : struct, IEntityData where B : struct, IEntityData where C : struct, IEntityData where D : struct, IEntityData =>
        Any<A, B, C>().Any<D>();

    /// <summary>The entity has none of these.</summary>
    public Query None<A>() where A : struct, IEntityData => Include(ref none, ComponentType<A>.Value);

    public Query None<A, B>()
        where A : struct, IEntityData where B : struct, IEntityData =>
        None<A>().None<B>();

    public Query None<A, B, C>()
        where A : struct, IEntityData where B : struct, IEntityData where C : struct, IEntityData =>
        None<A, B>().None<C>();

    public Query None<A, B, C, D>()
        where A : struct, IEntityData where B : struct, IEntityData where C : struct, IEntityData where D : struct, IEntityData =>
        None<A, B, C>().None<D>();

    /// <summary>Finds disabled entities as well. Naming <see cref="Disabled"/> in a clause does the same.</summary>
    public Query WithDisabled()
    {
        withDisabled = true;
        matcher = null;
        return this;
    }

    Query Include(ref ComponentType[] clause, ComponentType type)
    {
        clause = [.. clause, type];
        matcher = null;
        return this;
    }

    Matcher Compile()
    {
        if (all.Length + any.Length == 0) throw new InvalidOperationException("A query must ask for something.");
        ComponentType[] hidden = withDisabled
            ? [ComponentType<Prototype>.Value]
            : [ComponentType<Prototype>.Value, ComponentType<Disabled>.Value];
        return new(BitmapsOf(all), BitmapsOf(any), BitmapsOf(none.Union(hidden.Except(all).Except(any))));
    }

    Bitmap[] BitmapsOf(IEnumerable<ComponentType> types) => [.. types.Select(type => Entities.StoreOf(type).Present)];
}
