namespace Thornveil.WorldGeneration;

/// <summary>The last two passes, which turn written cells into a world that can be played.</summary>
public sealed class Finishing(WorldDraft world)
{
    /// <summary>The top row of a cave pool is not quite full, so that its surface shows.</summary>
    public const byte GeneratedPartialWaterVolume = 204;

    /// <summary>Earth and stone are overgrown wherever they lie open, whatever earlier passes thought of them.</summary>
    public void GrowTurfInRow(int i)
    {
        for (int j = 0; j < world.Width; j++)
        {
            if (!world.IsMudOrStone(i, j)) continue;
            var (type, state) = world.TileAt(i, j);
            byte grown = TurfGrowthRules.GetInitialGeneratedState(type, state, world.IsFullBlock(i + 1, j));
            world.SetTile(i, j, new(type, grown));
        }
    }

    /// <summary>Gives a cell its components, its liquid and its fruit.</summary>
    public void InitializeCell(int index)
    {
        var cell = world.Grid[index];
        cell.Initialize(world.ShapeAt(cell.I, cell.J));

        switch (world.LiquidAt(cell.I, cell.J))
        {
            case GeneratedLiquid.Water: cell.WriteLiquids(byte.MaxValue, 0); break;
            case GeneratedLiquid.PartialWater: cell.WriteLiquids(GeneratedPartialWaterVolume, 0); break;
            case GeneratedLiquid.Lava: cell.WriteLiquids(0, byte.MaxValue); break;
        }

        if (cell.Data is { GenFruits: true, UpdateInfo: var (_, count, itemId, _) } && cell.Root == cell)
        {
            var fruit = new TileFruitData { fruitItemId = (uint)itemId, fruitItemCount = (uint)count };
            world.SetExtra(cell.I, cell.J, fruit.InCode());
        }
    }
}
