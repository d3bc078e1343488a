namespace ThornveilRenderCameraSystem;

/// <summary>Tells the render controller when the first mirror comes into the window and when the last one leaves it.</summary>
[In<PictureGroup>]
public sealed class RenderCameraSystem : EntitySystem
{
    readonly Query mirrors = new Query().All<ShaderTileMirrorComponent>();
    bool? mirrorVisible;

    protected override void OnUpdate()
    {
        if (mirrorVisible == !mirrors.IsEmpty) return;
        mirrorVisible = !mirrors.IsEmpty;
        Facade.Instance.SendCommand(nameof(RenderCtrl),
            mirrors.IsEmpty ? RenderCtrl.CMDID_HIDE_MIRROR : RenderCtrl.CMDID_SHOW_MIRROR);
    }
}
