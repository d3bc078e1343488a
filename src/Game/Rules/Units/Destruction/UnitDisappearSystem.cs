namespace ThornveilUnitSystem;

/// <summary>Fades units out and ends them when nothing is left. Those of other peers end when the room says so.</summary>
[In<UnitLifeGroup>]
public sealed class UnitDisappearSystem : EntitySystem
{
    [Gate]
    readonly Query fading = new Query().All<UnitIDComponent, UnitDisappearComponent>()
        .Any<CreatureSpineComponent, ItemSurfaceComponent, PlayerSpineComponent>()
        .None<UnitDestroyComponent>();

    protected override void OnUpdate()
    {
        foreach (var unit in fading)
        {
            ref var fade = ref Entities.Get<UnitDisappearComponent>(unit);
            fade.disappearTimer -= Time.Delta;
            bool isOver = fade.disappearTimer <= 0;
            if (isOver && !Entities.Has<UnLocalUnitComponent>(unit)) Commands.Add<UnitDestroyComponent>(unit);
            SetOpacity(unit, isOver ? 0 : fade.disappearTimer / fade.disappearTotalTime);
        }
    }

    void SetOpacity(Entity unit, float opacity)
    {
        if (Entities.TryGet(unit, out CreatureSpineComponent figure))
            Entities.Add(unit, figure with { opacity = opacity, injured = false });
        else if (Entities.Has<ItemSurfaceComponent>(unit)) Entities.Get<ItemSurfaceComponent>(unit).opacity = opacity;
        else Entities.Get<PlayerSpineComponent>(unit).opacity = opacity;
    }
}
