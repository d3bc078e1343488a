using Engine.Graphics;
using Engine.Scene;

namespace Thornveil;

/// <summary>Runs the camera that draws what mirrors show, and only while one is in the window.</summary>
public sealed class RenderCtrl : ControllerBase
{
    public const int CMDID_INIT = 0, CMDID_SHOW_MIRROR = 1, CMDID_HIDE_MIRROR = 2;

    SceneObject? mirrorCamera;

    public override object? ExecuteCommand(int cmdId, object?[] cmdArgs)
    {
        if (cmdId is not (CMDID_SHOW_MIRROR or CMDID_HIDE_MIRROR)) return null;
        bool show = cmdId == CMDID_SHOW_MIRROR;
        if (mirrorCamera.Alive())
        {
            mirrorCamera.Active = show;
        }
        else if (show && Camera.Main is { } main)
        {
            mirrorCamera = new(nameof(MirrorCamera), main.Object);
            mirrorCamera.Add<MirrorCamera>();
        }
        return null;
    }

    protected override void OnCreate() => cache = true;

    protected override void OnDestroy()
    {
        base.OnDestroy();
        mirrorCamera?.Destroy();
    }
}
