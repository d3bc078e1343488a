using Engine.Scene;

namespace Thornveil;

/// <summary>
/// A torch that stands upright, or leans out from the block that holds it.
/// The game does not use it: its torches are a <see cref="LampLook"/>.
/// </summary>
public sealed class TorchSurfaceController : NormalLightSurfaceController
{
    const float Lean = 30, FootFromSide = 0.2f, FireFromSide = 0.37f;

    public SceneObject torchTrans = null!, fireTrans = null!;

    /// <summary>Each says whether there is something to hold it on that side.</summary>
    public void Set(bool left, bool right, bool below, bool wall)
    {
        if (below || wall) Place(0.5f, 0, 0.5f);
        else if (left) Place(FootFromSide, -Lean, FireFromSide);
        else if (right) Place(1 - FootFromSide, Lean, 1 - FireFromSide);
    }

    void Place(float x, float turn, float fireX)
    {
        torchTrans.LocalPosition = new(x, 0.5f, 0);
        torchTrans.LocalRotation = turn;
        fireTrans.LocalPosition = new(fireX, 0.8f, 0);
    }
}
