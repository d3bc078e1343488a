using static Thornveil.UnitBaseSurfaceController;

namespace Thornveil;

/// <summary>Follows a unit that is shown by a figure, and gives the figure the stuff that the unit is made of.</summary>
public abstract class FigureFollowEntity<TSurface> : ComponentFollowEntity where TSurface : UnitBaseSurfaceController
{
    public TSurface Surface => field ??= Object.Get<TSurface>()!;

    ElementAppearanceOverride Element => Entities.UnitIndex(Entity) switch
    {
        CreatureIDConst.ICE_CHEST or CreatureIDConst.ICE_ALPACA => ElementAppearanceOverride.Freeze,
        CreatureIDConst.LAVA_CHEST or CreatureIDConst.LAVA_ALPACA => ElementAppearanceOverride.Burn,
        CreatureIDConst.STONE_CHEST or CreatureIDConst.STONE_ALPACA => ElementAppearanceOverride.Petrify,
        _ => ElementAppearanceOverride.None,
    };

    protected override void OnEntityChanged()
    {
        // What is stone by nature moves all the same; what was turned to stone does not.
        Surface.SetElementAppearanceOverride(Element, keepAnimationWhenPetrified: Element == ElementAppearanceOverride.Petrify);
        Surface.ApplySurfaceStateImmediate(burn: 0, freeze: 0, petrify: Entities.Has<BuffPetrificationCpt>(Entity) ? 1 : 0);
        Surface.ApplyElementAppearanceOverrideIfNeeded();
        Surface.ClearInjureIndicator();
        Surface.Highlighted = false;
        Surface.Opacity = 1;
    }

    protected void ShowBearing(bool faceLeft, float opacity, bool injured)
    {
        Surface.Facing = faceLeft ? -1 : 1;
        Surface.Opacity = opacity;
        if (injured) Surface.IndicateInjure();
    }
}
