namespace Engine.Graphics;

/// <summary>
/// Numbers and textures for shaders, by the name of the uniform. A shader looks first at the renderer's values, then at
/// the material's, then at the global ones; what nobody sets is zero, or a white texture.
/// </summary>
public sealed class ShaderValues
{
    internal readonly record struct Value(Vector4 Numbers, Texture? Texture);

    public static readonly ShaderValues Global = new();

    readonly Dictionary<string, Value> values = [];

    public bool IsEmpty => values.Count == 0;

    public ShaderValues Set(string name, float value) => Set(name, new Vector4(value));

    public ShaderValues Set(string name, Vector2 value) => Set(name, new Vector4(value, 0, 0));

    /// <summary>Arrives as written, alpha not multiplied in.</summary>
    public ShaderValues Set(string name, Color value) => Set(name, value.ToVector());

    public ShaderValues Set(string name, Vector4 value) => Set(name, new Value(value, null));

    public ShaderValues Set(string name, Texture texture) => Set(name, new Value(default, texture));

    public float GetFloat(string name) => GetVector(name).X;

    public Color GetColor(string name) => Color.FromVector(GetVector(name));

    public Vector4 GetVector(string name) => values.GetValueOrDefault(name).Numbers;

    public void Reserve(int count) => values.EnsureCapacity(count);

    public void Remove(string name) => values.Remove(name);

    public void Clear() => values.Clear();

    internal static Value Strongest(string name, ShaderValues? own, ShaderValues material)
    {
        if (own is not null && own.values.TryGetValue(name, out var value)) return value;
        if (material.values.TryGetValue(name, out value)) return value;
        return Global.values.GetValueOrDefault(name);
    }

    ShaderValues Set(string name, Value value)
    {
        values[name] = value;
        return this;
    }
}
