namespace Thornveil;

/// <summary>In a room only the host's furnaces burn; the others see what he sends.</summary>
public static class FurnaceHostSimulator
{
    /// <summary>Seconds by which a guest's clock may be ahead: it is set only now and then.</summary>
    const float ClockTolerance = 10;

    /// <summary>A furnace in which nothing has happened is neither written nor sent.</summary>
    public static void CatchUpAndPersist(Cell root)
    {
        var furnace = new FurnaceModel(new(root.ExtraData));
        if (furnace.CatchUp()) ContainerSyncSystem.Persist(root, furnace.CreateTileData());
    }

    /// <summary>What becomes of the record that a guest has sent: counts within bounds, and no times from the future.</summary>
    public static TileFurnaceExtraData Judge(TileFurnaceExtraData current, TileFurnaceExtraData requested)
    {
        float now = FurnaceModel.Now;
        if (!IsPast(requested.preOutputTimePoint) || !IsPast(requested.burningFuelItemBurnStartTimePoint)) return current;

        requested.srcItemNum = Bounded(requested.srcItemId, requested.srcItemNum, current.srcItemNum);
        requested.storeFuelItemNum = Bounded(requested.storeFuelItemId, requested.storeFuelItemNum, current.storeFuelItemNum);
        requested.outputTimes = requested.outputTimes > 0 ? Math.Min(requested.outputTimes, current.outputTimes) : 0;

        var furnace = new FurnaceModel(requested);
        furnace.CatchUp();
        return furnace.CreateTileData();

        bool IsPast(float time) => time >= 0 && time <= now + ClockTolerance;
    }

    /// <summary>Alone or as the host one can pile up more than a stack, and that is not taken away.</summary>
    static int Bounded(int itemId, int sent, int before) =>
        Math.Clamp(sent, 0, Math.Max(ConfigManager.Instance.GetItemDataByItemId(itemId).StackMax, before));
}
