using Engine.Scene;

namespace Engine.Graphics;

/// <summary>A behaviour that is drawn while it runs: on its object's layer, at its object's depth.</summary>
public abstract class Renderer : Behaviour, IDrawable
{
    /// <summary>Among those at the same depth, the higher is in front.</summary>
    public int SortingOrder { get; set; }

    public DrawStage Stages { get; set; } = DrawStage.Matter;

    /// <summary>
    /// Shared with others; what is this renderer's alone belongs in <see cref="Values"/>. Null leaves it to the pass.
    /// </summary>
    public Material? Material { get; set; }

    /// <summary>Override the material's. A renderer that has any is drawn in a call of its own.</summary>
    public ShaderValues Values { get; } = new();

    public virtual SortKey SortKey => new(Object.Position.Z, SortingOrder);

    int IDrawable.Layer => Object.Layer;

    IDrawGroup? IDrawable.Group => DrawGroup.Around(Object);

    void IDrawable.Draw(Batch batch)
    {
        batch.Use(Material ?? batch.Material, Values);
        Draw(batch);
    }

    /// <summary>Gets the batch in world units, with its material and values in use.</summary>
    protected abstract void Draw(Batch batch);

    protected override void OnEnable() => DrawList.Add(this);

    protected override void OnDisable() => DrawList.Remove(this);
}

/// <summary>The renderers on and below its object are sorted as one, so that nothing else comes between them.</summary>
public sealed class DrawGroup : Behaviour, IDrawGroup
{
    static int runningCount;

    public int SortingOrder { get; set; }

    public SortKey SortKey => new(Object.Position.Z, SortingOrder);

    internal static DrawGroup? Around(SceneObject member) =>
        runningCount > 0 && member.GetInParents<DrawGroup>() is { IsRunning: true } group ? group : null;

    protected override void OnEnable() => runningCount++;

    protected override void OnDisable() => runningCount--;
}
