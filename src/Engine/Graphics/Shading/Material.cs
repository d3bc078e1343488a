namespace Engine.Graphics;

/// <summary>How a new pixel meets the one that is there. All colours have their alpha multiplied in.</summary>
public enum Blend
{
    Over,
    Add,
    Multiply,
    /// <summary>Lights that add up and never burn out.</summary>
    Screen,
    /// <summary>The brighter of the two, channel by channel.</summary>
    Max,
    Replace,
    /// <summary>Leaves no colour of its own, and of the old one only what it does not cover.</summary>
    Erase,
}

/// <summary>A shader from the content folder "shaders", a blend, and values for the shader.</summary>
public sealed class Material(string shader, Blend blend = Blend.Over)
{
    /// <summary>Picture × tint, dyed if the quad says so.</summary>
    public static readonly Material Sprite = new("sprite");

    /// <summary>Puts a texture in the place of what was there.</summary>
    public static readonly Material Copy = new("copy", Blend.Replace);

    public Shader Shader { get; } = Shader.Named(shader);
    public Blend Blend => blend;
    public ShaderValues Values { get; } = new();
}
