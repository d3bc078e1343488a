namespace Engine.Interface;

/// <summary>Reworks the quads of its node's graphic whenever they are made anew. Several act in order.</summary>
public abstract class MeshEffect : Widget
{
    public abstract void ModifyMesh(Sketch sketch);

    public override void Invalidate() => Object?.Get<Graphic>()?.Invalidate();

    protected override void OnEnable() => Invalidate();

    protected override void OnDisable() => Invalidate();
}
