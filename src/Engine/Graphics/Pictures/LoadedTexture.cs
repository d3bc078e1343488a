namespace Engine.Graphics;

/// <summary>A texture that is decoded when it is prepared or first drawn, and of which only the GPU keeps a copy.</summary>
sealed class LoadedTexture(int width, int height, Func<Pixels> decode) : Texture(width, height, Sampling.Picture)
{
    /// <summary>Kept for good, so that no file is on the GPU twice.</summary>
    static readonly Dictionary<string, Texture> byFile = [];

    Task<Pixels>? decoding;

    public static Texture? FromFile(string file)
    {
        if (byFile.TryGetValue(file, out var known)) return known;
        if (Pixels.SizeOf(file) is not (var width, var height)) return null;
        return byFile[file] = new LoadedTexture(width, height, () => Pixels.Load(file, width, height));
    }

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
