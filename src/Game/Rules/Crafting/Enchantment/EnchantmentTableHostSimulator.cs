using static Thornveil.EnchantmentConst;

namespace Thornveil;

/// <summary>In a room only the host's enchantment tables work; the others see what he sends.</summary>
public static class EnchantmentTableHostSimulator
{
    /// <summary>Returns the progress; null for a table that has no work.</summary>
    public static float? Tick(Cell root, float seconds)
    {
        var table = new EnchantmentModel(new(root.ExtraData));
        if (!table.IsProducing) return null;
        if (table.Tick(seconds)) TileManager.Instance.ViewOf(root)?.ShowWorkDone();
        ContainerSyncSystem.Persist(root, table.Data);
        return table.Progress;
    }

    /// <summary>
    /// A guest's record may be behind the host's, so one change is taken from it: the first material that was put in, or else
    /// the first thing that was taken out.
    /// </summary>
    public static TileEnchantmentExtraData MergeClientSlotUpdate(
        TileEnchantmentExtraData current, TileEnchantmentExtraData requested)
    {
        if (TookMaterialTooLate(current, requested)) return new() { slots = [requested.Input0, requested.Input1, default] };

        var table = new EnchantmentModel(current);
        var slots = Enumerable.Range(0, current.slots.Length);
        int changed = slots.Where(WasFilled).Concat(slots.Where(WasEmptied)).FirstOrDefault(-1);
        if (changed >= 0) table.SetSlot(changed, requested.slots[changed]);
        return table.Data;

        bool WasFilled(int index) => table.HasSpaceIn(index) && !requested.slots[index].IsEmpty;

        // A guest who still sees the materials has not taken the product: he does not know of it yet.
        bool WasEmptied(int index) => !current.slots[index].IsEmpty && requested.slots[index].IsEmpty
            && (index != OutputSlotIndex || (current.Input0, current.Input1) == (requested.Input0, requested.Input1));
    }

    /// <summary>It is in his bag, and the host has just used it up, so the work is undone.</summary>
    static bool TookMaterialTooLate(TileEnchantmentExtraData current, TileEnchantmentExtraData requested) =>
        !current.Output.IsEmpty && requested.Output.IsEmpty && requested.Input0.IsEmpty != requested.Input1.IsEmpty
        && (current.Input0, current.Input1) != (requested.Input0, requested.Input1);
}
