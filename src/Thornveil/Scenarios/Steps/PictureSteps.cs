using Engine.Entities;
using Engine.Graphics;
using ThornveilRenderCameraComponent;
using ThornveilRenderCameraSystem;
using ThornveilTileComponent;

namespace Thornveil.Scenarios;

sealed class LookStep() : Step("look at I J", "take the camera from the player, put it there, and wait for the picture")
{
    /// <summary>Asking, building, composing, and the lamps' switches and rays.</summary>
    const int FramesToAPicture = 5;

    public override void Play(Words words, ScenarioPlayer player)
    {
        var (row, column) = (words.Float(), words.Float());
        HoldCameraAt(new(column, row));
        player.Frames(FramesToAPicture);
    }

    public static void HoldCameraAt(Vector2 place)
    {
        World.Default!.GetSystem<RenderCameraMoveSystem>().Enabled = false;
        RenderManager.Instance.CameraPlace = place;
    }
}

sealed class TravelStep() : Step("travel to J", "set the player down on the land of that column, and wait for the landscape")
{
    const int FramesToSettle = 120;

    public override void Play(Words words, ScenarioPlayer player)
    {
        int column = words.Int();
        var cell = TileManager.Instance.Grid[TileManager.groundHeightArray[column], column];
        while (cell.IsFullBlock || cell.Above.IsFullBlock) cell = cell.Above;
        Actors.Entities.PlaceUnit(Actors.Find("player"), cell.Corner + Vector2.UnitX / 2);
        player.Frames(FramesToSettle);
    }
}

sealed class ZoomStep() : Step("zoom SCALE", "from 0.6, near, to 1.5, far")
{
    public override void Play(Words words, ScenarioPlayer player) => RenderManager.Instance.ViewScale = words.Float();
}

sealed class RenderReadings : IReadings
{
    public IEnumerable<Reading> All =>
    [
        new("drawn-cells", "how many cells are in the window of the picture", _ => Count<RenderTileSignComponent>()),
        new("drawn-walls", "the same for walls", _ => Count<RenderWallSignComponent>()),
        new("cell-pictures", "how many tiles and walls have a render entity", _ => Count<CellPictureComponent>()),
        new("lights", "how many there are, dark ones included", _ => Count<TileLightMeshComponent>()),
        new("tile-views", "how many tiles a scene object shows", _ => TileManager.Instance.ViewCount),
        new("drawables", "how many things the cameras may draw", _ => DrawList.Count),
    ];

    static int Count<T>() where T : struct, IComponent => World.Default!.Entities.Store<T>().Count;
}
