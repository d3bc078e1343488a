using Engine.Entities;
using Engine.Hosting;
using Thornveil;
using ThornveilBuffComponent;
using ThornveilBuffSystem;
using ThornveilCreatureComponent;
using ThornveilUnitComponent;

namespace Benchmarks;

/// <summary>Frames in which only the buff group runs, over the ground and the tables of the units' benchmark.</summary>
sealed class BuffsBench() : BenchGroup("buffs")
{
    const int Units = 300;

    static readonly BuffId[] Running = [BuffId.HP_Regen, BuffId.Poisoned, BuffId.SpeedAdd];

    public override void Run(Report report)
    {
        using var app = new ScratchApp();
        App.Quitting += () => MainManager.Instance?.Dispose();
        var physics = report.Reference("the frame of 550 units", new UnitsBench().MeasureOneCrowd(UnitsBench.BuildWorld()));
        using var idleWorld = new World(IdleSystems.Types);
        var idle = report.Reference("a frame of 380 idle systems", Timing.Of(() => idleWorld.Update()));

        using var world = new World(World.SystemsOf(typeof(BuffId).Assembly).Where(IsOfBuffs));
        report.Add("a frame without units", Timing.Of(() => world.Update()), idle, Budget.TimesTheReference(2));

        Entity[] units = [.. Enumerable.Range(0, Units).Select(n => CreateUnit(world.Entities, column: 300 + n))];
        report.Add("300 units without buffs, taking on the air's temperature", Timing.Of(() => world.Update()), idle,
            Budget.TimesTheReference(2));

        // One after the other, so that every frame has its share of ticks.
        foreach (var unit in units)
        {
            foreach (var buff in Running)
                world.GetSystem<BuffCreateSystem>().AddBuffToUnit(unit, (uint)buff, level: 1, timer: 1e5f);
            world.Update();
        }
        report.Add("300 units with three buffs each", Timing.Of(() => world.Update(), TakeHits), physics,
            Budget.TimesTheReference(1).WithoutAllocation);

        void TakeHits()
        {
            foreach (var unit in units) world.Entities.GetList<UnitBeAttackBufferData>(unit).Clear();
        }
    }

    static bool IsOfBuffs(Type system) => system.Namespace == nameof(ThornveilBuffSystem);

    static Entity CreateUnit(EntityManager entities, int column)
    {
        var unit = entities.Create(new Position(new(column, 390, 0)));
        entities.Add(unit, new CreatureInfomationComponent(hp: 50, hpMax: 100, def: 0, atk: 0));
        entities.Add(unit, new UnitMoveSpeedFactorCpt(1));
        entities.Add(unit, new TemperatureResistComponent(resistHeat: 60, resistCold: -30));
        entities.Add<TemperatureComponent>(unit);
        entities.EnsureList<UnitBeAttackBufferData>(unit);
        return unit;
    }
}
