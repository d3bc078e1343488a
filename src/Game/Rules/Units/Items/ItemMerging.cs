using Engine.Physics;
using Thornveil.Network;

namespace ThornveilUnitSystem;

/// <summary>
/// For a second after it fell, a pile claims the older piles of its item nearby. Then it can be claimed itself.
/// </summary>
[In<ContactGroup>, After<ItemUnitBeCombineSystem>]
public sealed class ItemUnitCombineCheckSystem : EntitySystem
{
    public const float COMBINE_TIME = 1;
    public const float COMBINE_DISTANCE = 3;

    [Gate] readonly Query fresh = FreePiles().All<ItemUnitCombineCpt>();
    readonly Query claimable = FreePiles().All<ItemBeCombineBuffer>().None<LockBeCombineCpt>();
    readonly BoxIndex<Entity> nearby = new();

    /// <summary>
    /// Who claims each pile: of several only the one with the lowest unit id, or a heap of hundreds would stop the frame.
    /// </summary>
    readonly Dictionary<Entity, Entity> claims = [];

    /// <summary>Piles that are to last, a guest's copies, and those on their way out or into the bag do not merge.</summary>
    internal static Query FreePiles() => new Query().All<ItemUnitComponent, Position>()
        .None<UnitDestroyComponent, MapEntityPersistentComponent, ItemPickUpVisualComponent>().None<UnLocalUnitComponent>();

    protected override void OnUpdate()
    {
        nearby.Clear();
        foreach (var pile in claimable) nearby.Add(pile, Entities.Get<Position>(pile).XY);

        foreach (var pile in fresh)
        {
            var (createTime, canStack) = Entities.Get<ItemUnitCombineCpt>(pile);
            if (Time.Elapsed - createTime > COMBINE_TIME) StopClaiming(pile);
            else if (canStack) ClaimNeighbours(pile);
        }

        foreach (var (pile, claimant) in claims)
        {
            Commands.Append(pile, new ItemBeCombineBuffer(claimant));
            Commands.Add<LockBeCombineCpt>(pile);
        }
        claims.Clear();
    }

    void StopClaiming(Entity pile)
    {
        Commands.Remove<ItemUnitCombineCpt>(pile);
        Commands.EnsureList<ItemBeCombineBuffer>(pile);
    }

    void ClaimNeighbours(Entity pile)
    {
        var place = Entities.Get<Position>(pile).XY;
        foreach (var other in nearby.Around(place, COMBINE_DISTANCE))
        {
            if (claims.TryGetValue(other, out var rival) && IdOf(rival) < IdOf(pile)) continue;
            if (SortOf(other) == SortOf(pile) && Vector2.Distance(Entities.Get<Position>(other).XY, place) <= COMBINE_DISTANCE)
                claims[other] = pile;
        }
    }

    uint IdOf(Entity pile) => Entities.Get<UnitIDComponent>(pile).id;

    ItemUnitComponent SortOf(Entity pile) => Entities.Get<ItemUnitComponent>(pile) with { count = 0 };
}

/// <summary>
/// Pours each claimed pile into the claimant with the lowest unit id. Both counts change in the same instant, so no
/// pick-up or save ever finds an item in both piles or in neither.
/// </summary>
[In<ContactGroup>]
public sealed class ItemUnitBeCombineSystem : EntitySystem
{
    [Gate] readonly Query claimed = ItemUnitCombineCheckSystem.FreePiles().All<LockBeCombineCpt, ItemBeCombineBuffer>();
    readonly Query claimants = ItemUnitCombineCheckSystem.FreePiles().All<ItemUnitCombineCpt>();

    protected override void OnUpdate()
    {
        foreach (var pile in claimed)
        {
            var claims = Entities.GetList<ItemBeCombineBuffer>(pile);
            var winner = claims.Select(claim => claim.target).Where(claimants.Matches)
                .OrderBy(claimant => Entities.Get<UnitIDComponent>(claimant).id).FirstOrDefault();
            claims.Clear();

            if (winner.IsNone) Commands.Remove<LockBeCombineCpt>(pile);
            else Pour(pile, winner);
        }
    }

    void Pour(Entity from, Entity into)
    {
        ref var poured = ref Entities.Get<ItemUnitComponent>(from);
        Entities.Get<ItemUnitComponent>(into).count += poured.count;
        poured.count = 0;
        NetGameManager.Instance?.Report(new UnitReport.PileGrew(into));
        Commands.Add<UnitDestroyComponent>(from);
        Commands.Create(new ItemCombineAnimaCpt(poured.itemId, Entities.Get<Position>(from).XY, Entities.Get<Position>(into).XY));
    }
}
