using ThornveilCreatureSystem;
using static Thornveil.CreatureFigure;

namespace Thornveil;

/// <summary>The rider. His saddled alpaca is a second view below this one, and shares all that befalls him.</summary>
public sealed class DarkAlpacaRiderSurfaceController : CreatureSurfaceController
{
    public const string MountName = "alpaca";

    CreatureSurfaceController Mount => field ??= Object.Find(MountName)!.Get<CreatureSurfaceController>()!;

    public override void Dress(EntityManager entities, Entity creature)
    {
        Mount.SetCreatureSkin("Dark");
        Mount.SetSaddle(ItemIDConst.ITEM_ID_DARK_ALPACA_SADDLE);
        Mount.Renderer.SortingOrder = Renderer.SortingOrder - 1;
    }

    public override void Follow(EntityManager entities, Entity creature)
    {
        // One that outlives him has become a creature, with a view of its own.
        Mount.Object.Active = !entities.GetOrDefault<DeathSpawnHandledComponent>(creature).leftItsMount;
        Mount.LoopAnimation = LoopAnimation;
        Mount.ActAnimation = ActAnimation is AnimationType.Injure_Front or AnimationType.Injure_Back ? ActAnimation : default;
        Mount.Facing = Facing;
        Mount.Opacity = Opacity;
        Mount.Highlighted = Highlighted;
        Mount.ApplySurfaceStateImmediate(BurnAmount, FreezeAmount, PetrifyAmount);
        if (entities.Get<CreatureSpineComponent>(creature).injured) Mount.IndicateInjure();
    }
}
