namespace Thornveil;

// The fire, and the work that it has done since anybody looked.
public sealed partial class FurnaceModel
{
    /// <summary>Brings it up to the present. True when something has happened that its tile should store.</summary>
    public bool CatchUp()
    {
        var before = (Source, Store, Burning, burnStart);
        UpdateBurnProgress();
        if (Progress >= 1) FinishProducts(Now);
        if (Source.IsEmpty) PutOut();
        TryStartBurnFromStore();
        return before != (Source, Store, Burning, burnStart);
    }

    /// <summary>When the fire will be out if nobody comes: for want of fuel, or of anything to melt.</summary>
    public float BurnsUntil
    {
        get
        {
            if (!IsBurning || Source.IsEmpty) return 0;
            float work = Source.Pieces - fraction, pieceLasts = burnStart + Burning.BurnTime;
            if (IsProducing)
            {
                float workLasts = preOutputTimePoint + work * Recipe.Time;
                if (workLasts <= pieceLasts) return workLasts;
                work -= (pieceLasts - preOutputTimePoint) / Recipe.Time;
            }

            var stored = FuelInfoProvider.Instance.Get(Store.ItemId);
            var next = RecipeWith(stored);
            float fuelLasts = pieceLasts + Store.Pieces * stored.BurnTime;
            return CanMake(next) ? Math.Min(fuelLasts, pieceLasts + work * next.Time) : fuelLasts;
        }
    }

    bool CanLightFromStore => !Source.IsEmpty && !Store.IsEmpty && FuelInfoProvider.Instance.IsFuel(Store.ItemId);

    void TryStartBurnFromStore()
    {
        if (!IsBurning && CanLightFromStore) Light(TakeFromStore());
    }

    /// <summary>Settles each piece that has burnt out. The next one began at that very moment, with its own heat.</summary>
    void UpdateBurnProgress()
    {
        while (IsBurning && Now > burnStart + Burning.BurnTime)
        {
            float end = burnStart + Burning.BurnTime;
            SettlePiece(end);
            burnStart = end;
            if (CanLightFromStore) Burning = FuelInfoProvider.Instance.Get(TakeFromStore());
            else PutOut();
        }
    }

    int TakeFromStore()
    {
        int fuelId = Store.ItemId;
        Store = Store.Without(1);
        return fuelId;
    }

    void Light(int fuelId)
    {
        Burning = FuelInfoProvider.Instance.Get(fuelId);
        burnStart = preOutputTimePoint = Now;
    }

    void PutOut()
    {
        if (!IsBurning) return;
        Burning = Table<FuelInfo>.None;
        burnStart = 0;
        preOutputTimePoint = Now;
    }

    /// <summary>The time in which nothing could be made does not count. From one recipe to another the work goes on.</summary>
    void RestartIfIdleBefore(FurnaceInfo before)
    {
        if (before != Recipe && (before.Id == 0 || Recipe.Id == 0)) preOutputTimePoint = Now;
    }

    /// <summary>When the work that is not yet counted began: under the previous piece of fuel at the earliest.</summary>
    float WorksSince => Math.Max(burnStart - Recipe.Time, preOutputTimePoint);

    float ProductsUntil(float time) => (time - WorksSince) / Recipe.Time;

    /// <summary>Counts the work of the burning piece up to its end.</summary>
    void SettlePiece(float end)
    {
        if (end <= burnStart || end < preOutputTimePoint) return;
        if (IsProducing) FinishProducts(end);
        if (IsProducing) fraction += ProductsUntil(end);
        preOutputTimePoint = end;
    }

    /// <summary>
    /// Takes out what is done by this time. The next product began when the last one ended and not when somebody looks, or each
    /// would take a part of a frame longer, and the last would miss the end of its fuel.
    /// </summary>
    void FinishProducts(float time)
    {
        int finished = Math.Min((int)(fraction + ProductsUntil(time)), Source.Pieces);
        if (finished == 0) return;

        preOutputTimePoint = WorksSince + (finished - fraction) * Recipe.Time;
        fraction = 0;
        outputFurnaceInfo = Recipe;
        outputTimes += finished;
        Source = Source.Without(finished);

        var (itemId, count) = outputFurnaceInfo.Output;
        if (!IsLentToGuest) AchievementService.Instance.Report(AchievementConditionType.SmeltItem, itemId, finished * count);
    }
}
