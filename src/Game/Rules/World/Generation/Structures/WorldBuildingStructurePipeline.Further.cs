namespace Thornveil.WorldGeneration;

// Ways of placing that a new world does not use, and a second list of structures, for which the game ships no packages.
public sealed partial class WorldBuildingStructurePipeline
{
    const int MountainRoomJ = 1489, MountainRoomSinking = 5;
    const int GiantTreeJMin = 276, GiantTreeJMax = 620;

    static readonly Range DeepCaveRows = 60..250;

    public List<Action> PlanLegacyPcStructures() =>
    [
        Step("Villiage", village => TryFlatSurface(village, new(2050, 2100, 2200))),
        Step("Savanna Giant Tree", TrySavannaGiantTree),
        Buried("Underground Room A", 3, CaveRows),
        Buried("Underground Room B", 3, CaveRows),
        Buried("Underground Room C", 3, CaveRows),
        Buried("Underground Toilet", 7, CaveRows),
        Buried("Underground Storehouse", 2, CaveRows),
        Buried("Underground Quarters", 2, CaveRows),
        Buried("Underground Room D", 3, DeepCaveRows),
        Buried("Underground Room E", 3, DeepCaveRows),
        Step("Mountain Room", TryMountainRoom),
        Step("GroundRoom_A", room => TryFlatSurface(room, new(1550, 1650, 1650))),
        Step("GroundRoom_B", room => TryFlatSurface(room, new(670, 850, 850))),
        Step("TestForNew", place => TryAbsolute(place, 450, 450)),
    ];

    public void TryFlatSurface(Structure structure, SurfaceScan scan)
    {
        if (!inserter.TryInsertOnFlatSurface(structure, scan, ref random, out string error))
            Warn($"地表嵌入失败 {structure.ResourcePath}: {error}");
    }

    public void TrySavannaGiantTree(Structure tree)
    {
        if (!inserter.TryInsertSavannaGiantTree(tree, GiantTreeJMin, GiantTreeJMax, ref random, out string error))
            Warn($"草原巨木嵌入失败: {error}");
    }

    public void TryMountainRoom(Structure room)
    {
        if (!inserter.TryInsertAbsolute(room, world.G(MountainRoomJ) - MountainRoomSinking, MountainRoomJ, out string error))
            Warn($"雪山小屋嵌入失败: {error}");
    }

    public void TryAbsolute(Structure structure, int originI, int originJ)
    {
        if (!inserter.TryInsertAbsolute(structure, originI, originJ, out string error))
            Warn($"固定坐标嵌入失败 {structure.ResourcePath}: {error}");
    }

    public void TryNearSpawn(Structure structure, int spawnDistance, int distanceTolerance, int maxGroundSlope, bool preferRight)
    {
        if (!inserter.TryInsertNearSpawn(
                structure, world.BirthPointJ, spawnDistance, distanceTolerance, maxGroundSlope, preferRight, out string error))
            Warn($"出生点附近嵌入失败 {structure.ResourcePath}: {error}");
    }

    Action Buried(string name, int count, Range rows) => Step(name, room => TryUndergroundCopies(room, count, rows));
}
