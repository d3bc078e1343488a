using Engine.Graphics;

namespace ThornveilRenderCameraSystem;

/// <summary>
/// Cells get their pictures one frame after the window has reached them. When the view jumps to where there are none, the
/// last picture stays on the screen for that frame, or the way home from a cave would flash with sky.
/// </summary>
[In<PresentationGroup>]
public sealed class KeepPictureSystem : CellWindowSystem
{
    CellWindow pictured;

    protected override void Update(TileGrid grid, CellWindow window)
    {
        if (Camera.Main is { } camera) camera.KeepsPicture = !pictured.Area.Covers(camera.View);
        pictured = window;
    }
}
