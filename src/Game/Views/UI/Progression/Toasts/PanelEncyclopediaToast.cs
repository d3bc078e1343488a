using Engine.Interface;

namespace Thornveil;

public sealed record EncyclopediaToastArgs(CollectionDefinition Entry) : ViewArgs(nameof(PanelEncyclopediaToast));

/// <summary>Comes in from the right, and into the left corner from the left, so that it slides over no title.</summary>
public sealed class PanelEncyclopediaToast() : ToastView<EncyclopediaToastArgs>(sound: 156, slideSeconds: 0.25f, staySeconds: 2)
{
    const float HiddenOffsetX = 460, Margin = 8;

    /// <summary>From its own place, which hangs on the upper right corner, to the upper left one.</summary>
    Vector2 WayToCorner => new Vector2(Banner.Size.X + Margin - skin.Box().Size.X, -Margin) - VisiblePosition;

    /// <summary>To the middle of the screen's foot.</summary>
    Vector2 WayToFoot =>
        new Vector2((Banner.Size.X - skin.Box().Size.X) / 2, Banner.Size.Y + Margin - skin.Box().Size.Y) - VisiblePosition;

    protected override Vector2 HiddenPosition =>
        VisiblePosition + new Vector2(WayAside() == WayToCorner ? -HiddenOffsetX : HiddenOffsetX, 0);

    // Most panels lie where the banner would, and what they answer stands below them. The map covers the corner as well.
    protected override Vector2 WayAside()
    {
        if (IsOverPanel) return GetView<PanelMiniMap>() is null ? WayToCorner : Vector2.Zero;
        return IsOverBag ? WayToFoot : Vector2.Zero;
    }

    protected override void OnAppearStart()
    {
        base.OnAppearStart();
        var entry = Args.Entry;
        Find<Label>("Toast/Text (1)").Text = "发现新的" + entry.KindName;
        Fill(entry.DisplayName, entry.Sprite == "" ? null : AtlasFacade.Instance.GetSprite(entry.IconAtlas, entry.Sprite));
    }
}
