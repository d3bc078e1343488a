using static Thornveil.CreatureFigure;

namespace Thornveil;

/// <summary>In one of three colours; some carry a branch, and have clips of their own for it.</summary>
public sealed class TreeSpiritSurfaceController : CreatureSurfaceController
{
    [Cache] static readonly TextCache<AnimationType> ArmedClips = new(animation => $"{animation}_Weapon");

    bool hasWeapon;

    public override void Dress(EntityManager entities, Entity creature)
    {
        var looks = entities.GetOrDefault<TreeSpiritUnitComponent>(creature);
        hasWeapon = looks.hasWeapon == 1;
        SetCreatureSkin((int)looks.variety switch { <= 1 => "LV1", 2 => "LV2", _ => "LV3" });
        Outfit["Weapon"] = hasWeapon ? "Tree Branch" : null;
        // The loop that is playing was chosen for whoever had this view before.
        ForceLoopAnimation(LoopAnimation);
    }

    protected override string ClipFor(AnimationType animation) =>
        hasWeapon && Clips.Has(ArmedClips[animation]) ? ArmedClips[animation] : base.ClipFor(animation);
}
