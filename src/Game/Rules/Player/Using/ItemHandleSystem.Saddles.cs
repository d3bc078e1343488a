using Thornveil.Network;

namespace ThornveilPlayerSystem;

// A saddle goes onto the nearest living alpaca that has none, which from then on belongs to the world for good.
public sealed partial class ItemHandleSystem
{
    const float SaddlesWithin = 5, LooksRightWithin = 2.5f;

    readonly Query alpacas = new Query().All<Position>()
        .Any<AlpacaUnitComponent, IceAlpacaUnitComponent, LavaAlpacaUnitComponent, StoneAlpacaUnitComponent>()
        .Any<FlyAlpacaUnitComponent>()
        .None<UnitDisappearComponent, PetrifiedStatueComponent>();

    static bool IsSaddle(ItemModel? item) => item is not null && ItemProxy.IsSaddle(item.ItemId);

    bool IsAlpacaAt(Vector2 place) => AlpacasAround(place, LooksRightWithin).Any();

    /// <summary>False also for a saddle that a tap in the same frame has already used.</summary>
    bool TrySaddle(ItemModel saddle, Vector2 place)
    {
        int slot = Bag.FindSlot(item => item == saddle);
        if (slot == ItemProxy.NoSlot) return false;

        var mount = AlpacasAround(place, SaddlesWithin)
            .FirstOrDefault(alpaca => Entities.GetOrDefault<MountableCreatureComponent>(alpaca).isSaddled != 1);
        if (mount.IsNone) return false;

        int saddleId = saddle.ItemId;
        CreatureContainerUtil.EnsureSaddle(mount, saddleId);
        NetGameManager.Instance?.Report(new UnitReport.Saddled(Entities.Get<UnitIDComponent>(mount).id, saddleId));

        Bag.RemoveItem(slot);
        QuestTaskProxy.Report(TaskType.UseItem, saddleId);
        Click();
        return true;
    }

    /// <summary>The nearest first.</summary>
    IEnumerable<Entity> AlpacasAround(Vector2 place, float radius)
    {
        return alpacas.ToList().Where(alpaca => Distance(alpaca) < radius).OrderBy(Distance);

        float Distance(Entity alpaca) => Vector2.Distance(Entities.Get<Position>(alpaca).XY, place);
    }
}
