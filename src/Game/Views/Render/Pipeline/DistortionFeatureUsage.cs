using Engine.Scene;

namespace Thornveil;

/// <summary>Whoever switches the passes of distortion and of the screen's copy.</summary>
public interface IDistortionSwitch
{
    void SetDistortionFeaturesActive(bool active);

    void SetGrabScreenActive(bool active);
}

/// <summary>
/// Counts who needs distortion or a copy of the screen, and tells the bound manager once, and then at each change.
/// </summary>
[ResetWithGame(nameof(Reset))]
public static class DistortionFeatureUsageRegistry
{
    static readonly HashSet<object> distortionUsers = [], grabScreenUsers = [];
    static IDistortionSwitch? manager;
    static bool? toldDistortion, toldGrabScreen;

    public static void SetDistortionActive(object? owner, bool active) => Set(distortionUsers, owner, active);

    public static void SetGrabScreenActive(object? owner, bool active) => Set(grabScreenUsers, owner, active);

    public static void Bind(IDistortionSwitch? newManager)
    {
        manager = newManager;
        toldDistortion = null;
        toldGrabScreen = null;
        Apply();
    }

    public static void Unbind(IDistortionSwitch oldManager)
    {
        if (manager != oldManager) return;
        oldManager.SetDistortionFeaturesActive(false);
        oldManager.SetGrabScreenActive(false);
        Bind(null);
    }

    public static void Reset()
    {
        distortionUsers.Clear();
        grabScreenUsers.Clear();
        Bind(null);
    }

    static void Set(HashSet<object> users, object? owner, bool active)
    {
        if (owner is not null && (active ? users.Add(owner) : users.Remove(owner))) Apply();
    }

    static void Apply()
    {
        if (manager is null) return;
        var distortion = distortionUsers.Count > 0;
        var grabScreen = grabScreenUsers.Count > 0;
        if (toldDistortion != distortion) manager.SetDistortionFeaturesActive(distortion);
        if (toldGrabScreen != grabScreen) manager.SetGrabScreenActive(grabScreen);
        toldDistortion = distortion;
        toldGrabScreen = grabScreen;
    }
}

/// <summary>
/// Counts an effect as a user of distortion while it is enabled, if any part of it lies on the distortion layer.
/// </summary>
public sealed class DistortionFeatureUsage : Behaviour
{
    public const int DistortionLayer = RenderLayers.Distortion;

    bool requiresDistortion;

    /// <summary>The object's contents are examined only the first time.</summary>
    public static void Ensure(SceneObject? root)
    {
        if (root is not null && root.Get<DistortionFeatureUsage>() is null)
            root.Add(new DistortionFeatureUsage { requiresDistortion = ContainsDistortionLayer(root) });
    }

    public static bool ContainsDistortionLayer(SceneObject? root) =>
        root?.Walk().Any(part => part.Layer == DistortionLayer) == true;

    protected override void OnEnable() => DistortionFeatureUsageRegistry.SetDistortionActive(this, requiresDistortion);

    protected override void OnDisable() => DistortionFeatureUsageRegistry.SetDistortionActive(this, false);
}
