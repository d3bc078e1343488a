using ThornveilWorldSystem;

namespace Thornveil;

/// <summary>
/// A furnace: a source that melts, a store of fuel, the one piece that burns, and the products that wait. It is never ticked
/// while nobody looks; it knows when its fire was lit and catches up from there. This file: what is put in and taken out.
/// </summary>
public sealed partial class FurnaceModel(TileFurnaceExtraData data)
{
    /// <summary>Of the products that wait.</summary>
    FurnaceInfo outputFurnaceInfo = FurnaceInfoProvider.Instance.Get(data.outputId);
    int outputTimes = (int)data.outputTimes;

    /// <summary>How far the next product had got at <see cref="preOutputTimePoint"/>. A tile stores an earlier one.</summary>
    float fraction;

    /// <summary>The world time up to which the work has been counted.</summary>
    float preOutputTimePoint = data.preOutputTimePoint;

    float burnStart = data.burningFuelItemBurnStartTimePoint;

    /// <summary>On the host, while a guest has it open: its work counts for him, when he takes the products.</summary>
    public bool IsLentToGuest { get; init; }

    public ItemAmount Source { get; private set; } = new(data.srcItemId, data.srcItemNum);
    public ItemAmount Store { get; private set; } = new(data.storeFuelItemId, data.storeFuelItemNum);

    /// <summary>The record with id 0 while the fire is out.</summary>
    public FuelInfo Burning { get; private set; } = FuelInfoProvider.Instance.Get(data.burningFuelItemId);

    public bool IsBurning => Burning.Id != 0;

    public ItemAmount Output => outputFurnaceInfo.Output with { Count = outputFurnaceInfo.Output.Count * outputTimes };

    /// <summary>What this source becomes at this heat.</summary>
    public FurnaceInfo Recipe => RecipeWith(Burning);

    public bool IsProducing => CanMake(Recipe);

    /// <summary>Of the next product, 0 to 1.</summary>
    public float Progress => IsBurning && IsProducing ? Scalar.Clamp01(fraction + ProductsUntil(Now)) : 0;

    /// <summary>Of the piece that burns, 1 to 0.</summary>
    public float FuelLeft => IsBurning && !Source.IsEmpty ? Scalar.Clamp01(1 - (Now - burnStart) / Burning.BurnTime) : 0;

    internal static float Now => World.Default!.GetSystem<WorldTimeSystem>().WorldTime;

    /// <summary>Returns the source that had to make way, if any.</summary>
    public ItemAmount AddSrc(ItemAmount added)
    {
        var (joined, displaced) = Join(Source, added);
        SetSrcItem(joined);
        TryStartBurnFromStore();
        return displaced;
    }

    /// <summary>Returns the fuel that had to make way, if any.</summary>
    public ItemAmount AddFuel(ItemAmount added)
    {
        if (!IsBurning && !Source.IsEmpty)
        {
            Light(added.ItemId);
            added = added.Without(1);
        }
        (Store, var displaced) = Join(Store, added);
        return displaced;
    }

    public void ClearSrc() => SetSrcItem(default);

    public void ClearFuel() => Store = default;

    /// <summary>The waiting products are gone; how far the next one has got stays.</summary>
    public void CommitHarvest()
    {
        // The time for which they held up another recipe does not count towards it.
        if (!IsProducing) preOutputTimePoint = Now;
        outputTimes = 0;
    }

    public TileFurnaceExtraData CreateTileData() => new()
    {
        srcItemId = Source.ItemId,
        srcItemNum = Source.Count,
        storeFuelItemId = Store.ItemId,
        storeFuelItemNum = Store.Count,
        outputId = outputFurnaceInfo.Id,
        outputTimes = outputTimes,
        outputItemId = Output.ItemId,
        outputItemNum = Output.Count,
        preOutputTimePoint = preOutputTimePoint - fraction * Recipe.Time,
        burningFuelItemId = Burning.Id,
        burningFuelItemBurnStartTimePoint = burnStart,
    };

    static (ItemAmount Joined, ItemAmount Displaced) Join(ItemAmount held, ItemAmount added)
    {
        if (added.IsEmpty) return (held, default);
        if (held.ItemId == added.ItemId && held.Item.CanStack) return (held.Plus(added.Count), default);
        return (added, held);
    }

    FurnaceInfo RecipeWith(FuelInfo fuel) =>
        Source.IsEmpty ? FurnaceInfo.None : FurnaceInfoProvider.Instance.Get(Source.ItemId, fuel.Temperature);

    /// <summary>A product never joins others of another recipe: the furnace stands still until those are taken.</summary>
    bool CanMake(FurnaceInfo recipe) =>
        recipe.Time > 0 && (outputTimes < 1 || recipe.IsSameAtAnotherHeat(outputFurnaceInfo));

    void SetSrcItem(ItemAmount source)
    {
        var before = Recipe;
        Source = source;
        RestartIfIdleBefore(before);
    }
}
