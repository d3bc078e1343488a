using System.Collections;
using Engine.Interface;
using Engine.Scene;

namespace Thornveil;

/// <summary>
/// Showing it enters the world that was set. It covers the <see cref="WorldEntry"/> with one bar and goes by itself.
/// </summary>
public sealed class PanelLoading : ViewBase
{
    Slider progressSlider = null!;
    WorldEntry? entry;
    Routine? enterCheck;

    protected override void OnInitDone() => progressSlider = Find<Slider>("progressSlider");

    protected override void OnAppearStart() => progressSlider.Value = 0;

    protected override void OnAppearDone()
    {
        EndEntry();
        enterCheck = StartRoutine(EnterCheck(entry = new()));
    }

    protected override void OnDisappearStart() => EndEntry();

    protected override void OnDestroyStart() => EndEntry();

    IEnumerator EnterCheck(WorldEntry way)
    {
        way.ProgressChanged += progress => progressSlider.Value = progress;
        yield return way.Steps(ShowHud);
        HideSelf();
    }

    static void ShowHud()
    {
        if (Views?.currentScene is not SceneMain) ShowView(nameof(SceneMain));
    }

    void EndEntry()
    {
        enterCheck?.Stop();
        entry?.Dispose();
        entry = null;
    }
}
