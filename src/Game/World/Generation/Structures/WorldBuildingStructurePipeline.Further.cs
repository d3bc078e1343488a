namespace Thornveil.WorldGeneration;

// Ways of placing that a new world does not use, and the older list of structures. The game ships no packages for it.
public sealed partial class WorldBuildingStructurePipeline
{
    const int MountainRoomJ = 1489, MountainRoomSinking = 5;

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

    public void TryFlatSurface(Structure structure, SurfaceScan scan) =>
        Placed(inserter.InsertOnFlatSurface(structure, scan, ref random), $"地表嵌入失败 {structure.ResourcePath}");

    public void TrySavannaGiantTree(Structure tree) =>
        Placed(inserter.InsertSavannaGiantTree(tree, 276, 620, ref random), "草原巨木嵌入失败");

    public void TryMountainRoom(Structure room) =>
        Placed(inserter.InsertAbsolute(room, world.G(MountainRoomJ) - MountainRoomSinking, MountainRoomJ), "雪山小屋嵌入失败");

    public void TryAbsolute(Structure structure, int originI, int originJ) =>
        Placed(inserter.InsertAbsolute(structure, originI, originJ), $"固定坐标嵌入失败 {structure.ResourcePath}");

    public void TryNearSpawn(
        Structure structure, int spawnDistance, int distanceTolerance, int maxGroundSlope, bool preferRight) =>
        Placed(inserter.InsertNearSpawn(
            structure, world.BirthPointJ, spawnDistance, distanceTolerance, maxGroundSlope, preferRight),
            $"出生点附近嵌入失败 {structure.ResourcePath}");

    Action Buried(string name, int count, Range rows) => Step(name, room => TryUndergroundCopies(room, count, rows));
}
