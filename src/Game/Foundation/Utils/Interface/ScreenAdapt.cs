using Engine.Graphics;
using Engine.Interface;
using Engine.Scene;

namespace Vesk.Utils;

/// <summary>
/// Sizes the canvas for the screen: one side is fixed, the other follows the screen's shape within limits. On a screen beyond
/// them the fixed side grows too, so that nothing is ever stretched, or else there are bars.
/// </summary>
public sealed class ScreenAdapt : CSharpSingle<ScreenAdapt>
{
    /// <summary>World units for each screen pixel of the interface.</summary>
    public const float canvasScaleDefault = 0.01f;

    readonly List<LayoutBox> applyedRectTrans = [];

    public float canvasSizeFixed { get; private set; } = 750;
    public bool canvasSizeFixedIsH { get; private set; }
    public float adaptAspectRatioMin { get; private set; } = 0.46082947f;
    public float adaptAspectRatioMax { get; private set; } = 0.5714286f;
    public bool topMaskWhileOverstepAspectRatio { get; private set; }

    /// <summary>Null unless the adaptation follows the screen.</summary>
    public ScreenResolution? screenResolution { get; private set; }

    public float adaptAspectRatio { get; private set; }
    public Vector2 canvasSize { get; private set; }

    /// <summary>World units for each canvas unit.</summary>
    public Vector2 canvasScale { get; private set; }

    /// <summary>The pixels that the canvas is spread over.</summary>
    public Rect cameraPixelRect { get; private set; }

    /// <summary>What a notch or a rounded corner hides at each edge, in canvas units.</summary>
    public float leftOffset => Screen.SafeArea.Left * canvasSize.X / Screen.Width;
    public float rightOffset => (Screen.Width - Screen.SafeArea.Right) * canvasSize.X / Screen.Width;
    public float bottomOffset => Screen.SafeArea.Bottom * canvasSize.Y / Screen.Height;
    public float topOffset => (Screen.Height - Screen.SafeArea.Top) * canvasSize.Y / Screen.Height;

    public void Init(
        bool dynamicAdapt, float fixedSize, bool fixedIsHeight, float aspectLimit0, float aspectLimit1, bool bars = false)
    {
        StopWatching();
        canvasSizeFixed = fixedSize;
        canvasSizeFixedIsH = fixedIsHeight;
        topMaskWhileOverstepAspectRatio = bars;
        adaptAspectRatioMin = Math.Min(aspectLimit0, aspectLimit1);
        adaptAspectRatioMax = Math.Max(aspectLimit0, aspectLimit1);
        if (dynamicAdapt)
        {
            screenResolution = new SceneObject(nameof(ScreenResolution)) { Persistent = true }.Add<ScreenResolution>();
            screenResolution.onResolutionChanged += Update;
        }
        Update();
    }

    /// <summary>Gives the root of a canvas its size and scale, now and after every change of the screen.</summary>
    public void ApplyRectTransform(LayoutBox root)
    {
        Apply(root);
        if (screenResolution is not null && !applyedRectTrans.Contains(root)) applyedRectTrans.Add(root);
    }

    public void CancelApppyRectTransform(LayoutBox root) => applyedRectTrans.Remove(root);

    public override void Dispose()
    {
        StopWatching();
        base.Dispose();
    }

    /// <summary>Measures the screen again and passes the result on to the canvases that follow it.</summary>
    public void Update()
    {
        adaptAspectRatio = Math.Clamp(Screen.Aspect, adaptAspectRatioMin, adaptAspectRatioMax);
        canvasSize = canvasSizeFixed * (canvasSizeFixedIsH ? new Vector2(adaptAspectRatio, 1) : new(1, 1 / adaptAspectRatio));
        var stretch = Screen.Size / canvasSize;
        if (!topMaskWhileOverstepAspectRatio)
        {
            stretch = new(Math.Min(stretch.X, stretch.Y));
            canvasSize = Screen.Size / stretch;
        }

        canvasScale = (topMaskWhileOverstepAspectRatio ? Vector2.One : stretch) * canvasScaleDefault;
        cameraPixelRect = Rect.FromCenter(Screen.Size / 2,
            topMaskWhileOverstepAspectRatio ? canvasSize * Math.Min(stretch.X, stretch.Y) : Screen.Size);
        applyedRectTrans.ForEach(Apply);
    }

    void Apply(LayoutBox root)
    {
        root.Object.LocalScale = canvasScale;
        root.PreferredSize = canvasSize;
        root.Object.Get<Canvas>()?.Viewport = topMaskWhileOverstepAspectRatio ? cameraPixelRect : null;
    }

    void StopWatching()
    {
        screenResolution?.Object.DestroyNow();
        screenResolution = null;
        applyedRectTrans.Clear();
    }
}

/// <summary>Notices when the screen changes size.</summary>
public sealed class ScreenResolution : Behaviour
{
    Vector2 seen = Screen.Size;

    public event Action? onResolutionChanged;

    protected override void OnUpdate()
    {
        if (seen == Screen.Size) return;
        seen = Screen.Size;
        onResolutionChanged?.Invoke();
    }
}

public static class ScreenUtils
{
    public static Vector2 canvasSize => Adaptation?.canvasSize ?? Vector2.Zero;
    public static Vector2 canvasScale => Adaptation?.canvasScale ?? Vector2.Zero;

    static ScreenAdapt? Adaptation
    {
        get
        {
            if (ScreenAdapt.HasInstance) return ScreenAdapt.Instance;
            Log.Error("ScreenAdapt 未初始化");
            return null;
        }
    }

    public static Vector2 ScreenPointToUILocalPoint(LayoutBox uiTrans, Vector2 screenPoint) =>
        uiTrans.ScreenToLocal(screenPoint) ?? Vector2.Zero;
}
