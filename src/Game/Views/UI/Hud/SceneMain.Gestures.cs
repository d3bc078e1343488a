using Engine.Graphics;
using Engine.Input;
using Engine.Interface;
using Engine.Time;
using ThornveilFortressGuardianSystem;

namespace Thornveil;

// Fingers on the world itself: taps, building under the magnifier, and the pinch that zooms.
public sealed partial class SceneMain
{
    SceneMainUIEvent gestures = null!;

    /// <summary>Of two fingers in the lesson on the pinch, in the last frame.</summary>
    float? fingersDistance;

    void InitPointerEvent()
    {
        gestures = Find<SceneMainUIEvent>("pointerEvent");
        gestures.onTouchPointerDown = OnPointerDown;
        gestures.onTouchPointerLongPress = input.OnLongPressInBuildMode;
        gestures.onTouchPointerKeepPress = input.OnKeepPressInBuildMode;
        gestures.onTouchPointerUp = OnPointerUp;
        gestures.onTouchPointerCancel = OnPointerCancel;
        gestures.onTwoTouchDragCallBack = OnTwoTouchDragCallBack;

        Listen(input, nameof(input.onBeginPressInBuildMode), FixMagnifier);
        Listen(input, nameof(input.onKeepPressInBuildMode), FixMagnifier);
        Listen(input, nameof(input.onBuildModeChange), (bool _) => HideMagnifier());
        Defer(() => PostEffectManager.Instance?.OnZoom(false, 0, 0));
    }

    void OnPointerDown(Vector2 screenPoint)
    {
        input.WorldTouchPos = Camera.Main!.ScreenToWorld(screenPoint);
        input.OnBeginPressInBuildMode(screenPoint);
    }

    void OnPointerUp(Vector2 screenPoint)
    {
        input.WorldTouchPos = Camera.Main!.ScreenToWorld(screenPoint);
        input.HasWorldClickThisFrame = true;
        World.Default!.GetSystem<FortressGuardianSystem>().TryActivateAt(input.WorldTouchPos);
        input.OnEndPressInBuildMode(screenPoint);
        HideMagnifier();
    }

    /// <summary>The ghost goes, and nothing is placed.</summary>
    void OnPointerCancel()
    {
        builder.CancelPress();
        HideMagnifier();
    }

    void OnTwoTouchDragCallBack(float ratio)
    {
        const float DeliberatePinch = 0.02f;
        RenderManager.Instance.ApplyPinchZoomRatio(ratio, Clock.UnscaledDelta);
        if (MathF.Abs(ratio - 1) > DeliberatePinch) GuideStep.Complete(GuideStep.MAIN_GUIDE_PINCH_ZOOM);
    }

    /// <summary>The lesson on the pinch counts fingers wherever they are: one may well be on its button.</summary>
    void TickWorldViewZoom()
    {
        var before = fingersDistance;
        fingersDistance = Guide.MainStep == GuideStep.MAIN_GUIDE_PINCH_ZOOM && Touches.All is [var one, var other, ..]
            ? Vector2.Distance(one.Position, other.Position)
            : null;
        if (gestures.IsPinching) return;
        if (before > 0 && fingersDistance / before is { } ratio) OnTwoTouchDragCallBack(ratio);
        else RenderManager.Current?.TickViewScaleInertia(Clock.UnscaledDelta);
    }

    /// <summary>A finger hides the cell that it builds on, so single blocks are placed under a lens.</summary>
    void FixMagnifier(Vector2 screenPoint)
    {
        bool isShown = Touches.AreInUse && !builder.ContinueMode;
        var lens = Find("Magnifier");
        lens.Active = isShown;
        lens.Box().AnchoredPosition = skin.Box().ScreenToLocal(screenPoint)!.Value;
        PostEffectManager.Instance?.OnZoom(isShown, screenPoint.X / Screen.Width, screenPoint.Y / Screen.Height);
    }

    void HideMagnifier()
    {
        Find("Magnifier").Active = false;
        PostEffectManager.Instance?.OnZoom(false, 0, 0);
    }
}
