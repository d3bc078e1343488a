namespace Thornveil;

/// <summary>Knows whether a mirror is in the window, for the camera that draws what mirrors show.</summary>
public sealed class RenderCtrl : ControllerBase
{
    public const int CMDID_INIT = 0, CMDID_SHOW_MIRROR = 1, CMDID_HIDE_MIRROR = 2;

    public bool IsMirrorShown { get; private set; }

    public override object? ExecuteCommand(int cmdId, object?[] cmdArgs)
    {
        if (cmdId is CMDID_SHOW_MIRROR or CMDID_HIDE_MIRROR) IsMirrorShown = cmdId == CMDID_SHOW_MIRROR;
        return null;
    }

    protected override void OnCreate() => cache = true;
}
