namespace ThornveilTileSystem;

/// <summary>
/// Takes off the marks that no view has answered by the end of the frame. Placements wait for them to go, so without
/// this a world that nobody draws would take one tile a cell and never a second.
/// </summary>
[In<PresentationGroup>(Place.Last)]
public sealed class ReRenderMarkSweepSystem : EntitySystem
{
    readonly Query marked = new Query()
        .Any<ReRenderTileSignComponent, ReRenderWallSignComponent, TurfVisualUpdateComponent, HaveGameObjectBefore>();

    protected override void OnUpdate()
    {
        foreach (var cell in marked.Snapshot())
        {
            Entities.Remove<ReRenderTileSignComponent>(cell);
            Entities.Remove<ReRenderWallSignComponent>(cell);
            Entities.Remove<TurfVisualUpdateComponent>(cell);
            Entities.Remove<HaveGameObjectBefore>(cell);
        }
    }
}
