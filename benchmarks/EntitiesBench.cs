using Engine.Entities;

namespace Benchmarks;

sealed class EntitiesBench() : BenchGroup("entities")
{
    const int Width = 2560, Cells = Width * 512, WindowWidth = 38, WindowHeight = 24, Units = 1000, RecordedCommands = 10_000;

    record struct Kind(short Value) : IComponent;
    record struct State(byte Value) : IComponent;
    record struct Wall(short Value) : IComponent;
    record struct Speed(Vector3 Value) : IComponent;
    struct Mark : IComponent;

    /// <summary>Results go here, so that the compiler cannot drop the loops.</summary>
    long sink;

    public override void Run(Report report)
    {
        var plainBuild = report.Reference("allocating and filling three arrays", Timing.Of(() => BuildArrays(), GC.Collect));
        report.Add("building 1,310,720 cells of three components", Timing.Of(() => BuildCells(new()), GC.Collect),
            plainBuild, Budget.TimesTheReference(2));

        using var world = new World(IdleSystems.Types);
        var entities = world.Entities;
        BuildCells(entities);
        var kinds = entities.Column<Kind>();
        var states = entities.Column<State>();
        var walls = entities.Column<Wall>();
        var plainLoop = report.Reference("a plain loop over the same arrays", Timing.Of(() => Sum(kinds, states, walls)));

        Add("visiting all cells through a query", VisitCells(entities), Budget.TimesTheReference(1.2));
        Add("tagging, querying and untagging 912 cells", TagWindow(entities), Budget.Microseconds(20));
        Add("moving 1,000 units beside the cells", MoveUnits(entities), Budget.Microseconds(10));
        Add("a frame of 380 idle systems", Timing.Of(() => world.Update()), Budget.Microseconds(50));
        Add("the same, all their components in use and changing", Timing.Of(() => world.Update(), IdleSystems.Stir(entities)),
            Budget.Microseconds(50));
        Add("playing back 10,000 commands", PlayBack(entities), Budget.Milliseconds(1));

        void Add(string name, Timing timing, Budget budget) => report.Add(name, timing, plainLoop, budget.WithoutAllocation);
    }

    static (short[], byte[], short[]) BuildArrays()
    {
        var kinds = new short[Cells];
        var states = new byte[Cells];
        var walls = new short[Cells];
        Array.Fill<short>(kinds, 1);
        Array.Fill<byte>(states, 2);
        Array.Fill<short>(walls, 3);
        return (kinds, states, walls);
    }

    static void BuildCells(EntityManager entities)
    {
        var cells = entities.CreateRange(Cells);
        entities.AddToAll(cells, new Kind(1));
        entities.AddToAll(cells, new State(2));
        entities.AddToAll(cells, new Wall(3));
    }

    void Sum(ReadOnlySpan<Kind> kinds, ReadOnlySpan<State> states, ReadOnlySpan<Wall> walls)
    {
        long sum = 0;
        for (int i = 0; i < kinds.Length; i++) sum += kinds[i].Value + states[i].Value + walls[i].Value;
        sink += sum;
    }

    Timing VisitCells(EntityManager entities)
    {
        var cells = entities.Query().All<Kind, State, Wall>();
        var kinds = entities.Store<Kind>();
        var states = entities.Store<State>();
        var walls = entities.Store<Wall>();
        return Timing.Of(() =>
        {
            foreach (var run in cells.Runs()) Sum(kinds[run], states[run], walls[run]);
        });
    }

    Timing TagWindow(EntityManager entities)
    {
        var marked = entities.Query().All<Mark, Kind>();
        Entity[] window =
            [.. from row in Enumerable.Range(300, WindowHeight) from column in Enumerable.Range(1200, WindowWidth)
                select entities.Range[row * Width + column]];
        return Timing.Of(() =>
        {
            foreach (var cell in window) entities.Add<Mark>(cell);
            foreach (var cell in marked) sink += cell.Index;
            foreach (var cell in window) entities.Remove<Mark>(cell);
        });
    }

    static Timing MoveUnits(EntityManager entities)
    {
        for (int i = 0; i < Units; i++) entities.Add<Position>(entities.Create(new Speed(Vector3.One)));
        var moving = entities.Query().All<Position, Speed>();
        var positions = entities.Store<Position>();
        var speeds = entities.Store<Speed>();
        return Timing.Of(() =>
        {
            foreach (var unit in moving) positions[unit].Value += speeds[unit].Value / 60;
        });
    }

    static Timing PlayBack(EntityManager entities)
    {
        var commands = new CommandBuffer(entities);
        return Timing.Of(commands.PlayBack, prepare: () =>
        {
            for (int i = 0; i < RecordedCommands / 2; i++)
            {
                commands.Add(entities.Range[i * 7], new Speed(Vector3.One));
                commands.Remove<Speed>(entities.Range[i * 7]);
            }
        });
    }
}
