namespace Thornveil;

/// <summary>The scene that lies over a world while it is played.</summary>
public sealed partial class SceneMain : ViewBase
{
    /// <summary>The parts of the skin that have no code behind them. Whoever brings one to life takes it off this list.</summary>
    static readonly string[] Dormant =
    [
        "pointerEvent", "topLeft", "topCenter", "topRight", "bottomLeft", "bottomCenter", "bottomRight", "rightCenter",
        "[CLK]magic", "[CLK]HideAllPanel", "[CLK]guideBtn", "guide",
    ];

    protected override void OnInitDone()
    {
        foreach (string path in Dormant) Find(path).Active = false;
    }
}
