using Engine.Entities;
using Engine.Graphics;
using Thornveil.MapEditor;
using Thornveil.WorldGeneration;
using ThornveilRenderCameraComponent;
using ThornveilWorldSystem;

namespace Thornveil.Scenarios;

sealed class VisitStructureStep() : Step("visit structure NAME", "put the player at its door and hold the camera on all of it")
{
    const int Surroundings = 8, FramesToSettle = 30;

    public override void Play(Words words, ScenarioPlayer player)
    {
        var world = World.Default!;
        string path = WorldBuildingResourceLoader.Folder + words.Text();
        var place = world.GetSystem<WorldGenerateTileSystem>().Structures.FirstOrDefault(placed => placed.resourcePath == path)
            ?? throw new StepFailure("this world has no such structure");

        var door = WorldBuildingResourceLoader.Load(path).Markers.First(marker => marker.type == MapMarkerType.SectionAnchor);
        world.Entities.PlaceUnit(UnitManager.Instance.GetLocalPlayer(),
            new(place.originJ + door.j + 0.5f, place.originI + door.i));
        HoldCamera(world, new Vector2(place.originJ, place.originI), new Vector2(place.width, place.height));
        player.Frames(FramesToSettle);
    }

    /// <summary>Further out than a player can zoom, if need be.</summary>
    static void HoldCamera(World world, Vector2 corner, Vector2 size)
    {
        float rows = Math.Max(size.Y + Surroundings, (size.X + Surroundings) / Screen.Aspect);
        var window = new RenderCameraSizeComponent((int)(rows * Screen.Aspect) + Surroundings, (int)rows + Surroundings);
        LookStep.HoldCameraAt(corner + size / 2);
        world.Entities.Add(RenderManager.Instance.CameraEntity, window);
        Camera.Main!.OrthographicSize = rows / 2;
    }
}

sealed class RaiseSkyIslandStep() : Step("raise sky island", "add the island, which a new world does not have")
{
    public override void Play(Words words, ScenarioPlayer player)
    {
        World.Default!.GetSystem<WorldGenerateTileSystem>().GenSkyIslands();
        player.Frames(2);
    }
}

sealed class StructureReadings : IReadings
{
    public IEnumerable<Reading> All =>
    [
        new("waiting-creatures", "how many creatures of structures wait for the player to come near",
            _ => WorldBuildingEntitySpawnCoordinator.PendingCreatures.Count),
    ];
}
