namespace ThornveilUnitSystem;

/// <summary>Lets the slime blocks wobble that have thrown somebody back.</summary>
[In<PresentationGroup>]
public sealed class UnitPhysicPresentationSystem : EntitySystem
{
    protected override void OnUpdate()
    {
        var bounces = World.GetSystem<UnitPhysicSystem>().Bounces;
        foreach (var (block, direction) in bounces) TileManager.Current?.ViewOf(block)?.Bounce(direction);
        bounces.Clear();
    }
}
