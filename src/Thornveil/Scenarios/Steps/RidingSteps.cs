using ThornveilCreatureComponent;
using ThornveilPlayerComponent;
using ThornveilUnitComponent;

namespace Thornveil.Scenarios;

sealed class FindCreatureStep() : Step("find NAME creature KIND", "give the name to the one of that kind nearest to the player")
{
    public override void Play(Words words, ScenarioPlayer player)
    {
        var entities = Actors.Entities;
        string name = words.Text();
        int kind = words.After("creature").Int();
        var here = entities.UnitBox(Actors.Find("player")).Center;
        var found = entities.Query().All<CreatureUnitComponent>().ToList()
            .Where(creature => entities.Get<UnitKindComponent>(creature).kind == kind)
            .OrderBy(creature => Vector2.Distance(entities.UnitBox(creature).Center, here))
            .FirstOrDefault();
        if (found.IsNone) throw new StepFailure("the world has none");
        Actors.Name(name, entities.Get<UnitIDComponent>(found).id);
    }
}

sealed class RidingReadings : IReadings
{
    public IEnumerable<Reading> All =>
    [
        new("player.mount", "the kind that he rides; -1 on foot", _ => Riding.MountOf(Actors.Find("player"))?.mountKind ?? -1),
        new("player.fly-energy", "of the flying alpaca under him",
            _ => Actors.Entities.GetOrDefault<FlyingAlpacaRideStateCpt>(Actors.Find("player")).flyEnergy),
        new("unit saddle NAME", "the item on its back, or 0",
            words => Actors.Entities.GetOrDefault<MountableCreatureComponent>(words.Unit()).saddleId),
        new("unit stabled NAME", "yes in a stable", words => Actors.Entities.Has<PrisonedInContainerComponent>(words.Unit())),
    ];
}
