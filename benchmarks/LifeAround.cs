using Engine.Entities;
using Thornveil;
using ThornveilCreatureComponent;
using ThornveilCreatureSystem;
using ThornveilPlayerComponent;
using ThornveilUnitComponent;

namespace Benchmarks;

/// <summary>What a player who stands still sees and feels of the creatures: who moves near him, and who hurts him.</summary>
sealed class LifeAround
{
    /// <summary>Tiles from the player; and tiles a second, below which a creature stands still.</summary>
    const float Near = 45, Still = 0.05f;

    const float Plenty = 1_000_000;

    /// <summary>Seconds from one blow of a fight to the next, at most.</summary>
    const int BetweenBlows = 10;

    readonly SortedDictionary<int, Kind> kinds = [];
    readonly Dictionary<uint, int> latestBlows = [];
    Dictionary<Entity, Vector2> places = [], placesBefore = [];
    int seconds;

    /// <param name="Seconds">Lived near the player, those of all its kind together.</param>
    public readonly record struct Kind(int Seconds, int SecondsStill, float Harm)
    {
        public double ShareStill => (double)SecondsStill / Math.Max(Seconds, 1);
    }

    public IReadOnlyDictionary<int, Kind> Kinds => kinds;

    static EntityManager Entities => World.Default!.Entities;

    /// <summary>Before every frame. The player cannot die.</summary>
    public static void Heal(Entity player)
    {
        Entities.Get<PlayerInfomationComponent>(player).hp = Plenty;
        Entities.Get<PlayerLastDamageSourceComponent>(player) = default;
    }

    /// <summary>
    /// After every frame. What heat or a fall costs him is nobody's; an arrow that outlives its archer counts as an alpaca's.
    /// </summary>
    public void NoteHarm(Entity player)
    {
        var source = Entities.Get<PlayerLastDamageSourceComponent>(player);
        if (source.attackerUnitId == 0) return;
        latestBlows[source.attackerUnitId] = seconds;
        int id = UnitType.CREATURE + source.attackerKind;
        var kind = kinds.GetValueOrDefault(id);
        kinds[id] = kind with { Harm = kind.Harm + Plenty - Entities.Get<PlayerInfomationComponent>(player).hp };
    }

    /// <summary>
    /// Once a second, so that one who only trembles stands still. A bat under its ceiling sleeps and does not count, nor does a
    /// creature that fights the player: he cannot die, and would keep it at its place for the rest of the day.
    /// </summary>
    public void NoteMoves(Vector2 player)
    {
        seconds++;
        (places, placesBefore) = (placesBefore, places);
        places.Clear();
        foreach (var creature in Entities.Query().All<CreatureUnitComponent, Position>().None<BatSuspensionComponent>().ToList())
        {
            var place = Entities.Get<Position>(creature).XY;
            if (Vector2.Distance(place, player) > Near || IsFighting(creature)) continue;
            places[creature] = place;
            if (!placesBefore.TryGetValue(creature, out var before)) continue;

            int id = Entities.UnitIndex(creature), still = Vector2.Distance(place, before) < Still ? 1 : 0;
            var kind = kinds.GetValueOrDefault(id);
            kinds[id] = kind with { Seconds = kind.Seconds + 1, SecondsStill = kind.SecondsStill + still };
        }
    }

    bool IsFighting(Entity creature) =>
        latestBlows.TryGetValue(Entities.Get<UnitIDComponent>(creature).id, out int blow) && seconds - blow <= BetweenBlows;
}
