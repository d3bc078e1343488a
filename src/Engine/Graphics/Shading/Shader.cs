using Silk.NET.OpenGL;

namespace Engine.Graphics;

/// <summary>
/// A program for the GPU, compiled when it first draws. Besides the <see cref="ShaderValues"/> it may ask for "view"
/// (scale and offset from the batch's units to the target), "picture" (the texture being drawn) and "dyes".
/// </summary>
public sealed class Shader
{
    readonly record struct Uniform(string Name, int Place, UniformType Type);

    static readonly Dictionary<string, Shader> known = [];

    Uniform[] uniforms = [];
    uint program;
    bool isBroken;

    Shader(string name) => Name = name;

    public string Name { get; }

    internal bool IsCompiled => program != 0;

    static GL Gl => Device.Gl;

    public static Shader Named(string name) => known.TryGetValue(name, out var shader) ? shader : known[name] = new Shader(name);

    /// <summary>Needs a window.</summary>
    /// <exception cref="ContentException">Names the file and line that the driver does not accept.</exception>
    public void Compile()
    {
        if (IsCompiled) return;
        var source = new ShaderSource(Name);
        uint made = Gl.CreateProgram();
        Attach(made, source, isVertex: true);
        Attach(made, source, isVertex: false);
        Gl.LinkProgram(made);
        if (Gl.GetProgram(made, ProgramPropertyARB.LinkStatus) == 0)
            throw new ContentException(ShaderSource.FileOf(Name), 0, Gl.GetProgramInfoLog(made));

        uniforms = new Uniform[Gl.GetProgram(made, ProgramPropertyARB.ActiveUniforms)];
        for (uint index = 0; index < uniforms.Length; index++)
        {
            string name = Gl.GetActiveUniform(made, index, out _, out var type);
            uniforms[index] = new(name, Gl.GetUniformLocation(made, name), type);
        }
        program = made;
        Device.LiveObjects++;
    }

    /// <summary>False when it cannot be compiled, which is logged once; what it would draw is left out.</summary>
    internal bool TryUse(Vector4 view, Texture? picture, ShaderValues? own, ShaderValues material)
    {
        if (!IsCompiled && !TryCompile()) return false;
        Gl.UseProgram(program);
        int unit = 0;
        foreach (var (name, place, type) in uniforms)
        {
            var (numbers, texture) = name switch
            {
                "view" => new(view, null),
                "dyes" => new(default, Dye.Table),
                "picture" when picture is not null => new(default, picture),
                _ => ShaderValues.Strongest(name, own, material),
            };
            switch (type)
            {
                case UniformType.Float: Gl.Uniform1(place, numbers.X); break;
                case UniformType.FloatVec2: Gl.Uniform2(place, numbers.X, numbers.Y); break;
                case UniformType.FloatVec3: Gl.Uniform3(place, numbers.X, numbers.Y, numbers.Z); break;
                case UniformType.FloatVec4: Gl.Uniform4(place, numbers); break;
                case UniformType.Int or UniformType.Bool: Gl.Uniform1(place, (int)numbers.X); break;
                case UniformType.Sampler2D or UniformType.Sampler2DArray:
                    (texture ?? Texture.White).Bind(unit);
                    Gl.Uniform1(place, unit);
                    unit++;
                    break;
            }
        }
        return true;
    }

    internal bool TryCompile()
    {
        try
        {
            if (!isBroken) Compile();
        }
        catch (ContentException problem) when (!Log.FaultsAreFatal)
        {
            Log.Error($"[Shader] {problem.Message}");
            isBroken = true;
        }
        return !isBroken;
    }

    static void Attach(uint program, ShaderSource source, bool isVertex)
    {
        uint half = Gl.CreateShader(isVertex ? ShaderType.VertexShader : ShaderType.FragmentShader);
        Gl.ShaderSource(half, source.Text(isVertex));
        Gl.CompileShader(half);
        if (Gl.GetShader(half, ShaderParameterName.CompileStatus) == 0) throw source.Explain(isVertex, Gl.GetShaderInfoLog(half));
        Gl.AttachShader(program, half);
        Gl.DeleteShader(half);
    }
}
