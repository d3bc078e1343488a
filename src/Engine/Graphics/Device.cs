using Silk.NET.OpenGL;

namespace Engine.Graphics;

/// <summary>
/// The GPU, once a window is open. Everything in this folder also works without one: textures, meshes and
/// shaders go to the GPU when they are first drawn, and drawing without a GPU only counts.
/// </summary>
public static class Device
{
    static GL? gl;

    public static bool IsReady => gl is not null && !IsBypassed;

    /// <summary>Draws as if there were no GPU: for measuring the game's own share of a frame.</summary>
    public static bool IsBypassed { get; set; }

    public static string Name => gl?.GetStringS(StringName.Renderer) ?? "none";

    /// <summary>Textures, buffers and programs that live on the GPU now; a number that keeps growing shows a leak.</summary>
    public static int LiveObjects { get; internal set; }

    internal static GL Gl => gl ?? throw new InvalidOperationException("This needs a window.");

    /// <summary>Waits until the GPU has drawn all that it was given.</summary>
    public static void Finish() => gl?.Finish();

    internal static void Open(Func<string, nint> findFunction)
    {
        gl = GL.GetApi(findFunction);
        gl.Enable(EnableCap.ScissorTest);
        gl.PixelStore(PixelStoreParameter.UnpackAlignment, 1);
    }

    internal static void Close() => gl = null;

    internal static void SetBlend(Blend blend)
    {
        if (blend == Blend.Replace)
        {
            Gl.Disable(EnableCap.Blend);
            return;
        }
        var (ofNew, ofOld) = blend switch
        {
            Blend.Add or Blend.Max => (BlendingFactor.One, BlendingFactor.One),
            Blend.Screen => (BlendingFactor.One, BlendingFactor.OneMinusSrcColor),
            Blend.Erase => (BlendingFactor.Zero, BlendingFactor.OneMinusSrcAlpha),
            Blend.Multiply => (BlendingFactor.DstColor, BlendingFactor.OneMinusSrcAlpha),
            _ => (BlendingFactor.One, BlendingFactor.OneMinusSrcAlpha),
        };
        Gl.Enable(EnableCap.Blend);
        Gl.BlendEquation(blend == Blend.Max ? BlendEquationModeEXT.Max : BlendEquationModeEXT.FuncAdd);
        Gl.BlendFunc(ofNew, ofOld);
    }
}
