using Engine.Graphics;

namespace Thornveil;

/// <summary>Fans of light that are drawn together, from <see cref="Show"/> until <see cref="Hide"/>.</summary>
public sealed class LightFans(int layer) : IDrawable
{
    readonly Mesh<LightFan> mesh = new(MeshKind.Instances);

    public int Count => mesh.Count;

    int IDrawable.Layer => layer;
    DrawStage IDrawable.Stages => mesh.Count > 0 ? DrawStage.Light : default;
    SortKey IDrawable.SortKey => default;

    void IDrawable.Draw(Batch batch)
    {
        batch.Use(LampDrawSystem.FanMaterial);
        batch.Draw(mesh);
    }

    public void Add(in LightFan fan) => mesh.Add(fan);

    public void Clear() => mesh.Clear();

    public void Show() => DrawList.Add(this);

    public void Hide()
    {
        DrawList.Remove(this);
        mesh.Dispose();
    }
}
