using Engine.Interface;

namespace Thornveil;

public sealed record EncyclopediaToastArgs(CollectionDefinition Entry) : ViewArgs(nameof(PanelEncyclopediaToast));

/// <summary>Comes in from the right, and into the left corner from the left, so that it slides over no title.</summary>
public sealed class PanelEncyclopediaToast() : ToastView<EncyclopediaToastArgs>(sound: 156, slideSeconds: 0.25f, staySeconds: 2)
{
    const float HiddenOffsetX = 460, Margin = 8;

    /// <summary>Move the banner from its own place to the upper left corner, and to the middle of the screen's foot.</summary>
    Vector2 wayToCorner, wayToFoot;

    protected override Vector2 HiddenPosition(Vector2 visible) =>
        visible + new Vector2(WayAside() == wayToCorner ? -HiddenOffsetX : HiddenOffsetX, 0);

    protected override void OnInitDone()
    {
        base.OnInitDone();
        var banner = Banner.BoundsIn(skin);
        var screen = skin.Rect().Rect;
        wayToCorner = new(screen.Left + Margin - banner.Left, screen.Top - Margin - banner.Top);
        wayToFoot = new(-banner.Center.X, screen.Bottom + Margin - banner.Bottom);
    }

    // Most panels lie where the banner would, and what they answer stands below them. The map covers the corner as well.
    protected override Vector2 WayAside()
    {
        if (IsOverPanel) return GetView<PanelMiniMap>() is null ? wayToCorner : Vector2.Zero;
        return IsOverBag ? wayToFoot : Vector2.Zero;
    }

    protected override void OnAppearStart()
    {
        base.OnAppearStart();
        var entry = Args.Entry;
        Find<Label>("Toast/Text (1)").Text = "发现新的" + entry.KindName;
        Fill(entry.DisplayName, entry.Sprite == "" ? null : AtlasFacade.Instance.GetSprite(entry.IconAtlas, entry.Sprite));
    }
}
