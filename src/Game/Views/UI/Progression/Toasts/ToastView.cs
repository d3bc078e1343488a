using Engine.Animation;
using Engine.Graphics;
using Engine.Interface;

namespace Thornveil;

/// <summary>A banner that slides in, stays a while and closes itself, even in a pause. It takes no touches.</summary>
public abstract class ToastView<TArgs>(int sound, float slideSeconds, float staySeconds) : ViewBase<TArgs> where TArgs : ViewArgs
{
    /// <summary>
    /// It fades only in this first part of its way, a moment: what it slides over must not shine through its words.
    /// </summary>
    const float FadingWay = 0.25f;

    const float ReturnSeconds = 0.3f;

    /// <summary>Of the banner on its way in and out, and of the whole when it steps aside.</summary>
    OpacityGroup opacity = null!, wholeOpacity = null!;

    protected LayoutBox Banner { get; private set; } = null!;

    /// <summary>Where the banner is when it has slid in.</summary>
    protected Vector2 VisiblePosition { get; private set; }

    /// <summary>A panel or a question stands in front of the world, not only beside it.</summary>
    protected static bool IsOverPanel => Views?.GetPanelViews_Active().Any(view => view.attri.bgStyle != BgStyle.None) == true;

    /// <summary>The bag and the chest beside it lie where banners would, and so do the cards of what is in them.</summary>
    protected bool IsOverBag => GetView<SceneMain>() is { InventoryIsOpen: true } or { IsInventoryLent: true };

    protected abstract Vector2 HiddenPosition { get; }

    /// <summary>From its own place to one where it covers nothing of what is open.</summary>
    protected abstract Vector2 WayAside();

    protected void Fill(string text, Sprite? icon)
    {
        Find<Label>("Toast/Text").Text = text;
        Find<Image>("Toast/Icon").Sprite = icon;
        Find("Toast/Icon").Active = icon is not null;
    }

    protected override void OnInitDone()
    {
        Banner = Find("Toast").Box();
        VisiblePosition = Banner.AnchoredPosition;
        opacity = Banner.Object.GetOrAdd<OpacityGroup>();
        opacity.TakesPointers = false;
        wholeOpacity = skin.GetOrAdd<OpacityGroup>();
    }

    protected override void OnAppearStart()
    {
        Slide(0);
        skin.Box().AnchoredPosition = WayAside();
    }

    /// <summary>A banner that leapt across the screen would draw the eye, so it appears anew.</summary>
    protected override void OnLateUpdate()
    {
        if (!skinActive || skin.Box().AnchoredPosition == WayAside()) return;
        skin.Box().AnchoredPosition = WayAside();
        Tweens.Kill(wholeOpacity);
        wholeOpacity.Alpha = 0;
        Tween.To(0, 1, ReturnSeconds, shown => wholeOpacity.Alpha = shown).Unscaled().BoundTo(wholeOpacity);
    }

    protected override void OnAppearDone()
    {
        AudioManager.Instance.PlayConfigured2DSound(sound);
        var show = new Sequence()
            .Then(Tween.To(0, 1, slideSeconds, Slide).Eased(Ease.OutCubic))
            .Wait(staySeconds)
            .Then(Tween.To(1, 0, slideSeconds, Slide).Eased(Ease.InCubic))
            .Unscaled().OnComplete(() => HideSelf());
        Defer(show.Kill);
    }

    void Slide(float shown)
    {
        Banner.AnchoredPosition = Vector2.Lerp(HiddenPosition, VisiblePosition, shown);
        opacity.Alpha = Scalar.Clamp01(shown / FadingWay);
    }
}
