using Thornveil.WorldGeneration;

namespace Worlds;

/// <summary>How often each structure finds a site: the measure for whoever changes the size of one.</summary>
static class Census
{
    public static void Take(uint seeds)
    {
        var found = new List<(uint Seed, string Name)>();
        for (uint seed = 1; seed <= seeds; seed++)
        {
            // The ground line would otherwise depend on that of the world before.
            Array.Clear(TileManager.groundHeightArray);
            TileManager.Instance.BuildGrid();
            var generator = new WorldGenerator(TileManager.Instance.Grid, seed);
            generator.Finish();
            found.AddRange(generator.Structures.Select(place => (seed, Path.GetFileName(place.resourcePath))));
        }

        foreach (var kind in found.GroupBy(place => place.Name).OrderBy(kind => kind.Key, StringComparer.Ordinal))
            Console.WriteLine($"{kind.Key,-22} {kind.Count(),4} copies, in {kind.Distinct().Count(),3} of {seeds} worlds");
    }
}
