using Engine.Graphics;
using Engine.Scene;
using static Thornveil.ConfigManager;

namespace Thornveil;

/// <summary>
/// Ties the main camera to an entity that the camera systems move, and owns the player's zoom, which scales both what
/// the camera sees and the window of cells that is drawn.
/// </summary>
public sealed class RenderManager(World ecsWorld, Camera mainCamera) : Manager<RenderManager>, IManager
{
    public const float ViewScaleMin = 0.6f, ViewScaleMax = 1.5f;

    const float INERTIA_DAMPING = 6, INERTIA_STOP_THRESHOLD = 0.002f;
    const float SmallestChange = 0.0001f, Negligible = 0.00001f;
    const float CameraSpeed = 20;
    const float ZoomPerNotch = 1.1f;
    const float StandardAspect = (float)RESOLUTION_WIDTH_STANARD / RESOLUTION_HEIGHT_STANARD;

    readonly float defaultOrthographicSize = mainCamera.OrthographicSize;
    float viewScale = 1, viewScaleVelocity;

    public Entity CameraEntity { get; private set; }

    /// <summary>The middle of the picture. While there is a local player, the camera's move system writes it anew.</summary>
    public Vector2 CameraPlace
    {
        get => ecsWorld.Entities.Get<Position>(CameraEntity).XY;
        set => ecsWorld.Entities.Get<Position>(CameraEntity).XY = value;
    }

    /// <summary>Sky and landscape hang below it, and go with it when the world is left.</summary>
    public BgCamera BgCamera { get; } = new SceneObject(nameof(BgCamera)) { Persistent = true }.Add<BgCamera>();

    /// <summary>The width and height that the camera sees, in world units.</summary>
    public Vector2 CameraFrustumSize => mainCamera.View.Size;

    /// <summary>A larger scale shows more of the world.</summary>
    public float ViewScale { get => viewScale; set => SetViewScale(value, keepVelocity: false); }

    public void Init()
    {
        Debug.Log("Init RenderManager");
        CameraEntity = ecsWorld.Entities.Create(new Position(mainCamera.Object.LocalPosition));
        ecsWorld.Entities.Add(CameraEntity, new RenderCameraMoveSpeedComponent(CameraSpeed));
        mainCamera.Object.GetOrAdd<GameObjectFollowEntity>().Entity = CameraEntity;
        BgCamera.Object.Add<ScreenWatch>();
        InputManager.Instance?.ActionPressed += Zoom;
        RefreshCameraFrustumAndRenderSize();
        Debug.Log($"frustumWidth = {CameraFrustumSize.X},frustumHeight = {CameraFrustumSize.Y}");
        Facade.Instance.SendCommand(nameof(RenderCtrl), RenderCtrl.CMDID_INIT);
    }

    public void Dispose()
    {
        mainCamera.OrthographicSize = defaultOrthographicSize;
        mainCamera.Object.Get<GameObjectFollowEntity>()?.DestroyNow();
        BgCamera.Object.DestroyNow();
        ecsWorld.Entities.Destroy(CameraEntity);
    }

    public void SetViewScale(float scale, bool keepVelocity)
    {
        if (!keepVelocity) viewScaleVelocity = 0;
        scale = InRange(scale);
        if (Math.Abs(scale - viewScale) < SmallestChange) return;
        viewScale = scale;
        RefreshCameraFrustumAndRenderSize();
    }

    /// <summary>One frame of a pinch; a ratio above 1, when the fingers part, zooms in.</summary>
    public void ApplyPinchZoomRatio(float ratio, float deltaTime)
    {
        if (ratio <= 0 || Math.Abs(ratio - 1) < Negligible) return;
        float target = InRange(viewScale / ratio);
        viewScaleVelocity = deltaTime > Negligible ? (target - viewScale) / deltaTime : 0;
        SetViewScale(target, keepVelocity: true);
    }

    /// <summary>One frame of the zoom coasting after the fingers have left.</summary>
    public void TickViewScaleInertia(float deltaTime)
    {
        if (deltaTime <= 0) return;
        if (Math.Abs(viewScaleVelocity) < INERTIA_STOP_THRESHOLD) viewScaleVelocity = 0;
        float next = viewScale + viewScaleVelocity * deltaTime;
        viewScaleVelocity *= MathF.Exp(-INERTIA_DAMPING * deltaTime);
        SetViewScale(next, keepVelocity: next is > ViewScaleMin and < ViewScaleMax);
    }

    /// <summary>After a change of the zoom or of the screen's shape: wider screens draw more columns.</summary>
    public void RefreshCameraFrustumAndRenderSize()
    {
        mainCamera.OrthographicSize = viewScale * defaultOrthographicSize;
        float columns = MathF.Ceiling(Screen.Aspect / StandardAspect * RENDER_CAMERA_SIZE_WIDTH_STANARD);
        var window = new RenderCameraSizeComponent(Scaled(columns), Scaled(RENDER_CAMERA_SIZE_HEIGHT_STANARD));
        if (ecsWorld.Entities.Exists(CameraEntity)) ecsWorld.Entities.Add(CameraEntity, window);
    }

    void Zoom(GameAction action)
    {
        if (InputManager.IsGameplayInputLocked) return;
        if (action == GameAction.ZoomIn) ViewScale /= ZoomPerNotch;
        if (action == GameAction.ZoomOut) ViewScale *= ZoomPerNotch;
    }

    int Scaled(float cells) => (int)MathF.Ceiling(cells * viewScale);

    static float InRange(float scale) => float.IsNaN(scale) ? ViewScaleMax : Math.Clamp(scale, ViewScaleMin, ViewScaleMax);

    sealed class ScreenWatch : Behaviour
    {
        Vector2 screenSize = Screen.Size;

        protected override void OnUpdate()
        {
            if (screenSize == Screen.Size) return;
            screenSize = Screen.Size;
            Current?.RefreshCameraFrustumAndRenderSize();
        }
    }
}
