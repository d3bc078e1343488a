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
    const int UsualMost = 1024;

    [Gate] readonly Query bodies = new Query().All<Position, Collider>();
    readonly BoxIndex<Entity> earlier = new();
    readonly HashSet<(Entity, Entity)> overlapped = new(UsualMost);
    List<Contact> contacts = new(UsualMost), previous = new(UsualMost);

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
        earlier.Clear();

        foreach (var body in bodies)
        {
            ref var collider = ref colliders[body];
            if (!Layers.MeetsAny(collider.Layer)) continue;

            var position = positions[body].XY;
            var box = collider.BoundsAt(position);
            foreach (var other in earlier.Touching(box))
                if (Layers.Meet(collider.Layer, colliders[other].Layer)
                    && collider.Overlaps(position, colliders[other], positions[other].XY))
                    contacts.Add(new(other, body, overlapped.Remove((other, body)) ? ContactState.Stay : ContactState.Enter));
            earlier.Add(body, box);
        }
    }
}
