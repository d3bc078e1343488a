using Silk.NET.OpenGL;

namespace Engine.Graphics;

/// <summary>Square pictures of one size in layers: each can repeat, and none bleeds into another.</summary>
public sealed class TextureArray(int size, IReadOnlyList<Sprite> layers, Sampling sampling) : Texture(size, size, sampling)
{
    private protected override TextureTarget Kind => TextureTarget.Texture2DArray;

    private protected override unsafe void Create()
    {
        var decoded = new Pixels[layers.Count];
        Parallel.For(0, layers.Count, layer => decoded[layer] = layers[layer].Decode());

        uint side = (uint)Width;
        Gl.TexImage3D(Kind, 0, InternalFormat.Rgba8, side, side, (uint)layers.Count, 0,
            PixelFormat.Rgba, PixelType.UnsignedByte, null);
        for (int layer = 0; layer < decoded.Length; layer++)
        {
            bool fits = decoded[layer].Width == Width && decoded[layer].Height == Height;
            if (!fits) Log.WarningOnce($"[TextureArray] \"{layers[layer].Name}\" must be {Width} × {Height} pixels.");
            ReadOnlySpan<byte> bytes = (fits ? decoded[layer] : Pixels.Missing(Width, Height)).Bytes;
            Gl.TexSubImage3D(Kind, 0, 0, 0, layer, side, side, 1, PixelFormat.Rgba, PixelType.UnsignedByte, bytes);
        }
    }
}
