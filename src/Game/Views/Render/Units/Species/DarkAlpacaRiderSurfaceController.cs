using Engine.Animation;
using Engine.Scene;
using ThornveilCreatureSystem;
using static Thornveil.CreatureFigure;

namespace Thornveil;

/// <summary>The rider. His saddled alpaca is a second view below this one, and shares all that befalls him.</summary>
public sealed class DarkAlpacaRiderSurfaceController : CreatureSurfaceController
{
    public const string MountName = "alpaca";
    const string BlinkEffect = "PF_Fx_Blink", SparkEffect = "Rider_Spark";

    /// <summary>In tiles, from his hand.</summary>
    const float WeaponLength = 0.95f;

    public enum WeaponType { Sword, Spear }

    CreatureSurfaceController Mount => field ??= Object.Find(MountName)!.Get<CreatureSurfaceController>()!;

    public SceneObject Spark => field ??= LightSpark();

    public WeaponType Weapon
    {
        get;
        set
        {
            field = value;
            Outfit["Sword"] = value == WeaponType.Sword ? "Sword" : null;
            Outfit["Weapon"] = value == WeaponType.Spear ? "Spear" : null;
        }
    } = WeaponType.Spear;

    /// <summary>Only the puff of a blink. The rules ask for their own.</summary>
    public void Blink() => BlinkAt(Object.Position);

    public void BlinkAt(Vector3 position) =>
        EffectRenderer.PlayAt(Effects.Content[BlinkEffect], position).Object.LocalScale = new(Facing, 1);

    public override void Dress(EntityManager entities, Entity creature)
    {
        Mount.SetCreatureSkin("Dark");
        Mount.SetSaddle(ItemIDConst.ITEM_ID_DARK_ALPACA_SADDLE);
        Mount.Renderer.SortingOrder = Renderer.SortingOrder - 1;
    }

    public override void Follow(EntityManager entities, Entity creature)
    {
        // One that outlives him has become a creature, with a view of its own.
        Mount.Object.Active = !entities.GetOrDefault<DarkAlpacaDeathSpawnHandledComponent>(creature).leftItsMount;
        Mount.LoopAnimation = LoopAnimation;
        Mount.ActAnimation = ActAnimation is AnimationType.Injure_Front or AnimationType.Injure_Back ? ActAnimation : default;
        Mount.Facing = Facing;
        Mount.Opacity = Opacity;
        Mount.Highlighted = Highlighted;
        Mount.ApplySurfaceStateImmediate(BurnAmount, FreezeAmount, PetrifyAmount);
        if (entities.Get<CreatureSpineComponent>(creature).injured) Mount.IndicateInjure();
        Spark.Active = PetrifyAmount == 0 && LoopAnimation != AnimationType.Die;
    }

    SceneObject LightSpark()
    {
        var spark = new SceneObject(SparkEffect, Renderer.AddFollower("Weapon"))
        {
            LocalPosition = WeaponLength * Vector3.UnitX,
            Layer = RenderLayers.Creature,
        };
        spark.Add(new EffectRenderer { Effect = Effects.Content[SparkEffect] });
        return spark;
    }
}
