using Silk.NET.OpenGL;

namespace Engine.Graphics;

public enum TextureFormat
{
    Color,
    /// <summary>Sixteen-bit floats: may be brighter than white.</summary>
    HalfFloat,
    /// <summary>Floats of 11, 11 and 10 bits without alpha.</summary>
    PackedFloat,
    OneByte,
    OneFloat,
    FourFloats,
}

/// <summary>A texture to draw into.</summary>
public sealed class RenderTarget(int width, int height, TextureFormat format = TextureFormat.Color)
    : Texture(Math.Max(1, width), Math.Max(1, height), default)
{
    uint framebuffer;

    public string Name { get; init; } = "";
    public TextureFormat Format => format;

    /// <summary>Keeps the texture in the field while it has this size, and otherwise replaces it.</summary>
    public static RenderTarget Fit(ref RenderTarget? kept, int width, int height, TextureFormat format = TextureFormat.Color)
    {
        if (kept is not null && (kept.Width, kept.Height, kept.Format) == (Math.Max(1, width), Math.Max(1, height), format))
            return kept;
        kept?.Dispose();
        return kept = new RenderTarget(width, height, format);
    }

    /// <summary>Takes over what is on the screen so far, scaled to its own size. It must be the batch's target.</summary>
    public void CopyScreen()
    {
        Gl.BindFramebuffer(FramebufferTarget.ReadFramebuffer, 0);
        Gl.BlitFramebuffer(0, 0, Screen.Width, Screen.Height, 0, Height, Width, 0, ClearBufferMask.ColorBufferBit,
            BlitFramebufferFilter.Linear);
    }

    public override void Dispose()
    {
        if (framebuffer != 0 && Device.IsReady) Gl.DeleteFramebuffer(framebuffer);
        framebuffer = 0;
        base.Dispose();
    }

    internal uint Framebuffer
    {
        get
        {
            if (framebuffer != 0) return framebuffer;
            Bind(unit: 0);
            framebuffer = Gl.GenFramebuffer();
            Gl.BindFramebuffer(FramebufferTarget.Framebuffer, framebuffer);
            Gl.FramebufferTexture2D(FramebufferTarget.Framebuffer, FramebufferAttachment.ColorAttachment0, Kind, Handle, 0);
            return framebuffer;
        }
    }

    internal static Pixels Read(uint framebuffer, int width, int height)
    {
        var pixels = new Pixels(width, height);
        Gl.BindFramebuffer(FramebufferTarget.ReadFramebuffer, framebuffer);
        Gl.ReadPixels(0, 0, (uint)width, (uint)height, PixelFormat.Rgba, PixelType.UnsignedByte, pixels.Bytes);
        return pixels;
    }

    private protected override void Create() => Allocate(format: format switch
    {
        TextureFormat.HalfFloat => InternalFormat.Rgba16f,
        TextureFormat.PackedFloat => InternalFormat.R11fG11fB10f,
        TextureFormat.OneByte => InternalFormat.R8,
        TextureFormat.OneFloat => InternalFormat.R32f,
        TextureFormat.FourFloats => InternalFormat.Rgba32f,
        _ => InternalFormat.Rgba8,
    });
}
