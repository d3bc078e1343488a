using Engine.Animation;
using Engine.Graphics;
using Engine.Interface;

namespace Vesk.Framework;

/// <summary>
/// Moves a view's skin in and out. Both directions share one tween, so starting one ends the other, and it runs on
/// unscaled time, or a panel opened in a paused game would never appear.
/// </summary>
sealed class ViewTransition(ViewBase view, ViewBaseBG background)
{
    const float PopupSeconds = 0.45f, PopdownSeconds = 0.35f, MoveInSeconds = 0.3f, MoveOutSeconds = 0.2f, HoldSeconds = 0.5f;
    const float SmallestScale = 0.01f;

    /// <summary>In the order of the styles.</summary>
    static readonly Vector2[] Directions = [Vector2.UnitY, -Vector2.UnitY, -Vector2.UnitX, Vector2.UnitX];

    Tween? running;

    /// <summary>How the skin was last posed: a panel that is closed while still opening leaves from there.</summary>
    float away, alpha = 1;

    public void Appear(ShowStyle style, Action done)
    {
        if (!Enum.IsDefined(style) || style == ShowStyle.Undefined)
            Log.Error($"error showstyle in {view.attri.name},Please check views.xml");
        var side = SideOf((int)style);
        float seconds = style switch
        {
            ShowStyle.Popup => PopupSeconds,
            _ when side is null => 0,
            _ => MoveInSeconds,
        };
        var ease = style is ShowStyle.Popup or >= ShowStyle.MoveFromUp_EASE_OUT ? Ease.OutBack : Ease.OutQuad;

        background.FadeIn(seconds);
        Play(seconds, share => Pose(side, away: 1 - ease.At(share), alpha: Ease.OutQuad.At(share)), done);
    }

    public void Disappear(HideStyle style, Action done)
    {
        if (!Enum.IsDefined(style) || style == HideStyle.Undefined)
            Log.Error($"error hidestyle in {view.attri.name},Please check views.xml");
        if (style == HideStyle.Special)
        {
            background.FadeOut(HoldSeconds, staysAboveBlur: true);
            Play(HoldSeconds, _ => { }, done);
            return;
        }

        var side = SideOf((int)style);
        float seconds = style switch
        {
            HideStyle.Popdown => PopdownSeconds,
            _ when side is null => 0,
            _ => MoveOutSeconds,
        };
        var ease = style is HideStyle.Popdown or >= HideStyle.MoveToUp_EASE_OUT ? Ease.InBack : Ease.OutQuad;

        background.FadeOut(seconds);
        var (start, seen) = (away, alpha);
        Play(seconds, share => Pose(side, float.Lerp(start, 1, ease.At(share)), seen * (1 - Ease.OutQuad.At(share))), done);
    }

    /// <summary>Ends the running move without telling the view, and leaves the skin as it stands when shown.</summary>
    public void Stop()
    {
        if (running is null) return;
        running.Kill();
        running = null;
        (away, alpha) = (0, 1);
        view.skin.ToLocalDefault();
        view.skin.Get<OpacityGroup>()?.Alpha = 1;
    }

    /// <summary>Where a move begins or ends; null for a style that is no move.</summary>
    static Vector2? SideOf(int style) => style switch
    {
        >= (int)ShowStyle.MoveFromUp and <= (int)ShowStyle.MoveFromRight =>
            Directions[style - (int)ShowStyle.MoveFromUp] * Screen.Size,
        >= (int)ShowStyle.MoveFromUp_EASE_OUT and <= (int)ShowStyle.MoveFromRight_EASE_OUT =>
            Directions[style - (int)ShowStyle.MoveFromUp_EASE_OUT] * Screen.Size,
        _ => null,
    };

    void Play(float seconds, Action<float> show, Action done)
    {
        Stop();
        if (seconds == 0)
        {
            done();
            return;
        }
        show(0);
        running = Tween.To(0, 1, seconds, show).Eased(Ease.Linear).Unscaled().BoundTo(view).OnComplete(() =>
        {
            Stop();
            done();
        });
    }

    /// <param name="away">0 where the skin rests, 1 at the side or shrunk to nothing.</param>
    void Pose(Vector2? side, float away, float alpha)
    {
        (this.away, this.alpha) = (away, alpha);
        if (side is { } end) view.skin.SetLocalPosXY(end.X * away, end.Y * away);
        else view.skin.LocalScale = new(float.Lerp(1, SmallestScale, away));
        view.skin.GetOrAdd<OpacityGroup>().Alpha = alpha;
    }
}
