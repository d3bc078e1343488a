using System.Reflection;
using System.Runtime.InteropServices;
using Silk.NET.OpenGL;

namespace Engine.Graphics;

/// <summary>
/// Tells the GPU how a vertex is built: the fields of its struct, in their order, are the shader's inputs 0, 1, 2 …
/// </summary>
static unsafe class VertexLayout
{
    public static void Describe<TVertex>(bool perInstance) where TVertex : unmanaged
    {
        var gl = Device.Gl;
        uint input = 0, stride = (uint)sizeof(TVertex);
        var fields = typeof(TVertex).GetFields(BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic);
        foreach (var field in fields.OrderBy(field => field.MetadataToken))
        {
            void* offset = (void*)Marshal.OffsetOf<TVertex>(field.Name);
            if (field.FieldType == typeof(QuadLook))
                gl.VertexAttribIPointer(input, 4, VertexAttribIType.UnsignedByte, stride, offset);
            else if (IsFourBytes(field.FieldType))
                gl.VertexAttribPointer(input, 4, VertexAttribPointerType.UnsignedByte, true, stride, offset);
            else gl.VertexAttribPointer(input, FloatsIn(field.FieldType), VertexAttribPointerType.Float, false, stride, offset);
            gl.VertexAttribDivisor(input, perInstance ? 1u : 0);
            gl.EnableVertexAttribArray(input);
            input++;
        }
    }

    static bool IsFourBytes(Type type) => type == typeof(PackedColor) || type == typeof(uint);

    static int FloatsIn(Type type) => Marshal.SizeOf(type) / sizeof(float);
}
