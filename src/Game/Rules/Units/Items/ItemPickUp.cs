using Engine.Physics;
using Engine.Time;
using Thornveil.Network;

namespace ThornveilUnitSystem;

/// <summary>A pile that touches the local player is offered to his bag; one that a creature came to fetch is eaten.</summary>
[In<ContactGroup>, After<CollectUnitTriggerEventSystem>]
public sealed class UnitTriggerEventSystem : EntitySystem
{
    [Gate]
    readonly Query piles = new Query().All<ItemUnitComponent, UnitInitedComponent, UnitTriggerEventBufferData>()
        .None<UnitDestroyComponent, ItemPickUpVisualComponent>();

    protected override void OnUpdate()
    {
        foreach (var pile in piles)
            foreach (var touch in Entities.GetList<UnitTriggerEventBufferData>(pile))
                if (touch.IsTouching && !Entities.Has<UnLocalUnitComponent>(touch.otherEntity)
                    && TryHandOver(pile, touch.otherEntity))
                    break;
    }

    bool TryHandOver(Entity pile, Entity toucher)
    {
        if (Entities.Has<PlayerUnitComponent>(toucher))
        {
            // The dead would gather up again what death has just taken from them.
            if (Entities.Has<UnitDieComponent>(toucher)) return false;
            if (Entities.GetOrDefault<ItemPickUpBagFullCooldownComponent>(pile).retryAt > Time.Elapsed) return false;
            Commands.Create(new LocalPlayerItemPickUpComponent(pile));
            Commands.Add(pile, new ItemPickUpVisualComponent(scale: 1));
            return true;
        }

        // A statue still has its taste, and would swallow whatever falls at its feet.
        if (Entities.Has<BuffPetrificationCpt>(toucher)) return false;
        if (Entities.GetOrDefault<CreaturePickUpItemComponent>(toucher).entity != pile) return false;
        Commands.Remove<CreaturePickUpItemComponent>(toucher);
        Commands.Add<UnitDestroyComponent>(pile);
        return true;
    }
}

/// <summary>Puts the offered piles into the bag, each whole or not at all.</summary>
[In<ContactGroup>, After<UnitTriggerEventSystem>]
public sealed class ItemPickUpSystem : EntitySystem
{
    const float RetrySeconds = 1.2f;

    /// <summary>Longer than a dead connection goes unnoticed. A claim that has no answer by then holds no more space.</summary>
    const float LongestClaim = 20;

    [Gate] readonly Query offers = new Query().All<LocalPlayerItemPickUpComponent>();

    protected override void OnUpdate()
    {
        foreach (var offer in offers.Snapshot())
        {
            var pile = Entities.Get<LocalPlayerItemPickUpComponent>(offer).sourceEntity;
            Entities.Destroy(offer);

            // Counted only now: since the touch, the pile may have absorbed another, or been absorbed.
            if (Entities.GetOrDefault<ItemUnitComponent>(pile) is not { count: > 0 } content) continue;
            var item = ItemProxy.CreateItem(content);
            if (InventoryReceive.CanReceive(item)) Take(pile, item);
            else Refuse(pile);
        }
    }

    void Take(Entity pile, ItemModel item)
    {
        Entities.Get<ItemUnitComponent>(pile).count = 0;
        if (NetGameManager.HasAuthority) ItemProxy.Instance.PickItem(item);
        else Claim(Entities.Get<UnitIDComponent>(pile).id, item);
    }

    void Claim(uint pileId, ItemModel item)
    {
        ItemProxy.Instance.Claimed[pileId] = (item, Clock.Elapsed + LongestClaim);
        NetGameManager.Instance?.Report(new UnitReport.Claimed(pileId));
    }

    void Refuse(Entity pile)
    {
        Entities.Remove<ItemPickUpVisualComponent>(pile);
        Entities.Add(pile, new ItemPickUpBagFullCooldownComponent(retryAt: (float)Time.Elapsed + RetrySeconds));
        UnitManager.Instance.GetLocalPlayerView()?.ShowItemFullDialog();
    }
}

/// <summary>A pile that has been taken flies, shrinking, to the player's waist, and ends there.</summary>
[In<ContactGroup>, After<ItemPickUpSystem>]
public sealed class ItemPickUpVisualSystem : EntitySystem
{
    const float PosLerpSpeed = 5.5f, ScaleDecSpeed = 2, ScaleDestroyThreshold = 0.01f;
    const float WaistHeightRatio = 0.58f;

    [Gate] readonly Query flying = new Query().All<ItemPickUpVisualComponent, Position>().None<UnitDestroyComponent>();

    protected override void OnUpdate()
    {
        var waist = WaistOf(UnitManager.Instance.GetLocalPlayer());
        foreach (var pile in flying.Snapshot())
        {
            Entities.Remove<Velocity>(pile);
            ref var place = ref Entities.Get<Position>(pile);
            ref var flight = ref Entities.Get<ItemPickUpVisualComponent>(pile);

            // The smaller it is, the faster it flies, or it would never catch up with one who runs.
            float share = PosLerpSpeed * Time.Delta / flight.scale;
            place.XY = Vector2.Lerp(place.XY, waist ?? place.XY, Scalar.Clamp01(share));
            flight.scale -= ScaleDecSpeed * Time.Delta;
            if (flight.scale <= ScaleDestroyThreshold) Entities.Add<UnitDestroyComponent>(pile);
        }
    }

    Vector2? WaistOf(Entity player)
    {
        if (player.IsNone) return null;
        var box = Entities.UnitBox(player);
        return new(box.Center.X, box.Bottom + WaistHeightRatio * box.Height);
    }
}
