namespace ThornveilUnitSystem;

/// <summary>Makes the slime blocks that have thrown somebody back wobble.</summary>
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
