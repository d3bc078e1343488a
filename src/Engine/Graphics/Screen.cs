using System.Collections;
using Engine.Time;

namespace Engine.Graphics;

/// <summary>What the player looks at. Screen positions are pixels from the lower left corner.</summary>
public static class Screen
{
    public const int DesignWidth = 1334, DesignHeight = 750;

    /// <summary>The window asks not to be made narrower than this, but not every desktop respects that.</summary>
    public const float NarrowestAspect = 4f / 3;

    /// <summary>What a desktop with one pixel for each unit counts as.</summary>
    public const float OrdinaryDpi = 96;

    /// <summary>The shaders' clock starts over this often, so that it never loses its fine digits.</summary>
    const double ShaderClockPeriod = 3600;

    static readonly Batch batch = new();

    public static int Width { get; private set; } = DesignWidth;
    public static int Height { get; private set; } = DesignHeight;
    public static Vector2 Size => new(Width, Height);
    public static float Aspect => (float)Width / Height;

    /// <summary>The pixels that no notch or rounded corner hides.</summary>
    public static Rect SafeArea { get; private set; } = new(0, 0, DesignWidth, DesignHeight);

    public static float Dpi { get; internal set; } = OrdinaryDpi;

    /// <summary>Drawn over what the cameras drew: the interface. Each handler finds the batch set to screen pixels.</summary>
    public static event Action<Batch>? Overlay;

    /// <summary>For pictures of the world alone.</summary>
    public static bool HidesOverlay { get; set; }

    /// <summary>Set while the overlay hides every pixel, so that no camera draws what nobody can see.</summary>
    public static bool IsCovered { get; set; }

    /// <summary>Called by the window; tests call it to try another size.</summary>
    public static void Resize(int width, int height, Rect? safeArea = null)
    {
        (Width, Height) = (Math.Max(1, width), Math.Max(1, height));
        SafeArea = safeArea ?? new(Vector2.Zero, Size);
    }

    /// <summary>Draws one frame: every camera, then the overlay.</summary>
    public static DrawCounts Draw()
    {
        ShaderValues.Global.Set("time", (float)(Clock.Elapsed % ShaderClockPeriod));
        batch.Counts = default;
        batch.Begin(target: null, new Rect(Vector2.Zero, Size), Color.Black);
        DrawList.Sort();
        if (!IsCovered) Camera.DrawAll(batch);
        foreach (var paint in Delegate.EnumerateInvocationList(HidesOverlay ? null : Overlay))
        {
            batch.Begin(target: null, new Rect(Vector2.Zero, Size));
            paint(batch);
        }
        batch.Flush();
        return batch.Counts;
    }

    /// <summary>
    /// Draws one pixel with each shader not used yet, one per frame. Otherwise its first use would hold up a frame of play.
    /// Many drivers finish a shader only when it draws.
    /// </summary>
    public static IEnumerator PrepareShaders()
    {
        if (!Device.IsReady) yield break;
        foreach (string name in ShaderSource.Names)
        {
            var material = new Material(name);
            if (material.Shader.IsCompiled) continue;
            using (var pixel = new RenderTarget(1, 1))
            {
                batch.Begin(pixel, new Rect(0, 0, 1, 1));
                batch.Cover(material);
            }
            yield return null;
        }
    }

    /// <summary>Draws a frame and reads it back. Needs a window.</summary>
    public static Pixels Capture()
    {
        Draw();
        var picture = RenderTarget.Read(framebuffer: 0, Width, Height).FlippedVertically();
        foreach (ref var pixel in picture.All) pixel = pixel with { A = byte.MaxValue };
        return picture;
    }

    internal static void Reset()
    {
        Overlay = null;
        HidesOverlay = false;
        IsCovered = false;
        ShaderValues.Global.Clear();
        DrawList.Clear();
        if (!Device.IsReady) Resize(DesignWidth, DesignHeight);
    }
}
