namespace Engine.Graphics;

/// <summary>A texture that is decoded when it is prepared or first drawn, and of which only the GPU keeps a copy.</summary>
sealed class LoadedTexture(int width, int height, Func<Pixels> decode) : Texture(width, height, Sampling.Picture)
{
    Task<Pixels>? decoding;

    public static Texture? FromFile(string file) =>
        Pixels.SizeOf(file) is var (width, height)
            ? new LoadedTexture(width, height, () => Pixels.Load(file, width, height))
            : null;

    public override void Prepare()
    {
        if (Device.IsReady && Handle == 0) decoding ??= Task.Run(decode);
    }

    private protected override void Create()
    {
        Allocate();
        Upload(0, 0, Width, (decoding?.Result ?? decode()).All);
        decoding = null;
    }
}
