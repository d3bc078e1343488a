using static Thornveil.BiomeManager;

namespace Thornveil.WorldGeneration;

/// <summary>One baobab in every 64 columns of the two coasts, where there is space for it.</summary>
static class Baobabs
{
    const int WindowWidth = 64, LeftMargin = 6, RightMargin = 11;

    static readonly Block Baobab = Blocks.Plant(TileStateConst.BAOBAB);

    public static void GenerateCoastBaobabs(WorldDraft world)
    {
        PlantCoast(world, COAST_LEFT_MIN, COAST_LEFT_MAX);
        PlantCoast(world, COAST_RIGHT_MIN, COAST_RIGHT_MAX);
    }

    static void PlantCoast(WorldDraft world, int from, int below)
    {
        int last = Math.Min(below, world.Width) - RightMargin;
        for (int window = from + LeftMargin; window <= last; window += WindowWidth)
        {
            int places = Math.Min(WindowWidth, last - window + 1), first = (int)(world.GroundR(window) * places);
            for (int n = 0; n < places; n++)
                if (TryPlantColumn(world, window + (first + n) % places)) break;
        }
    }

    /// <summary>On the highest soft ground of the column: a shell's back, but not over its edge, or the beach below it.</summary>
    static bool TryPlantColumn(WorldDraft world, int j)
    {
        for (int i = world.G(j) + 1; i > 0; i--)
            if (world.IsOpen(i, j) && Decoration.IsSoft(world.TileAt(i - 1, j)))
                return TileSupport.CanStand(new(world.Grid[i, j], Baobab.Data)) && world.TryPlace(i, j, Baobab);
        return false;
    }
}
