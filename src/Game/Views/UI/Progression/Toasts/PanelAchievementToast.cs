using Engine.Graphics;
using Engine.Interface;
using Engine.Resources;
using ThornveilCreatureSystem;

namespace Thornveil;

public sealed record AchievementToastArgs(AchievementDefinition Achievement) : ViewArgs(nameof(PanelAchievementToast));

/// <summary>Comes down from the top edge.</summary>
public sealed class PanelAchievementToast() : ToastView<AchievementToastArgs>(sound: 157, slideSeconds: 0.35f, staySeconds: 4.3f)
{
    const float HiddenTopMargin = 12;

    /// <summary>From its own place to the top edge, to below the guardian's health, and to below the player's feet.</summary>
    static readonly Vector2 WayToEdge = new(0, 76), WayBelowHealth = new(0, -180), WayToFeet = new(0, -504);

    const string OwnIcons = "AchievementIcons";

    protected override Vector2 HiddenPosition => VisiblePosition with { Y = Banner.Size.Y + HiddenTopMargin };

    protected override void OnAppearStart()
    {
        base.OnAppearStart();
        Fill(Args.Achievement.Name, IconOf(Args.Achievement));
    }

    // Panels have their title where the banner would be, and all that opens beside the bag reaches down to the player.
    protected override Vector2 WayAside()
    {
        if (IsOverPanel) return WayToEdge;
        if (IsOverBag) return WayToFeet;
        return World.Default!.GetSystem<FortressEncounterPresentationSystem>().ShowsHealth ? WayBelowHealth : Vector2.Zero;
    }

    /// <summary>A picture of its own, or else one from an atlas.</summary>
    static Sprite? IconOf(AchievementDefinition achievement)
    {
        string name = achievement is { IconAtlas: OwnIcons, Icon: not "" } ? achievement.Icon : $"{achievement.Id}";
        if (Assets.Find<Sprite>($"Thornveil/{OwnIcons}/{name}") is { } own) return own;
        string atlas = achievement.IconAtlas == "" ? AtlasName.Item : achievement.IconAtlas;
        return achievement.Icon == "" ? null : AtlasFacade.Instance.GetSprite(atlas, achievement.Icon);
    }
}
