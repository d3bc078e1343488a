using static Thornveil.CreatureFigure;

namespace Thornveil;

/// <summary>In one of three colours; some carry a branch, and have clips of their own for it.</summary>
public sealed class TreeSpiritSurfaceController : CreatureSurfaceController
{
    [Cache] static readonly Dictionary<AnimationType, string> ArmedClips;

    bool hasWeapon;

    /// <summary>Unlike a field's initialiser this runs with the first view, and not in the middle of a fight.</summary>
    static TreeSpiritSurfaceController() =>
        ArmedClips = Enum.GetValues<AnimationType>().ToDictionary(animation => animation, animation => $"{animation}_Weapon");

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
        hasWeapon && ArmedClips.TryGetValue(animation, out string? clip) && Clips.Has(clip) ? clip : base.ClipFor(animation);
}
