namespace Thornveil;

/// <summary>In a room only the host's furnaces burn; the others see what he sends.</summary>
public static class FurnaceHostSimulator
{
    /// <summary>A furnace in which nothing has happened is neither written nor sent.</summary>
    public static void CatchUpAndPersist(Cell root)
    {
        var furnace = new FurnaceModel(new(root.ExtraData)) { IsLentToGuest = ContainerSyncSystem.Instance.IsLentToGuest(root) };
        if (furnace.CatchUp()) ContainerSyncSystem.Persist(root, furnace.CreateTileData());
    }

    /// <summary>
    /// What becomes of the record that a guest has sent: counts within bounds, and no times from the future. His bag fits that
    /// record, so whatever has melted here since he saw it is dropped, and melts again from what he has left.
    /// </summary>
    public static TileFurnaceExtraData Judge(TileFurnaceExtraData current, TileFurnaceExtraData requested)
    {
        float now = FurnaceModel.Now;
        requested.preOutputTimePoint = Math.Clamp(requested.preOutputTimePoint, 0, now);
        requested.burningFuelItemBurnStartTimePoint = Math.Clamp(requested.burningFuelItemBurnStartTimePoint, 0, now);

        requested.srcItemNum = Bounded(requested.srcItemId, requested.srcItemNum, current.srcItemNum + (int)current.outputTimes);
        requested.storeFuelItemNum = Bounded(requested.storeFuelItemId, requested.storeFuelItemNum, current.storeFuelItemNum);
        requested.outputTimes = requested.outputTimes > 0 ? Math.Min(requested.outputTimes, current.outputTimes) : 0;

        var furnace = new FurnaceModel(requested) { IsLentToGuest = true };
        furnace.CatchUp();
        return furnace.CreateTileData();
    }

    /// <summary>Alone or as the host one can pile up more than a stack, and that is not taken away.</summary>
    static int Bounded(int itemId, int sent, int before) =>
        Math.Clamp(sent, 0, Math.Max(ConfigManager.Instance.GetItemDataByItemId(itemId).StackMax, before));
}
