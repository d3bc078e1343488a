namespace Engine.Graphics;

/// <summary>One step of a camera's picture. Its camera disposes it.</summary>
public abstract class RenderPass(string name) : IDisposable
{
    public string Name => name;
    public bool Active { get; set; } = true;

    /// <summary>It draws nothing into the camera's target, and only brings that to the screen.</summary>
    public virtual bool ShowsTarget => false;

    /// <summary>Gets the batch set to the camera's target, in world units.</summary>
    public abstract void Draw(Camera camera, Batch batch);

    public virtual void Dispose() { }
}

/// <summary>Draws those of the <see cref="DrawList"/> that take part in a stage.</summary>
public sealed class DrawPass(DrawStage stage) : RenderPass(stage.ToString())
{
    public override void Draw(Camera camera, Batch batch) => DrawList.Draw(batch, stage, camera.CullingMask);
}
