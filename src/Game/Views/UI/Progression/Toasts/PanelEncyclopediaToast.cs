using Engine.Interface;

namespace Thornveil;

public sealed record EncyclopediaToastArgs(CollectionDefinition Entry) : ViewArgs(nameof(PanelEncyclopediaToast));

/// <summary>Comes in from the right.</summary>
public sealed class PanelEncyclopediaToast() : ToastView<EncyclopediaToastArgs>(sound: 156, slideSeconds: 0.25f, staySeconds: 2)
{
    const float HiddenOffsetX = 460, FootMargin = 8;

    /// <summary>Moves the banner from its own place to the middle of the screen's foot.</summary>
    Vector2 wayToFoot;

    protected override Vector2 HiddenPosition(Vector2 visible) => visible + new Vector2(HiddenOffsetX, 0);

    protected override void OnInitDone()
    {
        base.OnInitDone();
        var banner = Banner.BoundsIn(skin);
        wayToFoot = new(-banner.Center.X, skin.Rect().Rect.Bottom + FootMargin - banner.Bottom);
    }

    // Most panels lie where the banner would. The map's tools are at the foot.
    protected override void OnLateUpdate()
    {
        if (!skinActive) return;
        bool isInTheWay = IsOverPanel ? GetView<PanelMiniMap>() is null : IsOverBag;
        skin.Rect().AnchoredPosition = isInTheWay ? wayToFoot : Vector2.Zero;
    }

    protected override void OnAppearStart()
    {
        base.OnAppearStart();
        var entry = Args.Entry;
        Find<Label>("Toast/Text (1)").Text = "发现新的" + entry.KindName;
        Fill(entry.DisplayName, entry.Sprite == "" ? null : AtlasFacade.Instance.GetSprite(entry.IconAtlas, entry.Sprite));
    }
}
