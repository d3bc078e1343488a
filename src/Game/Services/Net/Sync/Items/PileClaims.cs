using ThornveilPlayerSystem;

namespace Thornveil.Network;

/// <summary>
/// One pile reaches one bag. A guest who touches a pile sees it fly to him at once, but gets what the host says it held, and
/// nothing if another was quicker.
/// </summary>
public sealed class PileClaims : RoomSubject
{
    protected internal override void Begin()
    {
        FromGuest<C2H_EntityDespawn>((guest, claim) =>
        {
            // The pile lies there still, and another has its id.
            if (guest.SpeaksOfFormerGame) return;
            foreach (uint id in claim.UnitIds) Room.WithUnit(id, unit => Grant(guest, id, unit));
        });
        OnReport<UnitReport.PileGrew>(grown => Room.SendToRoom(new H2R_EntitySpawn(Describe(grown.Pile))));

        OnReport<UnitReport.Claimed>(claim => Room.SendToHost(new C2H_EntityDespawn([claim.UnitId])));
        FromHost<H2P_EntityMessage>(granted =>
        {
            // What names his own player is another guest's word, which the host has only passed on.
            foreach (var (id, contents) in granted.Rows)
            {
                if (id == Room.Manager.LocalUnitId || !Sanitizer.TryReadPile(contents, out var pile)) continue;
                ItemProxy.Instance.Claimed.Remove(id);
                ItemProxy.Instance.PickItem(ItemProxy.CreateItem(pile));
            }
        });
        FromHost<H2R_EntityDespawn>(gone =>
        {
            foreach (uint id in gone.UnitIds) ItemProxy.Instance.Claimed.Remove(id);
        });
        FromHost<H2R_EntitySpawn>(told =>
        {
            if (told.Unit.UnitType == UnitType.ITEM && Sanitizer.TryReadPile(told.Unit.Info, out var pile))
                Room.WithUnit(told.Unit.UnitId, copy => Recount(copy, pile.count));
        });
    }

    /// <summary>A pile that is announced again has a new count.</summary>
    static C2H_EntitySpawn Describe(Entity pile) => new(
        Entities.Get<UnitIDComponent>(pile).id, UnitType.ITEM, UnitKind: 0, Entities.Get<Position>(pile).XY, Angle: 0,
        Velocity: 0, CreatorUnitId: 0, CreateType.None, ItemBlob.Write(Entities.Get<ItemUnitComponent>(pile)));

    static void Recount(Entity copy, int count)
    {
        if (Entities.GetOrDefault<ItemUnitComponent>(copy).count > 0) Entities.Get<ItemUnitComponent>(copy).count = count;
    }

    /// <summary>The contents travel as a message from the pile: that has space for a statue's pose or a spell.</summary>
    public void Hand(Guest guest, uint pileId, ItemUnitComponent contents) =>
        Room.SendTo(guest, new H2P_EntityMessage([new(pileId, ItemBlob.Write(contents).Span.ToArray())]));

    void Grant(Guest guest, uint id, Entity unit)
    {
        if (!Entities.TryGet(unit, out ItemUnitComponent pile))
        {
            World.GetSystem<DigHandleSystem>().TurnIntoItem(unit);
            return;
        }
        if (pile.count == 0 || Entities.Has<UnitDestroyComponent>(unit)) return;

        // Whoever brought the pile into the world has paid for it, and he cannot help walking over it.
        using (Room.Accounts.Open(null)) Hand(guest, id, pile);
        Entities.Get<ItemUnitComponent>(unit).count = 0;
        Entities.Add<UnitDestroyComponent>(unit);
    }
}
