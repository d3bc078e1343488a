using Silk.NET.OpenGL;

namespace Engine.Graphics;

/// <summary>
/// Letters side by side. There is one byte for each pixel, how much of it is covered, and only the GPU keeps it.
/// </summary>
public sealed class LetterPage(int side) : Texture(side, side, default)
{
    readonly List<(int Left, int Top, int Width, byte[] Cover)> arrivals = [];

    /// <param name="cover">Row by row from the top.</param>
    public void Add(int left, int top, int width, ReadOnlySpan<byte> cover) => arrivals.Add((left, top, width, cover.ToArray()));

    /// <summary>Blank, because letters drawn larger or smaller than painted show a little of what lies beside them.</summary>
    private protected override void Create() =>
        Gl.TexImage2D(Kind, 0, InternalFormat.R8, (uint)Width, (uint)Height, 0, PixelFormat.Red, PixelType.UnsignedByte,
            (ReadOnlySpan<byte>)new byte[Width * Height]);

    private protected override void Refresh()
    {
        foreach (var (left, top, width, cover) in arrivals)
            Gl.TexSubImage2D(Kind, 0, left, top, (uint)width, (uint)(cover.Length / width), PixelFormat.Red,
                PixelType.UnsignedByte, (ReadOnlySpan<byte>)cover);
        arrivals.Clear();
    }
}
