using static Thornveil.UnitBaseSurfaceController;

namespace Thornveil;

/// <summary>Follows a unit that is shown by a figure, and gives the figure the stuff that the unit is made of.</summary>
public abstract class FigureFollowEntity<TSurface> : ComponentFollowEntity where TSurface : UnitBaseSurfaceController
{
    readonly record struct Status(bool Burns, bool Freezes, bool IsStone);

    Status shown;

    public TSurface Surface => field ??= Object.Get<TSurface>()!;

    static ElementAppearanceOverride ElementOf(int unitIndex) => unitIndex switch
    {
        CreatureIDConst.ICE_CHEST or CreatureIDConst.ICE_ALPACA => ElementAppearanceOverride.Freeze,
        CreatureIDConst.LAVA_CHEST or CreatureIDConst.LAVA_ALPACA => ElementAppearanceOverride.Burn,
        CreatureIDConst.STONE_CHEST or CreatureIDConst.STONE_ALPACA => ElementAppearanceOverride.Petrify,
        _ => ElementAppearanceOverride.None,
    };

    /// <summary>What is stone by nature moves all the same; what was turned to stone does not.</summary>
    protected static void ShowElement(UnitBaseSurfaceController view, int unitIndex)
    {
        var element = ElementOf(unitIndex);
        view.SetElementAppearanceOverride(element, keepAnimationWhenPetrified: element == ElementAppearanceOverride.Petrify);
    }

    public override void Appear()
    {
        base.Appear();
        Surface.SkipBeginnings();
    }

    protected override void OnEntityChanged()
    {
        shown = new(Burns: false, Freezes: false, IsStone: Entities.Has<BuffPetrificationCpt>(Entity));
        ShowNature();
        Surface.ApplySurfaceStateImmediate(burn: 0, freeze: 0, petrify: shown.IsStone ? 1 : 0);
        Surface.ApplyElementAppearanceOverrideIfNeeded();
        Surface.ClearInjureIndicator();
        Surface.Highlighted = false;
        Surface.Opacity = 1;
    }

    protected void ShowBearing(bool faceLeft, float opacity, bool injured)
    {
        Surface.Facing = faceLeft ? -1 : 1;
        Surface.Opacity = opacity;
        ShowStatus();
        if (injured) Surface.IndicateInjure();
    }

    /// <summary>Only changes are passed on: a player's view answers each with a speech bubble.</summary>
    void ShowStatus()
    {
        var before = shown;
        shown = new(
            Entities.Has<BuffBurnCpt>(Entity), Entities.Has<BuffFrostCpt>(Entity), Entities.Has<BuffPetrificationCpt>(Entity));
        if (shown.Burns != before.Burns) Surface.BurnAmount = shown.Burns ? 1 : 0;
        if (shown.Freezes != before.Freezes) Surface.FreezeAmount = shown.Freezes ? 1 : 0;
        if (shown.IsStone == before.IsStone) return;
        ShowNature();
        Surface.PetrifyAmount = shown.IsStone ? 1 : 0;
    }

    /// <summary>Ice and lava that were turned to stone are stone, and stand still.</summary>
    void ShowNature() => ShowElement(Surface, shown.IsStone ? default : Entities.UnitIndex(Entity));
}
