using Engine.Resources;
using Thornveil.WorldGeneration;

namespace Thornveil.Tests;

public class OlderStructureListTests() : GameFixture(WorldSize.Standard.Height, WorldSize.Standard.Width)
{
    const int Ground = 300;

    [Fact]
    public void WhoeverShipsItsPackagesGetsEveryStructureOfTheOlderList()
    {
        (string Name, int Copies)[] wanted =
        [
            ("Villiage", 1), ("Savanna Giant Tree", 1), ("Underground Room A", 3), ("Underground Room B", 3),
            ("Underground Room C", 3), ("Underground Toilet", 7), ("Underground Storehouse", 2), ("Underground Quarters", 2),
            ("Underground Room D", 3), ("Underground Room E", 3), ("Mountain Room", 1), ("GroundRoom_A", 1), ("GroundRoom_B", 1),
            ("TestForNew", 1),
        ];
        const string Folder = WorldBuildingResourceLoader.Folder;
        foreach (var (name, _) in wanted) Assets.Redirect(Folder + name, Folder + "ALL-StrawA");
        EnterEmptyWorld();
        var world = new WorldDraft(Grid, seed: 1);
        Array.Fill<ushort>(TileManager.groundHeightArray, Ground);
        foreach (var cell in Grid.Box(Ground - 10, 0, 10, Grid.Width)) cell.WriteWall(WallTypeConst.NatureMud);

        var pipeline = new WorldBuildingStructurePipeline(world, new(1));
        pipeline.PlanLegacyPcStructures().ForEach(step => step());

        Assert.Empty(Complaints);
        var placed = pipeline.Results.CountBy(place => place.resourcePath[Folder.Length..]);
        Assert.Equal(wanted, placed.Select(kind => (kind.Key, kind.Value)));
    }
}
