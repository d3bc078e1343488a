using Engine.Interface;

namespace Thornveil;

public sealed record EncyclopediaToastArgs(CollectionDefinition Entry) : ViewArgs(nameof(PanelEncyclopediaToast));

/// <summary>Comes in from the right.</summary>
public sealed class PanelEncyclopediaToast() : ToastView<EncyclopediaToastArgs>(sound: 156, slideSeconds: 0.25f, staySeconds: 2)
{
    const float HiddenOffsetX = 460;

    protected override Vector2 HiddenPosition(Vector2 visible) => visible + new Vector2(HiddenOffsetX, 0);

    protected override void OnAppearStart()
    {
        base.OnAppearStart();
        var entry = Args.Entry;
        Find<Label>("Toast/Text (1)").Text = "发现新的" + CollectionDefinition.GetCategoryName(entry.Category);
        Fill(entry.DisplayName, entry.Sprite == "" ? null : AtlasFacade.Instance.GetSprite(entry.IconAtlas, entry.Sprite));
    }
}
