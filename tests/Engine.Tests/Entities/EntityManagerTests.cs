using Engine.Entities;

namespace Engine.Tests.Entities;

public class EntityManagerTests
{
    readonly EntityManager entities = new();

    [Fact]
    public void IndexesAreReusedLowestFirstAndOldHandlesStayDead()
    {
        var old = Enumerable.Range(0, 5).Select(i => entities.Create(new Health(i))).ToArray();
        entities.EnsureList<Hit>(old[1]).Add(new(3));
        entities.Destroy(old[3]);
        entities.Destroy(old[1]);

        var heir = entities.Create();

        Assert.Equal(old[1].Index, heir.Index);
        Assert.False(entities.Exists(old[1]) || entities.Exists(Entity.None));
        Assert.False(entities.Has<Health>(heir) || entities.Has<Hit>(heir));
        Assert.Empty(entities.EnsureList<Hit>(heir));

        entities.Add(heir, new Health(9));
        entities.Destroy(old[1]);
        Assert.False(entities.Has<Health>(old[1]) || entities.Remove<Health>(old[1]));
        Assert.Throws<InvalidOperationException>(() => entities.Add(old[1], new Health(1)));
        Assert.Equal(9, entities.Get<Health>(heir).Value);
        Assert.Equal(4, entities.Count);
    }

    [Fact]
    public void ACopyOfAGroupRefersToItselfAndDiesTogether()
    {
        var outsider = entities.Create();
        var root = entities.Create<Prototype>(default);
        var child = entities.Create<Prototype>(default);
        entities.EnsureList<LinkedEntity>(root).Replace([new(root), new(child)]);
        entities.Add(root, new Aim(child, (1, root)));
        entities.Add(child, new Aim(outsider));
        entities.EnsureList<Hit>(child).Add(new(5, root));

        var copy = entities.Instantiate(root);
        var copiedChild = entities.GetList<LinkedEntity>(copy)[1].Value;

        Assert.Equal(new Aim(copiedChild, (1, copy)), entities.Get<Aim>(copy));
        Assert.Equal(outsider, entities.Get<Aim>(copiedChild).Target);
        Assert.Equal([new Hit(5, copy)], entities.GetList<Hit>(copiedChild));
        Assert.Equal([copy, copiedChild], entities.Query().All<Aim>().ToList());

        entities.Destroy(copy);
        Assert.False(entities.Exists(copiedChild));
        Assert.Equal([new Hit(5, root)], entities.GetList<Hit>(child));
    }

    [Fact]
    public void AColumnIsTheSameMemoryAsItsComponents()
    {
        var cells = entities.CreateRange(10_000);
        entities.Add(cells[9_999], new Health(7));

        var column = entities.Column<Health>();
        entities.Add(cells[5_000], new Health(1));
        column[5_000].Value++;
        Assert.Equal((7, 2), (column[9_999].Value, entities.Get<Health>(cells[5_000]).Value));

        entities.Remove<Health>(cells[5_000]);
        Assert.Equal(0, column[5_000].Value);
        entities.Add(cells[5_001], new Health(4));
        Assert.Equal(4, column[5_001].Value);
    }

    [Fact]
    public void ANewRangeKnowsNothingOfTheOldOne()
    {
        var single = entities.Create(new Health(3));
        var old = entities.CreateRange(5_000);
        entities.AddToAll(old, new Health(1));
        entities.EnsureList<Hit>(old[7]).Add(new(1));

        entities.DestroyRange();
        var cells = entities.CreateRange(300);
        entities.AddToAll(cells.Slice(60, 10), new Health(2));

        Assert.False(entities.Exists(old[7]) || entities.Has<Hit>(cells[7]));
        Assert.Equal(20, entities.Column<Health>().Sum(health => health.Value));
        Assert.Equal([single, .. Enumerable.Range(60, 10).Select(i => cells[i])], entities.Query().All<Health>().ToList());
    }

    [Fact]
    public void ATagGoesToThoseNeighboursWhoseBitsAreSet()
    {
        var cells = entities.CreateRange(200);
        entities.AddToSome<Wet>(cells[60], 0b1011 | 1UL << 63);
        entities.AddToSome<Wet>(cells[64], 0b1);
        Assert.Equal([60, 61, 63, 64, 123], entities.Query().All<Wet>().ToList().Select(cells.OffsetOf));
    }

    [Fact]
    public void ABurstAllOverTheRangeLeavesLittleMemoryBehind()
    {
        const int Pages = 320, PageSize = 4096;
        var cells = entities.CreateRange(Pages * PageSize);
        long before = GC.GetTotalMemory(forceFullCollection: true);

        for (int page = 0; page < Pages; page++) entities.Add<Position>(cells[page * PageSize]);
        for (int page = 0; page < Pages; page++) entities.Remove<Position>(cells[page * PageSize]);

        Assert.True(GC.GetTotalMemory(forceFullCollection: true) - before < 5_000_000);
    }
}
