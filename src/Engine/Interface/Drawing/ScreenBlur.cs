using Engine.Graphics;

namespace Engine.Interface;

/// <summary>Blurs what is on the screen so far. The copy it works on is equally small on every screen, and so is the blur.</summary>
sealed class ScreenBlur : IDisposable
{
    const int Height = 188, Rounds = 3;

    static readonly Material Soften = new("soften", Blend.Replace);

    RenderTexture? copy, front, back;

    public void Apply(Batch batch, float strength)
    {
        if (!Device.IsReady) return;
        int width = (int)(Height * Screen.Aspect);
        var screen = batch.View;
        var source = RenderTexture.Fit(ref copy, width * 2, Height * 2);
        batch.Begin(source, screen);
        source.CopyScreen();

        for (int round = 0; round < Rounds; round++)
        {
            var target = RenderTexture.Fit(ref round % 2 == 0 ? ref front : ref back, width, Height);
            Soften.Values.Set("reach", new Vector2(round * 0.5f + 0.5f) / target.Size);
            batch.Begin(target, screen);
            batch.Cover(Soften, source);
            source = target;
        }

        batch.Begin(target: null, screen);
        batch.Add(source, new Quad(screen, Sprite.Whole, Color.White.WithAlpha(strength)));
    }

    public void Dispose()
    {
        copy?.Dispose();
        front?.Dispose();
        back?.Dispose();
    }
}
