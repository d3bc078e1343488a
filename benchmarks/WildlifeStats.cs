using Engine.Entities;
using Thornveil;
using ThornveilCreatureComponent;
using ThornveilCreatureSystem;
using ThornveilPlayerComponent;
using ThornveilUnitComponent;
using static ThornveilCreatureComponent.CreatureAIStateType;

namespace Benchmarks;

/// <summary>What a player who stands still sees and feels of the creatures: who moves near him, and who hurts him.</summary>
sealed class WildlifeStats
{
    /// <summary>Tiles from the player; and tiles a second, below which a creature stands still.</summary>
    const float Near = 45, Still = 0.05f;

    /// <summary>Tiles across and up. One that is up for a minute and gets no further wants to go somewhere, and cannot.</summary>
    const float Confined = 2;

    const float Plenty = 1_000_000;

    /// <summary>Seconds from one blow of a fight to the next, at most.</summary>
    const int BetweenBlows = 10;

    const int SecondsAMinute = 60;

    readonly SortedDictionary<int, Kind> kinds = [];
    readonly Dictionary<uint, int> latestBlows = [];
    readonly Dictionary<Entity, RoamedArea> areas = [];
    Dictionary<Entity, Vector2> places = [], placesBefore = [];
    int seconds;

    /// <param name="Seconds">Lived near the player, by all of its kind together.</param>
    /// <param name="Minutes">Those in which it was up, and not after the player.</param>
    public readonly record struct Kind(int Seconds, int SecondsStill, int Minutes, int MinutesConfined, float Harm)
    {
        public double ShareStill => (double)SecondsStill / Math.Max(Seconds, 1);
        public double ShareConfined => (double)MinutesConfined / Math.Max(Minutes, 1);
    }

    /// <summary>Where one creature has been since its last full minute, all its rests left out.</summary>
    readonly record struct RoamedArea(int Seconds, Vector2 LowerLeft, Vector2 UpperRight)
    {
        public bool IsConfined => UpperRight.X - LowerLeft.X <= Confined && UpperRight.Y - LowerLeft.Y <= Confined;

        public RoamedArea With(Vector2 place) => Seconds == 0
            ? new(1, place, place)
            : new(Seconds + 1, Vector2.Min(LowerLeft, place), Vector2.Max(UpperRight, place));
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
    /// Once a second, so that one that only trembles counts as still. A bat under its ceiling sleeps and does not count, nor does
    /// a creature that fights the player: he cannot die, and would keep it at its place for the rest of the day.
    /// </summary>
    public void NoteMoves(Entity player)
    {
        seconds++;
        (places, placesBefore) = (placesBefore, places);
        places.Clear();
        var here = Entities.Get<Position>(player).XY;
        foreach (var creature in Entities.Query().All<CreatureUnitComponent, Position>().None<BatSuspensionComponent>().ToList())
        {
            var place = Entities.Get<Position>(creature).XY;
            if (Vector2.Distance(place, here) > Near || IsFighting(creature)) continue;
            places[creature] = place;
            if (IsUp(creature) && Entities.Get<CreatureTargetComponent>(creature).entity != player) NoteArea(creature, place);
            if (!placesBefore.TryGetValue(creature, out var before)) continue;

            int id = Entities.UnitIndex(creature), still = Vector2.Distance(place, before) < Still ? 1 : 0;
            var kind = kinds.GetValueOrDefault(id);
            kinds[id] = kind with { Seconds = kind.Seconds + 1, SecondsStill = kind.SecondsStill + still };
        }
    }

    /// <summary>Neither at rest, nor in its shell, nor lying in wait as a chest.</summary>
    static bool IsUp(Entity creature) => Entities.Get<CreatureAIState>(creature).aiState is not (Idle or PassiveAvoid)
        && Entities.Get<CreatureSpineComponent>(creature).loopAnima != CreatureFigure.AnimationType.Hided;

    /// <summary>A creature that hops on the spot moves all the time, and still gets nowhere.</summary>
    void NoteArea(Entity creature, Vector2 place)
    {
        var area = areas.GetValueOrDefault(creature).With(place);
        bool isFull = area.Seconds == SecondsAMinute;
        areas[creature] = isFull ? default : area;
        if (!isFull) return;

        int id = Entities.UnitIndex(creature), confined = area.IsConfined ? 1 : 0;
        var kind = kinds.GetValueOrDefault(id);
        kinds[id] = kind with { Minutes = kind.Minutes + 1, MinutesConfined = kind.MinutesConfined + confined };
    }

    bool IsFighting(Entity creature) =>
        latestBlows.TryGetValue(Entities.Get<UnitIDComponent>(creature).id, out int blow) && seconds - blow <= BetweenBlows;
}
