namespace Thornveil;

/// <summary>The scene that lies over a world while it is played.</summary>
public sealed partial class SceneMain : ViewBase
{
    protected override void OnInitDone() => skinActive = false;
}
