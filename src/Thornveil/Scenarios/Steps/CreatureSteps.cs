using Engine.Entities;
using ThornveilCreatureComponent;
using ThornveilCreatureSystem;
using ThornveilUnitComponent;

namespace Thornveil.Scenarios;

static class CreatureWords
{
    public static Creature Creature(this Words words) =>
        World.Default!.GetSystem<CreatureScene>().Find(words.Unit()) ?? throw new StepFailure("that unit has no species");
}

sealed class WildlifeStep() : Step("wildlife YES|NO", "let creatures appear by themselves; a scenario begins without")
{
    public override void Play(Words words, ScenarioPlayer player) =>
        World.Default!.GetSystem<NatureCreateAnalysisSystem>().Enabled = words.YesOrNo();
}

sealed class EnrageStep() : Step("enrage NAME at OTHER", "make a creature mind nobody but that unit, for good")
{
    const float LastingThreat = 1_000_000;

    public override void Play(Words words, ScenarioPlayer player) =>
        words.Creature().MindOnly(words.After("at").Unit(), LastingThreat);
}

sealed class RewildStep() : Step("rewild NAME", "let a creature count as one that appeared by itself")
{
    public override void Play(Words words, ScenarioPlayer player) => words.Creature().Add<NatureCreatureComponent>();
}

sealed class CreatureReadings : IReadings
{
    static EntityManager Entities => Actors.Entities;

    static int CountOf(int kind) => World.Default!.GetSystem<CreatureScene>().All(UnitType.CREATURE + kind).Length;

    static CreatureFigure.AnimationType ClipOf(CreatureSpineComponent figure) =>
        figure.actAnima == CreatureFigure.AnimationType.None ? figure.loopAnima : figure.actAnima;

    public IEnumerable<Reading> All =>
    [
        new("wild", "how many creatures that appeared by themselves are there",
            _ => Entities.Query().All<NatureCreatureComponent>().Count),
        new("creature state NAME", "Idle, Wander, PositiveAttack, …", words => words.Creature().State.ToString()),
        new("creatures KIND [or KIND]", "how many are there, the dying included",
            words => CountOf(words.Int()) + (words.TryTake("or") ? CountOf(words.Int()) : 0)),
        new("creature clip NAME", "the one it plays once, or else its loop", words => ClipOf(words.Creature().Figure).ToString()),
    ];
}
