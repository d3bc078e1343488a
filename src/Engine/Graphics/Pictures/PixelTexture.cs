namespace Engine.Graphics;

/// <summary>A texture that the program paints: a map, a thumbnail. Changes go to the GPU when it is next drawn.</summary>
public sealed class PixelTexture(Pixels pixels, Sampling sampling = default) : Texture(pixels.Width, pixels.Height, sampling)
{
    int firstChanged = int.MaxValue, endOfChanged;

    public PixelTexture(int width, int height, Sampling sampling = default) : this(new Pixels(width, height), sampling) { }

    /// <summary>Whoever writes here says so with <see cref="MarkChanged"/>.</summary>
    public Pixels Pixels => pixels;

    public void MarkChanged(int top, int rows)
    {
        firstChanged = Math.Min(firstChanged, top);
        endOfChanged = Math.Max(endOfChanged, top + rows);
    }

    private protected override void Create()
    {
        Allocate();
        MarkChanged(0, Height);
    }

    private protected override void Refresh()
    {
        if (firstChanged >= endOfChanged) return;
        Upload(0, firstChanged, Width, pixels.All[(firstChanged * Width)..(endOfChanged * Width)]);
        MakeMipmaps();
        firstChanged = int.MaxValue;
        endOfChanged = 0;
    }
}
