using Engine.Physics;
using ThornveilPlayerSystem;

namespace Thornveil.Network;

/// <summary>
/// One pile reaches one bag. A guest who touches a pile sees it fly to him at once, but gets what the host says it held, and
/// nothing if another was quicker.
/// </summary>
public sealed class PileClaims : RoomSubject
{
    /// <summary>Until he is granted the pile, or hears that it is gone.</summary>
    readonly HashSet<uint> claimed = [];

    readonly Recent<C2H_EntityMessage> grants = new();

    protected internal override void Begin()
    {
        FromGuest<C2H_EntityDespawn>((guest, claim) =>
        {
            foreach (uint id in claim.UnitIds) Room.WithUnit(id, unit => Grant(guest, id, unit));
        });
        OnReport<UnitReport.PileGrew>(grown => Room.SendToRoom(new H2R_EntitySpawn(Describe(grown.Pile))));

        OnReport<UnitReport.Claimed>(claim =>
        {
            claimed.Add(claim.UnitId);
            Room.SendToHost(new C2H_EntityDespawn([claim.UnitId]));
        });
        FromHost<H2P_EntityMessage>(granted =>
        {
            foreach (var (id, contents) in granted.Rows)
                if (claimed.Remove(id) && Hearsay.TryReadPile(contents, out var pile))
                    ItemProxy.Instance.PickItem(ItemProxy.CreateItem(pile));
        });
        FromHost<H2R_EntityDespawn>(gone => claimed.ExceptWith(gone.UnitIds));
        FromHost<H2R_EntitySpawn>(told =>
        {
            if (told.Unit.UnitType == UnitType.ITEM && Hearsay.TryReadPile(told.Unit.Info, out var pile))
                Room.WithUnit(told.Unit.UnitId, copy => Recount(copy, pile.count));
        });
    }

    /// <summary>A grant may have been lost with the line. He takes only those that he still waits for.</summary>
    protected internal override void OnGuestReady(Guest guest)
    {
        if (grants.With(guest) is { Count: > 0 } latest) Room.SendTo(guest, new H2P_EntityMessage([.. latest]));
    }

    protected internal override void OnGuestLeft(Guest guest) => grants.Forget(guest);

    /// <summary>A pile that is announced again has a new count.</summary>
    static C2H_EntitySpawn Describe(Entity pile) => new(
        Entities.Get<UnitIDComponent>(pile).id, UnitType.ITEM, UnitKind: 0, Entities.Get<Position>(pile).XY, Angle: 0,
        Velocity: 0, CreatorUnitId: 0, CreateType.None, ItemBlob.Write(Entities.Get<ItemUnitComponent>(pile)));

    static void Recount(Entity copy, int count)
    {
        if (Entities.GetOrDefault<ItemUnitComponent>(copy).count > 0) Entities.Get<ItemUnitComponent>(copy).count = count;
    }

    /// <summary>The contents travel as a message from the pile: that has space for a statue's pose or a spell.</summary>
    void Grant(Guest guest, uint id, Entity unit)
    {
        if (!Entities.TryGet(unit, out ItemUnitComponent pile))
        {
            World.GetSystem<DigHandleSystem>().TurnIntoItem(unit);
            return;
        }
        if (pile.count == 0 || Entities.Has<UnitDestroyComponent>(unit)) return;

        var grant = new C2H_EntityMessage(id, ItemBlob.Write(pile).Span.ToArray());
        grants.Add(guest, grant);
        Room.SendTo(guest, new H2P_EntityMessage([grant]));
        Entities.Get<ItemUnitComponent>(unit).count = 0;
        Entities.Add<UnitDestroyComponent>(unit);
    }
}
