using System.Collections;
using Engine.Graphics;
using Engine.Interface;
using ThornveilWorldSystem;

namespace Thornveil;

/// <summary>Covers the way into the next world: a third of the bar each for the save, the new grid and the generator.</summary>
public sealed class PanelChangeWorldLoading : ViewBase
{
    const int Stages = 3;

    readonly ThornveilSaveSystem save = World.Default!.GetSystem<ThornveilSaveSystem>();
    readonly WorldInitTileSystem grid = World.Default!.GetSystem<WorldInitTileSystem>();
    readonly WorldGenerateTileSystem generator = World.Default!.GetSystem<WorldGenerateTileSystem>();

    Slider progressSlider = null!;

    protected override void OnInitDone()
    {
        progressSlider = Find<Slider>("progressSlider");
        Listen(save, nameof(save.onProgressChange), OnSaveProgressChange);
        Listen(grid, nameof(grid.onProgressChange), OnWorldInitProgressChange);
        Listen(generator, nameof(generator.onProgressChange), OnGenerateProgressChange);
        Listen(generator, nameof(generator.onCompleted), OnGenerateCompleted);
    }

    protected override void OnAppearStart() => progressSlider.Value = 0;

    protected override void OnAppearDone()
    {
        Screen.IsCovered = true;
        Defer(() => Screen.IsCovered = false);
    }

    /// <summary>Another save may have been running, and the bar never runs back.</summary>
    void OnSaveProgressChange(float share) => progressSlider.Value = MathF.Max(progressSlider.Value, share / Stages);

    void OnWorldInitProgressChange(float share) => progressSlider.Value = (1 + share) / Stages;

    void OnGenerateProgressChange(float share) => progressSlider.Value = (2 + share) / Stages;

    void OnGenerateCompleted()
    {
        // A new world is never paused: settings that were opened unseen would lie over a running game.
        Views!.HideAllPanelViews();
        StartRoutine(ShowWorld());
    }

    /// <summary>Its first pictures still lack the land, and are slow, so they are drawn unseen.</summary>
    IEnumerator ShowWorld()
    {
        Screen.IsCovered = false;
        for (int frame = 0; frame < WorldEntry.MinimumWarmupFrameCount; frame++) yield return null;
        HideSelf();
    }
}
