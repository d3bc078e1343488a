namespace Engine.Graphics;

/// <summary>
/// Blurs on a small copy, in rounds that each reach further than the one before. It keeps the textures it works on.
/// </summary>
public sealed class Blur : IDisposable
{
    static readonly Material Round = new("screen/blur", Blend.Replace);

    RenderTarget? copy, front, back;

    public int Rounds { get; set; } = 3;

    /// <summary>How far the first round reaches, in pixels of the copy.</summary>
    public float Spread { get; set; } = 0.5f;

    /// <summary>A blurred copy of this size, good until the next call. The batch is left on it.</summary>
    public Texture Of(Batch batch, Texture source, Vector2 size)
    {
        for (int round = 0; round < Rounds; round++)
        {
            var target = RenderTarget.Fit(ref round % 2 == 0 ? ref front : ref back, (int)size.X, (int)size.Y);
            batch.Begin(target, new Rect(Vector2.Zero, size));
            Round.Values.Set("reach", new Vector2(Spread + round / 2f) / target.Size);
            batch.Cover(Round, source);
            source = target;
        }
        return source;
    }

    /// <summary>Blurs what the batch's target shows so far.</summary>
    /// <param name="size">Of the copy: the smaller, the stronger the blur.</param>
    /// <param name="share">How much of the blurred picture is laid over the sharp one.</param>
    public void Apply(Batch batch, Vector2 size, float share = 1)
    {
        if (!Device.IsReady) return;
        var target = batch.Target;
        var view = batch.View;
        var source = target;
        if (source is null)
        {
            source = RenderTarget.Fit(ref copy, (int)size.X * 2, (int)size.Y * 2);
            batch.Begin(source, view);
            source.CopyScreen();
        }

        var blurred = Of(batch, source, size);
        batch.Begin(target, view);
        batch.Add(blurred, new Quad(view, Sprite.Whole, Color.White.WithAlpha(share)));
    }

    public void Dispose()
    {
        copy?.Dispose();
        front?.Dispose();
        back?.Dispose();
    }
}
