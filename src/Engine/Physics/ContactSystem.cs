using System.Runtime.InteropServices;
using Engine.Entities;

namespace Engine.Physics;

public enum ContactState { Enter, Stay, Exit }

/// <summary>Two bodies that overlap, the one with the lower index first. Those of an exit may be gone.</summary>
public readonly record struct Contact(Entity A, Entity B, ContactState State);

/// <summary>Finds the pairs of colliders that overlap after the move and whose layers meet.</summary>
[In<PhysicsStepGroup>, After<MotionSystem>]
public sealed class ContactSystem : EntitySystem
{
    const int InitialCapacity = 1024;

    [Gate] readonly Query bodies = new Query().All<Position, Collider>();

    /// <summary>By layer, so that a herd whose members never meet each other is not searched by each of them.</summary>
    readonly BoxIndex<Entity>?[] earlier = new BoxIndex<Entity>?[LayerTable.Count];

    readonly List<Entity> near = new(InitialCapacity);
    readonly HashSet<(Entity, Entity)> overlapped = new(InitialCapacity);
    List<Contact> contacts = new(InitialCapacity), previous = new(InitialCapacity);

    public LayerTable Layers { get; } = new();

    /// <summary>Those of the latest step: each pair enters once, stays while it overlaps, and exits once.</summary>
    public ReadOnlySpan<Contact> Contacts => CollectionsMarshal.AsSpan(contacts);

    protected override void OnUpdate()
    {
        (previous, contacts) = (contacts, previous);
        contacts.Clear();
        overlapped.Clear();
        foreach (var (a, b, state) in previous)
            if (state != ContactState.Exit) overlapped.Add((a, b));

        FindOverlaps();

        foreach (var contact in previous)
            if (overlapped.Contains((contact.A, contact.B))) contacts.Add(contact with { State = ContactState.Exit });
    }

    /// <summary>A pause keeps the contacts; the end of the last body ends them.</summary>
    protected override void OnStopRunning()
    {
        if (bodies.IsEmpty) contacts.Clear();
    }

    void FindOverlaps()
    {
        var positions = Entities.Store<Position>();
        var colliders = Entities.Store<Collider>();
        for (int layer = 0; layer < earlier.Length; layer++)
            if (Layers.MeetsAny(layer)) (earlier[layer] ??= new()).Clear();

        foreach (var body in bodies)
        {
            ref var collider = ref colliders[body];
            if (!Layers.MeetsAny(collider.Layer)) continue;

            var position = positions[body].XY;
            var box = collider.BoundsAt(position);
            FindNear(box, collider.Layer);
            foreach (var other in near)
                if (collider.Overlaps(position, colliders[other], positions[other].XY))
                    contacts.Add(new(other, body, overlapped.Remove((other, body)) ? ContactState.Stay : ContactState.Enter));
            earlier[collider.Layer]!.Add(body, box);
        }
    }

    /// <summary>In ascending index, whatever their layers.</summary>
    void FindNear(Rect box, int layer)
    {
        near.Clear();
        for (uint partners = Layers.PartnersOf(layer); partners != 0; partners &= partners - 1)
            foreach (var other in earlier[BitOperations.TrailingZeroCount(partners)]!.Touching(box))
            {
                int place = near.Count;
                while (place > 0 && near[place - 1].Index > other.Index) place--;
                near.Insert(place, other);
            }
    }
}
