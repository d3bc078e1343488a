using Silk.NET.OpenGL;

namespace Engine.Graphics;

public record struct DrawCounts(int Calls, int Quads);

/// <summary>
/// Draws in the order in which it is told. Quads that follow each other with the same material, values and texture go
/// to the GPU in one call; values are read then, so <see cref="Flush"/> before changing ones that are in use.
/// </summary>
public sealed class Batch : IQuadSink
{
    readonly Mesh<Quad> waiting = new(MeshKind.Instances);
    readonly Stack<Rect> clips = [];
    Material material = Material.Sprite;
    ShaderValues? values;
    Texture? texture;
    (Vector2 Min, Vector2 Max)? measured;

    public DrawCounts Counts;

    /// <summary>Null is the screen.</summary>
    public RenderTarget? Target { get; private set; }

    /// <summary>The rectangle, in the units being drawn in, that fills the target.</summary>
    public Rect View { get; private set; }

    /// <summary>Which part of the picture is being drawn, for those who take part in several.</summary>
    public DrawStage Stage { get; internal set; }

    public Material Material => material;

    /// <summary>In pixels.</summary>
    public Vector2 TargetSize => Target?.Size ?? Screen.Size;

    /// <summary>Turns to a target, with the sprite material and without clipping.</summary>
    public void Begin(RenderTarget? target, Rect view, Color? clear = null)
    {
        Flush();
        Target = target;
        View = view;
        material = Material.Sprite;
        values = null;
        clips.Clear();
        if (!Device.IsReady) return;

        Device.Gl.BindFramebuffer(FramebufferTarget.Framebuffer, target?.Framebuffer ?? 0);
        Device.Gl.Viewport(0, 0, (uint)TargetSize.X, (uint)TargetSize.Y);
        ApplyClip();
        if (clear is not { } color) return;
        Device.Gl.ClearColor(color.R * color.A, color.G * color.A, color.B * color.A, color.A);
        Device.Gl.Clear(ClearBufferMask.ColorBufferBit);
    }

    /// <summary>Goes on in other units, on the same target and inside the same clip.</summary>
    public void SetView(Rect view)
    {
        Flush();
        View = view;
    }

    /// <summary>The material of the quads that follow, and values that override its own.</summary>
    public void Use(Material material, ShaderValues? values = null)
    {
        if (values is { IsEmpty: true }) values = null;
        if (material == this.material && values == this.values) return;
        Flush();
        this.material = material;
        this.values = values;
    }

    public void Add(Texture? texture, in Quad quad)
    {
        if (texture != this.texture)
        {
            Flush();
            this.texture = texture;
        }
        waiting.Add(quad);
    }

    public void Add(Sprite sprite, Rect place, PackedColor tint, QuadLook look = default) =>
        Add(sprite.Texture, new Quad(place, sprite.Part, tint, look));

    /// <summary>A sprite whose place is given in a space of its own: a bone's, an object's.</summary>
    public void Add(Sprite sprite, Rect place, in Matrix3x2 space, PackedColor tint, QuadLook look = default) =>
        Add(sprite.Texture, new Quad(place, sprite.Part, tint, look).Transformed(space));

    public void Fill(Rect place, PackedColor color) => Add(Sprite.White, place, color);

    /// <summary>Covers the whole target with one quad.</summary>
    public void Cover(Material material, Texture? picture = null)
    {
        Use(material);
        Add(picture, new Quad(View));
        Flush();
    }

    /// <summary>Draws a mesh, or a range of it, with the material in use.</summary>
    public void Draw<TVertex>(Mesh<TVertex> mesh, Texture? picture = null, int first = 0, int? count = null)
        where TVertex : unmanaged
    {
        Flush();
        Submit(mesh, picture, first, count ?? mesh.Length - first);
    }

    /// <summary>Until <see cref="PopClip"/>, only what lies in this rectangle and in all earlier ones is drawn.</summary>
    public void PushClip(Rect area)
    {
        Flush();
        var scale = TargetSize / View.Size;
        var pixels = new Rect((area.Min - View.Min) * scale, area.Size * scale);
        clips.Push(pixels.Intersect(Clip));
        ApplyClip();
    }

    public void PopClip()
    {
        Flush();
        clips.Pop();
        ApplyClip();
    }

    /// <summary>From here on it notes where its quads lie.</summary>
    public void BeginMeasuring()
    {
        Flush();
        measured = (new(float.MaxValue), new(float.MinValue));
    }

    /// <summary>The box around the quads since <see cref="BeginMeasuring"/>; null when there were none.</summary>
    public Rect? EndMeasuring()
    {
        Flush();
        var (min, max) = measured!.Value;
        measured = null;
        return min.X <= max.X ? Rect.FromCorners(min, max) : null;
    }

    public void Flush()
    {
        if (waiting.Count == 0) return;
        if (measured is { } box) measured = Widened(box);
        Counts.Quads += waiting.Count;
        Submit(waiting, texture, 0, waiting.Count);
        waiting.Clear();
    }

    Rect Clip => clips.TryPeek(out var clip) ? clip : new Rect(Vector2.Zero, TargetSize);

    (Vector2, Vector2) Widened((Vector2 Min, Vector2 Max) box)
    {
        foreach (ref readonly var quad in waiting.Vertices)
        {
            var bounds = quad.Bounds;
            box = (Vector2.Min(box.Min, bounds.Min), Vector2.Max(box.Max, bounds.Max));
        }
        return box;
    }

    void Submit<TVertex>(Mesh<TVertex> mesh, Texture? picture, int first, int count) where TVertex : unmanaged
    {
        if (count == 0) return;
        Counts.Calls++;
        if (!Device.IsReady) return;

        // The GPU counts rows from below; drawn upside down, a target has its top row first like every other texture.
        var scale = new Vector2(2, Target is null ? 2 : -2) / View.Size;
        var offset = -View.Center * scale;
        if (!material.Shader.TryUse(new(scale.X, scale.Y, offset.X, offset.Y), picture, values, material.Values)) return;
        Device.SetBlend(material.Blend);
        mesh.Draw(first, count);
    }

    void ApplyClip()
    {
        if (!Device.IsReady) return;
        Vector2 min = Vector2.Round(Clip.Min), size = Vector2.Round(Clip.Max) - min;
        float firstRow = Target is null ? min.Y : Target.Height - min.Y - size.Y;
        Device.Gl.Scissor((int)min.X, (int)firstRow, (uint)size.X, (uint)size.Y);
    }
}
