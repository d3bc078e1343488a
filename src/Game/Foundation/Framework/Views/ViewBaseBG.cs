using Engine.Animation;
using Engine.Interface;
using Engine.Scene;

namespace Vesk.Framework;

/// <summary>
/// What lies behind a view's skin and takes the touches beside it: nothing to see, a dark veil, or all else blurred.
/// </summary>
sealed class ViewBaseBG
{
    const string BG_NAME = "BGImage";
    const float BG_ALPHA_1 = 0.75f;

    /// <summary>Over the blur, so that paper stands out against a bright sky as well.</summary>
    static readonly Color Dusk = Color.Parse("#1E1030").WithAlpha(0.45f);

    readonly ViewBase view;
    readonly Image? image;
    readonly Color veil = Color.Clear;
    readonly bool blurs;

    public ViewBaseBG(ViewBase view)
    {
        this.view = view;
        var style = view.attri.bgStyle;
        if (!Enum.IsDefined(style)) Log.Error($"不支持的ByStyle:{view.attri.name}");
        if (style == BgStyle.None || !Enum.IsDefined(style)) return;

        blurs = style is BgStyle.Blur_Modal or BgStyle.Blur_Close;
        if (blurs) veil = Dusk;
        else if (style is BgStyle.BlackAlpha_Modal or BgStyle.BlackAlpha_Close) veil = Color.Black.WithAlpha(BG_ALPHA_1);

        image = view.AddCover(BG_NAME).Add(new Image { Color = veil.WithAlpha(0), TakesPointers = true });
        image.Object.SiblingIndex = 0;
        if (style is BgStyle.None_Close or BgStyle.BlackAlpha_Close)
            image.Object.Add(new ClosingGround(view, isSeenThrough: style == BgStyle.None_Close));
    }

    public void FadeIn(float seconds)
    {
        if (blurs) view.Object.Layer = Canvas.AboveBlurLayer;
        WantBlur(true);
        Fade(veil, seconds);
    }

    public void FadeOut(float seconds, bool staysAboveBlur = false)
    {
        if (blurs && !staysAboveBlur) view.Object.Layer = Canvas.OrdinaryLayer;
        StopBlurring();
        Fade(veil.WithAlpha(0), seconds);
    }

    public void StopBlurring() => WantBlur(false);

    void WantBlur(bool wanted)
    {
        if (blurs && Facade.HasInstance) Facade.Instance.ViewCore.WantBlur(view, wanted);
    }

    void Fade(Color to, float seconds)
    {
        if (image is null) return;
        Tweens.Kill(image);
        if (seconds == 0) image.Color = to;
        else Tween.To(() => image.Color, to, seconds, color => image.Color = color).Eased(Ease.OutQuad).Unscaled().BoundTo(image);
    }

    /// <summary>A click beside the view closes it. Where it hides nothing, a button that is clicked there also works.</summary>
    sealed class ClosingGround(ViewBase view, bool isSeenThrough) : Behaviour, IClickHandler
    {
        public void OnPointerClick(PointerEvent pointer)
        {
            if (view.bgClickCloseDisable) return;
            if (isSeenThrough && ButtonAt(pointer.Position) is { } button && button == ButtonAt(pointer.PressPosition))
                Pointers.PassOn<IClickHandler>(Object, pointer, static (next, pointer) => next.OnPointerClick(pointer));
            view.HideSelf();
        }

        /// <summary>What would take the click if this ground were not there.</summary>
        SceneObject? ButtonAt(Vector2 point) =>
            Pointers.HandlerOf<IClickHandler>(Pointers.NodesAt(point).SkipWhile(node => node != Object).ElementAtOrDefault(1));
    }
}
