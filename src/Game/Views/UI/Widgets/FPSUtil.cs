using Engine.Interface;
using Engine.Scene;
using Engine.Time;

namespace Thornveil;

/// <summary>Writes the frame rate into a label, in red when it is low.</summary>
public sealed class FPSUtil : Behaviour
{
    const float UpdateInterval = 0.2f;

    /// <summary>That of its own node unless set.</summary>
    public Label? text;

    /// <summary>A line above the figures.</summary>
    public string? otherInfos;

    public int warnFps = 24;

    double countedSince;
    int frames;

    protected override void OnEnable()
    {
        countedSince = Clock.Real;
        frames = 0;
    }

    protected override void OnUpdate()
    {
        frames++;
        double seconds = Clock.Real - countedSince;
        if (seconds <= UpdateInterval || (text ?? Object.Get<Label>()) is not { } label) return;
        double fps = frames / seconds;
        label.Text = $"{otherInfos}\nFPS:{fps:F2}\nM:{GC.GetTotalMemory(forceFullCollection: false) >> 20} MB".TrimStart();
        label.Color = fps < warnFps ? new(1, 0, 0) : new(0, 1, 0);
        OnEnable();
    }
}
