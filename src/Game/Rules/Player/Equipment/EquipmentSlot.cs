using static Thornveil.ItemData;

namespace ThornveilPlayerSystem;

/// <summary>One of the six places on a unit, with its three components, so that each rule is written once for all.</summary>
public abstract class EquipmentSlot
{
    public static readonly EquipmentSlot[] All =
    [
        new Typed<EquipmentWeapon, AddEquipmentWeapon, RemoveEquipmentWeapon>(),
        new Typed<EquipmentHat, AddEquipmentHat, RemoveEquipmentHat>(),
        new Typed<EquipmentCloth, AddEquipmentCloth, RemoveEquipmentCloth>(),
        new Typed<EquipmentShoes, AddEquipmentShoes, RemoveEquipmentShoes>(),
        new Typed<EquipmentAccessory, AddEquipmentAccessory, RemoveEquipmentAccessory>(),
        new Typed<EquipmentSpecial, AddEquipmentSpecial, RemoveEquipmentSpecial>(),
    ];

    /// <summary>Null for a tag that is not worn.</summary>
    public static EquipmentSlot? Of(ItemTagType tag) => All.ElementAtOrDefault((int)tag - (int)ItemTagType.Weapon);

    public abstract int Worn(EntityManager entities, Entity unit);

    /// <summary>What is about to be put on, or else what stays on: a view need not wait for the change.</summary>
    public abstract int Shown(EntityManager entities, Entity unit);

    /// <summary>What is worn, unless it is about to be taken off.</summary>
    internal abstract int Staying(EntityManager entities, Entity unit);

    /// <summary>Asks for whatever is worn to be taken off, and for this piece to be put on.</summary>
    internal abstract void RequestChange(EntityManager entities, CommandBuffer commands, Entity unit, int id);

    /// <summary>Carries out a request to take the piece off; null when there is none, else what was worn.</summary>
    internal abstract int? TakeOff(EntityManager entities, CommandBuffer commands, Entity unit);

    /// <summary>Carries out a request to put a piece on; null when there is none, else the piece.</summary>
    internal abstract int? PutOn(EntityManager entities, CommandBuffer commands, Entity unit);

    sealed class Typed<TWorn, TAdd, TRemove> : EquipmentSlot
        where TWorn : struct, IEquipmentPiece
        where TAdd : struct, IEquipmentPiece
        where TRemove : struct, IEquipmentPiece
    {
        public override int Worn(EntityManager entities, Entity unit) => entities.GetOrDefault<TWorn>(unit).id;

        public override int Shown(EntityManager entities, Entity unit) =>
            entities.TryGet(unit, out TAdd coming) ? coming.id : Staying(entities, unit);

        internal override int Staying(EntityManager entities, Entity unit) =>
            entities.Has<TRemove>(unit) ? 0 : Worn(entities, unit);

        // Even for a slot that looks bare: the piece of the frame before may still be on its way.
        internal override void RequestChange(EntityManager entities, CommandBuffer commands, Entity unit, int id)
        {
            commands.Add(unit, new TRemove { id = Worn(entities, unit) });
            commands.Add(unit, new TAdd { id = id });
        }

        internal override int? TakeOff(EntityManager entities, CommandBuffer commands, Entity unit)
        {
            if (!entities.Has<TRemove>(unit)) return null;
            commands.Remove<TRemove>(unit);
            commands.Remove<TWorn>(unit);
            commands.Add<EquipmentChange>(unit);
            return Worn(entities, unit);
        }

        internal override int? PutOn(EntityManager entities, CommandBuffer commands, Entity unit)
        {
            if (!entities.TryGet(unit, out TAdd request)) return null;
            commands.Remove<TAdd>(unit);
            commands.Add(unit, new TWorn { id = request.id });
            commands.Add<EquipmentChange>(unit);
            return request.id;
        }
    }
}
