using Engine.Entities;
using Engine.Graphics;
using ThornveilRenderCameraComponent;
using ThornveilTileComponent;

namespace Thornveil.Scenarios;

sealed class LookStep() : Step("look at I J", "put the camera there, in a world without a player, and wait for the picture")
{
    /// <summary>Asking, building, composing, and the lamps' switches and rays.</summary>
    const int FramesToAPicture = 5;

    public override void Play(Words words, ScenarioPlayer player)
    {
        var (row, column) = (words.Float(), words.Float());
        World.Default!.Entities.Get<Position>(RenderManager.Instance.CameraEntity).XY = new(column, row);
        player.Frames(FramesToAPicture);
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
        new("cell-pictures", "how many tiles and walls have a render entity", _ => Count<CellPictureComponent>()),
        new("lights", "how many there are, dark ones included", _ => Count<TileLightMeshComponent>()),
        new("drawables", "how many things the cameras may draw", _ => DrawList.Count),
    ];

    static int Count<T>() where T : struct, IComponent => World.Default!.Entities.Store<T>().Count;
}
