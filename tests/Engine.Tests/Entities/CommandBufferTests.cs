using Engine.Entities;

namespace Engine.Tests.Entities;

public class CommandBufferTests
{
    readonly World world = new();

    EntityManager Entities => world.Entities;

    CommandBuffer NextFrame() => world.GetSystem<NextFrameCommands>().CreateBuffer();

    [Fact]
    public void BuffersPlayInCreationOrderAndCommandsAsRecorded()
    {
        var entity = Entities.Create();
        var earlier = NextFrame();
        var later = NextFrame();
        later.Append(entity, new Hit(3));
        earlier.Append(entity, new Hit(1));
        earlier.Append(entity, new Hit(2));

        world.Update();
        world.Update();

        Assert.Equal([1, 2, 3], Entities.GetList<Hit>(entity).Select(hit => hit.Damage));
    }

    [Fact]
    public void ValuesThatWaitInSeveralBuffersDoNotMixAndTheirSlotsAreUsedAgain()
    {
        var (patient, busy) = (Entities.Create(), Entities.Create());
        var (late, often) = (new CommandBuffer(Entities), new CommandBuffer(Entities));
        var gone = Entities.Create();
        Entities.Destroy(gone);
        late.Add(patient, new Health(-1));
        Round(0);

        long before = GC.GetAllocatedBytesForCurrentThread();
        for (int round = 1; round <= 1000; round++) Round(round);
        Assert.Equal(before, GC.GetAllocatedBytesForCurrentThread());

        late.PlayBack();
        Assert.Equal((-1, 1000), (Entities.Get<Health>(patient).Value, Entities.Get<Health>(busy).Value));

        void Round(int health)
        {
            often.Add(busy, new Health(health));
            often.Add(gone, new Health(7));
            often.PlayBack();
        }
    }

    [Fact]
    public void ACreatedEntityCanBeNamedAtOnceAndShowsAtPlayback()
    {
        var commands = NextFrame();
        var arrow = commands.Instantiate(Entities.Create(new Label("arrow")));
        var sound = commands.Create(new Aim(arrow));
        Assert.True(Entities.Query().All<Aim>().IsEmpty);

        world.Update();

        Assert.Equal("arrow", Entities.Get<Label>(Entities.Get<Aim>(sound).Target).Text);
    }

    [Fact]
    public void EachOperationHasItsOwnManner()
    {
        var full = Entities.Create(new Health(1));
        var bare = Entities.Create();
        Entities.EnsureList<Hit>(full).Add(new(1));
        var commands = NextFrame();
        commands.Add(full, new Health(2));
        commands.EnsureList<Hit>(full);
        commands.Remove<Burning>(bare);
        commands.Set(bare, new Health(3));
        commands.Append(bare, new Hit(7));
        world.Update();

        Assert.Equal(2, Entities.Get<Health>(full).Value);
        Assert.Equal([new Hit(1)], Entities.GetList<Hit>(full));
        Assert.False(Entities.Has<Health>(bare));
        Assert.Equal([new Hit(7)], Entities.GetList<Hit>(bare));
    }

    [Fact]
    public void CommandsForAnEntityThatIsGoneDoNotReachItsHeir()
    {
        var gone = Entities.Create();
        var commands = NextFrame();
        commands.Add(gone, new Health(1));
        commands.Append(gone, new Hit(1));
        commands.Destroy(gone);
        commands.Destroy(gone);
        Entities.Destroy(gone);
        var heir = Entities.Create();

        world.Update();

        Assert.Equal(gone.Index, heir.Index);
        Assert.True(Entities.Exists(heir));
        Assert.False(Entities.Has<Health>(heir) || Entities.Has<Hit>(heir));
    }
}
