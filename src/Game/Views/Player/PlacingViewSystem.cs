namespace ThornveilPlayerSystem;

/// <summary>Shows the ghosts of what is about to be placed, and the grid of build mode.</summary>
[In<PresentationGroup>]
public sealed class PlacingViewSystem : EntitySystem
{
    readonly ItemPreview inHand = new(), inBuildMode = new();

    bool showsGrid;

    protected override void OnUpdate()
    {
        var building = World.GetSystem<BuildHandleSystem>();
        inHand.Follow(World.GetSystem<ItemHandleSystem>().Preview);
        inBuildMode.Follow(building.Preview);
        ShowGrid(building.IsBuilding);
    }

    protected override void OnStopRunning()
    {
        OnDestroy();
        ShowGrid(false);
    }

    protected override void OnDestroy()
    {
        inHand.Dispose();
        inBuildMode.Dispose();
    }

    void ShowGrid(bool isOn)
    {
        if (isOn != showsGrid) PostEffectManager.Instance?.OnBuildingGrid(isOn);
        showsGrid = isOn;
    }
}
