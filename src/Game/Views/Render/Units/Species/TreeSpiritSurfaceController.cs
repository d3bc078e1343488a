using static Thornveil.CreatureFigure;

namespace Thornveil;

/// <summary>In one of three colours; some carry a branch, and have clips of their own for it.</summary>
public sealed class TreeSpiritSurfaceController : CreatureSurfaceController
{
    bool hasWeapon;

    public override void Dress(EntityManager entities, Entity creature)
    {
        var looks = entities.GetOrDefault<TreeSpiritUnitComponent>(creature);
        hasWeapon = looks.hasWeapon == 1;
        SetCreatureSkin($"LV{Math.Clamp((int)looks.variety, 1, 3)}");
        Outfit["Weapon"] = hasWeapon ? "Tree Branch" : null;
    }

    protected override string ClipFor(AnimationType animation) =>
        hasWeapon && Clips.Has($"{animation}_Weapon") ? $"{animation}_Weapon" : base.ClipFor(animation);
}
