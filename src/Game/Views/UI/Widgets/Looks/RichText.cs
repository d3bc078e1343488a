using Engine.Input;
using Engine.Interface;
using Engine.Scene;

namespace Vesk.Utils.Components;

/// <summary>Makes the links in its node's label clickable. The label itself draws them, and inline pictures.</summary>
public sealed class RichText : Behaviour, IClickHandler
{
    /// <summary>With the link's target. A web address is opened as well.</summary>
    public Delegates.D_Str? onHrefClick;

    public void OnPointerClick(PointerEvent pointer)
    {
        if (Object.Box().ScreenToLocal(pointer.Position) is not { } point) return;
        if (Object.Get<Label>()?.LinkAt(point) is not { } link) return;
        onHrefClick?.Invoke(link);
        Desktop.OpenWebAddress(link);
    }
}

/// <summary>Makes the whole label of its node a link.</summary>
public sealed class TextLink : Behaviour, IClickHandler
{
    public Delegates.D_GO? SetOnClickLinkBack;

    public void CreateLink(bool isUnderLine)
    {
        if (Object.Get<Label>() is not { } label) return;
        label.TakesPointers = true;
        if (!isUnderLine || Object.Find("Underline") is not null) return;

        var underline = new SceneObject("Underline", Object) { Layer = Object.Layer };
        underline.Box().Stretch();
        var line = underline.Add(new Label { Text = "_", FontSize = label.FontSize, Color = label.Color });
        line.Alignment = label.Alignment;
        line.Text = new('_', Math.Max(1, Round.HalfToEven(label.PreferredWidth / line.PreferredWidth) - 1));
    }

    public void OnClickTableViewItem(SceneObject clicked) => SetOnClickLinkBack?.Invoke(clicked);

    public void OnPointerClick(PointerEvent pointer) => OnClickTableViewItem(Object);
}
