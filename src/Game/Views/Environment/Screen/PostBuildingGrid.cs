using Engine.Graphics;

namespace Thornveil;

/// <summary>The lines between the cells, over the whole picture, while the player builds.</summary>
public sealed class PostBuildingGrid() : LastingPostEffect(AnimTime)
{
    const float AnimTime = 1, LineWidth = 0.04f;

    static readonly Color Ink = Color.Parse("#FFF3D6").WithAlpha(0.3f);

    protected override void Draw(Batch batch)
    {
        var view = batch.View;
        var ink = Ink.WithAlpha(Ink.A * MathF.Sqrt(Presence));
        for (int x = Round.Down(view.Left); x <= view.Right; x++)
            batch.Fill(new(x - LineWidth / 2, view.Bottom, LineWidth, view.Height), ink);
        for (int y = Round.Down(view.Bottom); y <= view.Top; y++)
            batch.Fill(new(view.Left, y - LineWidth / 2, view.Width, LineWidth), ink);
    }
}
