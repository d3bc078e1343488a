using Engine.Graphics;

namespace Thornveil;

/// <summary>Lights a ghost, so that it is seen in the darkest cave, and lays its verdict over it.</summary>
public sealed class PreviewLight : Renderer
{
    const float Spill = 1;

    static readonly Color Allowed = Color.Parse("#4BE36A").WithAlpha(0.4f), Prohibited = Color.Parse("#F0382B").WithAlpha(0.45f);

    readonly Material halo = new("light/halo");

    public PreviewLight() => Stages = DrawStage.Light | DrawStage.Glow;

    /// <summary>As seen from its object.</summary>
    public Rect Area { get; set; }

    public bool IsAllowed { get; set; }

    protected override void Draw(Batch batch)
    {
        var area = Area.Move(Object.LocalToWorld.Translation);
        if (batch.Stage == DrawStage.Glow) batch.Fill(area, IsAllowed ? Allowed : Prohibited);
        else
        {
            batch.Use(halo);
            batch.Fill(area.Grow(Spill), Color.White);
        }
    }
}
