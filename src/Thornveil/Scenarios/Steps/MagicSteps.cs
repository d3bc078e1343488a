using Engine.Entities;
using ThornveilCreatureComponent;
using ThornveilUnitComponent;

namespace Thornveil.Scenarios;

sealed class RemoveUnitStep() : Step("remove NAME", "end a unit without a death")
{
    public override void Play(Words words, ScenarioPlayer player)
    {
        Actors.Entities.Add<UnitDestroyComponent>(words.Unit());
        player.Frames(2);
    }
}

sealed class SweepStep() : Step("sweep up", "end every pile, and every creature but the guardian")
{
    public override void Play(Words words, ScenarioPlayer player)
    {
        var litter = Actors.Entities.Query().Any<ItemUnitComponent, CreatureUnitComponent>().None<FortressGuardianComponent>();
        foreach (var unit in litter.Snapshot()) Actors.Entities.Add<UnitDestroyComponent>(unit);
        player.Frames(2);
    }
}

sealed class MagicReadings : IReadings
{
    static EntityManager Entities => Actors.Entities;
    static List<Entity> Summons => Entities.Query().All<UnitOwnerComponent>().ToList();

    public IEnumerable<Reading> All =>
    [
        new("statues", "how many stand in the world", _ => Entities.Store<PetrifiedStatueComponent>().Count),
        new("summons", "how many creatures have an owner", _ => Summons.Count),
        new("summons.farthest", "how far from the player the farthest of them is", _ => Summons.Max(DistanceToPlayer)),
    ];

    static float DistanceToPlayer(Entity unit) =>
        Vector2.Distance(Entities.Get<Position>(unit).XY, Entities.Get<Position>(Actors.Find("player")).XY);
}
