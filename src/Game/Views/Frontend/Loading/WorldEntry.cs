using System.Collections;
using Engine.Graphics;
using Engine.Time;
using ThornveilWorldSystem;

namespace Thornveil;

/// <summary>
/// The way into the world that was set, from an empty grid to a steady picture. The gate holds gameplay back from
/// when this is made until it is disposed.
/// </summary>
public sealed partial class WorldEntry : IDisposable
{
    public const int StableFrameCountRequired = 10, MinimumWarmupFrameCount = 3;
    public const float StableFrameMaxSeconds = 0.05f, PresentationWarmupTimeoutSeconds = 25;

    // The shares of the bar.
    const float WorldLoadWeight = 0.8f, UnitWarmupWeight = 0.15f, PresentationWarmupWeight = 0.05f;

    const int TemplatePasses = 2;

    static readonly string[] atlasList = [AtlasName.Item, AtlasName.UI1];

    readonly WorldCtrl controller = WorldCtrl.Instance;
    readonly ThornveilLoadSystem loader = World.Default!.GetSystem<ThornveilLoadSystem>();
    readonly WorldGenerateTileSystem generator = World.Default!.GetSystem<WorldGenerateTileSystem>();
    readonly Subscriptions listeners = new();

    float furthest;

    public WorldEntry()
    {
        WorldEntryWarmupGate.Begin();
        Screen.IsCovered = true;
        listeners.Listen(loader, nameof(loader.onProgressChange), OnProgressChange);
        listeners.Listen(generator, nameof(generator.onProgressChange), OnProgressChange);
        Facade.Instance.SendCommand(CtrlName.WorldCtrl, WorldCtrl.INIT_WORLD_BEGIN);
    }

    /// <summary>0 to 1.</summary>
    public event Action<float>? ProgressChanged;

    /// <summary>The bar never runs back, though the count of steady frames does.</summary>
    float Progress
    {
        set
        {
            furthest = Math.Clamp(value, furthest, 1);
            ProgressChanged?.Invoke(furthest);
        }
    }

    /// <summary>
    /// Ends when the world can be played. If it is left before that, the controller hides the view that runs these.
    /// </summary>
    /// <param name="showHud">Called early enough for building it not to be felt.</param>
    public IEnumerator Steps(Action showHud)
    {
        List<float> frames = [Clock.UnscaledDelta];
        while (!controller.IsWorldReady)
        {
            yield return null;
            frames.Add(Clock.UnscaledDelta);
        }
        if (IsGuest) yield return ReceiveWorldFromHost();
        if (!controller.IsWorldReady) yield break;

        foreach (string atlas in atlasList) AtlasFacade.Instance.LoadAtlasWithResByAtlasName(atlas);
        Progress = WorldLoadWeight;
        yield return null;
        if (!Clock.IsScripted)
        {
            Preloader.Run();
            yield return Screen.PrepareShaders();
        }
        yield return WarmUpTemplates();
        WorldEntryWarmupGate.AllowUnitCreation();
        showHud();

        // On a machine that is slow at drawing even the loading view, no frame will ever be fast by the clock.
        float usualFrame = frames.Order().ElementAt(frames.Count / 2);
        yield return AwaitSteadyPicture(Math.Max(StableFrameMaxSeconds, usualFrame * 2));
        World.Default!.GetSystem<ThornveilSaveSystem>().WarmUp();

        if (!Clock.IsScripted) Preloader.CollectGarbage();
        Progress = 1;
        SaveDamage.TellPlayer();
    }

    public void Dispose()
    {
        WorldEntryWarmupGate.End();
        Screen.IsCovered = false;
        listeners.Dispose();
    }

    void OnProgressChange(float share) => Progress = share * (IsGuest ? ClientLocalWeight : WorldLoadWeight);

    /// <summary>One template a frame. The second pass finds what the work of the first has made necessary.</summary>
    IEnumerator WarmUpTemplates()
    {
        var handled = new HashSet<int>();
        var start = Clock.Real;
        var firstPass = 0;
        var warmed = 0;
        for (int pass = 0; pass < TemplatePasses; pass++)
        {
            var wanted = UnitManager.Instance.CollectInitialWarmupUnitPrefabIndices();
            if (pass == 0) firstPass = wanted.Count;
            foreach (var (position, template) in wanted.Index())
            {
                if (template < 0 || !handled.Add(template)) continue;
                if (UnitManager.Instance.WarmupUnitPrefab(template, prewarmVisual: true)) warmed++;
                Progress = WorldLoadWeight + UnitWarmupWeight * (pass + (position + 1f) / wanted.Count) / TemplatePasses;
                yield return null;
            }
            Progress = WorldLoadWeight + UnitWarmupWeight * (pass + 1) / TemplatePasses;
        }
        Debug.Log($"[PanelLoading] 单位资源预热完成，requested={handled.Count} firstPass={firstPass} warmed={warmed} "
            + $"elapsed={Clock.Real - start:F2}s");
    }

    /// <summary>A world that never settles is entered anyway.</summary>
    IEnumerator AwaitSteadyPicture(float steadySeconds)
    {
        double start = Clock.Real;
        int frames = 1;
        int drawnFrames = 0;
        for (int stable = 0; stable < StableFrameCountRequired; frames++)
        {
            yield return null;
            bool isReady = IsInitialWorldPresentationReady;
            bool isFast = Clock.UnscaledDelta > 0 && Clock.UnscaledDelta <= steadySeconds;

            // The first pictures of a world are the slow ones, so a few are drawn unseen; more would only make him wait.
            if (isReady) drawnFrames++;
            Screen.IsCovered = !isReady || drawnFrames > MinimumWarmupFrameCount;
            stable = isReady && isFast && frames >= MinimumWarmupFrameCount ? stable + 1 : 0;
            Progress = WorldLoadWeight + UnitWarmupWeight + PresentationWarmupWeight * stable / StableFrameCountRequired;
            if (stable == StableFrameCountRequired || Clock.Real - start < PresentationWarmupTimeoutSeconds) continue;

            Debug.LogWarning($"[PanelLoading] 首屏预热等待超时，使用兜底进入游戏。 ready={isReady} stableFrames={stable} "
                + $"warmupFrames={frames} frameMs={Clock.UnscaledDelta * 1000:F1}");
            break;
        }
        Debug.Log($"[PanelLoading] 首屏预热完成，elapsed={Clock.Real - start:F2}s warmupFrames={frames} "
            + $"cachedPrefabs={UnitManager.Instance.CachedUnitPrefabCount} loads={UnitManager.Instance.UnitPrefabLoadCount}");
    }
}
