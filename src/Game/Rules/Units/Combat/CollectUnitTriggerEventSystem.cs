using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using Engine.Physics;
using static ThornveilUnitComponent.UnitTriggerEventBufferData;

namespace ThornveilUnitSystem;

/// <summary>
/// Keeps each unit's list of whom it touches. Three things count: two bullets that overlap in the physics step, an item
/// within reach of a player or creature, and one of them on the path that a bullet has flown.
/// </summary>
[In<ContactGroup>]
public sealed class CollectUnitTriggerEventSystem : EntitySystem
{
    const float PickUpRadius = 1;
    const int InitialCapacity = 4096;

    /// <param name="Previous">The number of the one that was found before it for the same unit, or 0.</param>
    readonly record struct Touch(Entity Other, int Previous);

    [Gate] readonly Query units = new Query().All<UnitInitedComponent, UnitTriggerEventBufferData>().None<UnitDestroyComponent>();
    readonly Query players = new Query().All<PlayerUnitComponent, Position, UnitColliderBounds2DComponent>();
    readonly Query creatures = new Query().All<CreatureUnitComponent, Position, UnitColliderBounds2DComponent>();
    readonly Query items = new Query().All<ItemUnitComponent, Position>();
    readonly Query bullets = new Query()
        .All<UnitInitedComponent, BulletSweepComponent, Position, UnitColliderBounds2DComponent>();
    readonly BoxIndex<Entity> nearby = new();

    /// <summary>The first has number 1.</summary>
    readonly List<Touch> touches = new(InitialCapacity);

    /// <summary>The number of each unit's latest.</summary>
    readonly Dictionary<Entity, int> latest = new(InitialCapacity);

    readonly List<Entity> unmatched = new(InitialCapacity);

    protected override void OnCreate() =>
        World.GetSystem<ContactSystem>().Layers.Allow(UnitLayers.Bullet, UnitLayers.Bullet);

    protected override void OnUpdate()
    {
        touches.Clear();
        latest.Clear();
        foreach (var (a, b, state) in World.GetSystem<ContactSystem>().Contacts)
            if (state != ContactState.Exit && Entities.Exists(a) && Entities.Exists(b) && !AreOfOneShooter(a, b)) Note(a, b);
        FindItemsInReach();
        FindTargetsOfBullets();

        foreach (var unit in units)
        {
            unmatched.Clear();
            for (int number = latest.GetValueOrDefault(unit); number > 0; number = touches[number - 1].Previous)
                unmatched.Add(touches[number - 1].Other);
            unmatched.Reverse();
            Advance(unit, Entities.GetList<UnitTriggerEventBufferData>(unit));
        }
    }

    /// <summary>They never harm each other, and a swarm of hundreds would stop the frame.</summary>
    bool AreOfOneShooter(Entity a, Entity b) =>
        Entities.TryGet(a, out BulletUnitComponent one) && Entities.TryGet(b, out BulletUnitComponent other)
        && one.creatorUnitId != 0 && one.creatorUnitId == other.creatorUnitId;

    void FindItemsInReach()
    {
        nearby.Clear();
        foreach (var item in items) nearby.Add(item, PlaceOf(item));
        if (nearby.Count == 0) return;

        foreach (var takers in (ReadOnlySpan<Query>)[players, creatures])
            foreach (var taker in takers)
                foreach (var item in nearby.Around(PlaceOf(taker), PickUpRadius))
                    if (Vector2.Distance(PlaceOf(item), PlaceOf(taker)) < PickUpRadius) Note(item, taker);
    }

    void FindTargetsOfBullets()
    {
        nearby.Clear();
        foreach (var bullet in bullets)
        {
            ref var flown = ref Entities.Get<BulletSweepComponent>(bullet);
            flown = new(new Segment(From: flown.Way.To, To: PlaceOf(bullet)));
            nearby.Add(bullet, flown.Swept(ReachOf(bullet)));
        }
        if (nearby.Count == 0) return;

        foreach (var targets in (ReadOnlySpan<Query>)[creatures, players])
            foreach (var target in targets)
                foreach (var bullet in nearby.Touching(HitBox(target)))
                    if (Entities.Get<BulletSweepComponent>(bullet).DistanceTo(HitBox(target), ReachOf(bullet)) is not null)
                        Note(bullet, target);
    }

    /// <summary>
    /// Enter, then stay while it lasts, then exit for one frame, then gone. Both lists have much the same order, so the search
    /// from the end is short.
    /// </summary>
    void Advance(Entity unit, EntityList<UnitTriggerEventBufferData> events)
    {
        for (int index = events.Count - 1; index >= 0; index--)
        {
            ref var known = ref events[index];
            int match = LastIndexOf(known.otherEntity, unmatched);
            if (match >= 0)
            {
                unmatched.RemoveAt(match);
                known.state = known.IsTouching ? EventType.Stay : EventType.Enter;
            }
            else if (known.IsTouching) known.state = EventType.Exit;
            else events.RemoveAt(index);
        }

        foreach (var other in unmatched) events.Add(new(unit, other, EventType.Enter));
    }

    /// <summary>A shot into a crowd touches hundreds. As plain numbers, several are compared at once.</summary>
    static int LastIndexOf(Entity wanted, List<Entity> entities) =>
        MemoryMarshal.Cast<Entity, long>(CollectionsMarshal.AsSpan(entities)).LastIndexOf(Unsafe.BitCast<Entity, long>(wanted));

    void Note(Entity a, Entity b)
    {
        NoteFor(a, b);
        NoteFor(b, a);
    }

    void NoteFor(Entity unit, Entity other)
    {
        ref int number = ref CollectionsMarshal.GetValueRefOrAddDefault(latest, unit, out _);
        touches.Add(new(other, Previous: number));
        number = touches.Count;
    }

    Vector2 PlaceOf(Entity unit) => Entities.Get<Position>(unit).XY;

    /// <summary>A bullet hits with its body, and with the area of its attack if it has one.</summary>
    Rect ReachOf(Entity bullet) => HitBox(bullet).Union(Entities.UnitBox(bullet));

    Rect HitBox(Entity unit) => Entities.Get<UnitColliderBounds2DComponent>(unit).At(PlaceOf(unit));
}
