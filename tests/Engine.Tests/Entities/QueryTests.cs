using Engine.Entities;

namespace Engine.Tests.Entities;

public class QueryTests
{
    readonly EntityManager entities = new();

    [Fact]
    public void AgreesWithAskingEveryEntityAfterRandomChanges()
    {
        var cells = entities.CreateRange(300_000);
        entities.AddToAll(cells.Slice(4_000, 9_000), new Health(1));
        List<Entity> all =
            [.. Enumerable.Range(0, 200).Select(_ => entities.Create()),
                .. Enumerable.Range(0, cells.Count).Select(i => cells[i])];
        (Query Query, Func<Entity, bool> Rule)[] cases =
        [
            (entities.Query().All<Health>(), e => Has<Health>(e) && !Has<Disabled>(e)),
            (entities.Query().All<Health, Burning>().None<Wet>(),
                e => Has<Health>(e) && Has<Burning>(e) && !Has<Wet>(e) && !Has<Disabled>(e)),
            (entities.Query().Any<Burning, Wet>().WithDisabled(), e => Has<Burning>(e) || Has<Wet>(e)),
            (entities.Query().All<Disabled>().Any<Health, Wet>(), e => Has<Disabled>(e) && (Has<Health>(e) || Has<Wet>(e))),
        ];

        var random = new XorShift32(7);
        foreach (int reach in (int[])[1, 300, 6_000, all.Count])
        {
            for (int i = 0; i < 2_000; i++) ChangeOne(all[random.NextInt(reach)], random.NextInt(4), random.NextInt(3) > 0);

            foreach (var (query, rule) in cases)
            {
                var expected = all.FindAll(entity => rule(entity));
                Assert.Equal(expected, query.ToList());
                Assert.Equal(expected.Select(entity => entity.Index), IndexesOfRuns(query));
                Assert.Equal((expected.Count, expected.Count == 0), (query.Count, query.IsEmpty));
            }
        }
    }

    [Fact]
    public void ChangingTheSetUnderARunningQueryThrowsButASnapshotBearsIt()
    {
        var (first, second, third) =
            (entities.Create<Burning>(default), entities.Create<Burning>(default), entities.Create<Burning>(default));
        var burning = entities.Query().All<Burning>();

        var visited = new List<Entity>();
        foreach (var entity in burning.Snapshot())
        {
            visited.Add(entity);
            entities.Destroy(second);
        }
        Assert.Equal([first, third], visited);

        Assert.Throws<InvalidOperationException>(() =>
        {
            foreach (var entity in burning) entities.Remove<Burning>(entity);
        });
    }

    bool Has<T>(Entity entity) where T : struct, IComponent => entities.Has<T>(entity);

    void ChangeOne(Entity entity, int component, bool present)
    {
        Action<Entity, bool>[] marks =
            [entities.Mark<Health>, entities.Mark<Burning>, entities.Mark<Wet>, entities.Mark<Disabled>];
        marks[component](entity, present);
    }

    static List<int> IndexesOfRuns(Query query)
    {
        var indexes = new List<int>();
        foreach (var run in query.Runs()) indexes.AddRange(Enumerable.Range(run.First, run.Count));
        return indexes;
    }
}
