using Silk.NET.OpenGL;

namespace Engine.Graphics;

/// <summary>A picture on the GPU. Places in every texture run from 0, 0 at the upper left to 1, 1.</summary>
public abstract class Texture(int width, int height, Sampling sampling) : IDisposable
{
    /// <summary>Down to an eighth: what the gutters of the atlas allow, and less than the game ever shows.</summary>
    internal const int SmallestLevel = 3;

    /// <summary>At 0 drawings look soft, at -1 they flicker when the view is zoomed out.</summary>
    const float SharpnessBias = -0.5f;

    public static readonly Texture White = new PixelTexture(Pixels.Filled(1, 1, PackedColor.White));

    uint handle;
    Sampling? applied;

    public int Width => width;
    public int Height => height;
    public Vector2 Size => new(width, height);
    public Sampling Sampling { get; set; } = sampling;

    private protected static GL Gl => Device.Gl;
    private protected virtual TextureTarget Kind => TextureTarget.Texture2D;
    private protected uint Handle => handle;

    /// <summary>It will be drawn soon: whatever can be done outside the frame begins now.</summary>
    public virtual void Prepare() { }

    /// <summary>Frees the GPU's memory.</summary>
    public virtual void Dispose()
    {
        if (handle == 0 || !Device.IsReady) return;
        Gl.DeleteTexture(handle);
        Device.LiveObjects--;
        handle = 0;
        applied = null;
    }

    internal void Bind(int unit)
    {
        BindAsItIs(unit);
        Refresh();
        if (applied != Sampling) ApplySampling();
    }

    /// <summary>Creates it if need be, and sends none of its changes.</summary>
    internal void BindAsItIs(int unit)
    {
        Gl.ActiveTexture(TextureUnit.Texture0 + unit);
        bool isNew = handle == 0;
        if (isNew) handle = Gl.GenTexture();
        Gl.BindTexture(Kind, handle);
        if (isNew)
        {
            Device.LiveObjects++;
            Gl.TexParameter(Kind, TextureParameterName.TextureMaxLevel, SmallestLevel);
            Create();
        }
    }

    /// <summary>Gives the bound texture its storage and first content.</summary>
    private protected abstract void Create();

    /// <summary>Sends what changed since it was last bound.</summary>
    private protected virtual void Refresh() { }

    private protected virtual void MakeMipmaps()
    {
        if (Sampling.Mipmaps) Gl.GenerateMipmap(Kind);
    }

    private protected unsafe void Allocate(int level = 0, InternalFormat format = InternalFormat.Rgba8) =>
        Gl.TexImage2D(Kind, level, format, (uint)width >> level, (uint)height >> level, 0, PixelFormat.Rgba,
            PixelType.UnsignedByte, null);

    /// <summary>Storage and content in one, at the size of these pixels.</summary>
    private protected void Replace(Pixels pixels) =>
        Gl.TexImage2D(Kind, 0, InternalFormat.Rgba8, (uint)pixels.Width, (uint)pixels.Height, 0, PixelFormat.Rgba,
            PixelType.UnsignedByte, (ReadOnlySpan<byte>)pixels.Bytes);

    private protected void Upload(int left, int top, int columns, ReadOnlySpan<PackedColor> rows, int level = 0) =>
        Gl.TexSubImage2D(Kind, level, left, top, (uint)columns, (uint)(rows.Length / columns), PixelFormat.Rgba,
            PixelType.UnsignedByte, rows);

    void ApplySampling()
    {
        var (repeatAcross, repeatDown, mipmaps, blocky) = Sampling;
        var reduced = Sampling.OneLevel ? GLEnum.LinearMipmapNearest : GLEnum.LinearMipmapLinear;
        var enlarged = blocky ? GLEnum.Nearest : GLEnum.Linear;
        Gl.TexParameter(Kind, TextureParameterName.TextureMagFilter, (int)enlarged);
        Gl.TexParameter(Kind, TextureParameterName.TextureMinFilter, (int)(mipmaps ? reduced : enlarged));
        Gl.TexParameter(Kind, TextureParameterName.TextureLodBias, mipmaps ? SharpnessBias : 0);
        Gl.TexParameter(Kind, TextureParameterName.TextureWrapS, (int)(repeatAcross ? GLEnum.Repeat : GLEnum.ClampToEdge));
        Gl.TexParameter(Kind, TextureParameterName.TextureWrapT, (int)(repeatDown ? GLEnum.Repeat : GLEnum.ClampToEdge));
        MakeMipmaps();
        applied = Sampling;
    }
}
