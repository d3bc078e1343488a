using System.Runtime.InteropServices;
using Silk.NET.OpenGL;

namespace Engine.Graphics;

public enum MeshKind
{
    /// <summary>Three vertices, or three indices if there are any, are a triangle.</summary>
    Triangles,
    /// <summary>Four vertices, going round, are a quad.</summary>
    Quads,
    /// <summary>Each vertex is a whole quad: the shader gets it four times and tells the corners apart by gl_VertexID.</summary>
    Instances,
}

/// <summary>
/// Vertices that stay on the GPU until they change. A vertex is a struct of floats, vectors, <see cref="Color"/>,
/// <see cref="PackedColor"/> (a vec4 of 0 to 1) and <see cref="QuadLook"/> (a uvec4).
/// </summary>
public sealed class Mesh<TVertex>(MeshKind kind = MeshKind.Triangles) : IDisposable where TVertex : unmanaged
{
    static ReadOnlySpan<int> TrianglesOfQuad => [0, 1, 2, 0, 2, 3];

    readonly List<int> indices = [];
    TVertex[] vertices = [];
    uint array, vertexBuffer, indexBuffer;
    bool verticesChanged, indicesChanged;

    public int Count { get; private set; }

    public ReadOnlySpan<TVertex> Vertices => vertices.AsSpan(0, Count);

    /// <summary>What a range is counted in when it is drawn: indices if there are any, else vertices.</summary>
    internal int Length => kind == MeshKind.Triangles && indices.Count > 0 ? indices.Count : Count;

    static GL Gl => Device.Gl;

    public void Clear()
    {
        Count = 0;
        if (kind == MeshKind.Triangles) indices.Clear();
    }

    public void Add(in TVertex vertex)
    {
        if (Count == vertices.Length) Grow(Count + 1);
        vertices[Count++] = vertex;
        verticesChanged = true;
    }

    public void Add(params ReadOnlySpan<TVertex> more)
    {
        if (Count + more.Length > vertices.Length) Grow(Count + more.Length);
        more.CopyTo(vertices.AsSpan(Count));
        Count += more.Length;
        verticesChanged = true;
    }

    public void AddIndices(params ReadOnlySpan<int> more)
    {
        indices.AddRange(more);
        indicesChanged = true;
    }

    /// <summary>Frees the GPU's memory.</summary>
    public void Dispose()
    {
        if (array == 0 || !Device.IsReady) return;
        Gl.DeleteVertexArray(array);
        Gl.DeleteBuffers([vertexBuffer, indexBuffer]);
        Device.LiveObjects--;
        array = 0;
    }

    internal unsafe void Draw(int first, int count)
    {
        Upload();
        if (kind == MeshKind.Instances)
        {
            if (first != 0) throw new ArgumentException("Instances are drawn from the first one on.", nameof(first));
            Gl.DrawArraysInstanced(PrimitiveType.TriangleStrip, 0, 4, (uint)count);
            return;
        }
        if (kind == MeshKind.Quads)
        {
            first = first / 4 * TrianglesOfQuad.Length;
            count = count / 4 * TrianglesOfQuad.Length;
        }
        if (indices.Count == 0) Gl.DrawArrays(PrimitiveType.Triangles, first, (uint)count);
        else Gl.DrawElements(PrimitiveType.Triangles, (uint)count, DrawElementsType.UnsignedInt, (void*)(first * sizeof(int)));
    }

    void Grow(int needed) => Array.Resize(ref vertices, Math.Max(needed, vertices.Length * 2));

    void Upload()
    {
        if (array == 0) Create();
        Gl.BindVertexArray(array);
        if (kind == MeshKind.Quads)
            for (int quad = indices.Count / TrianglesOfQuad.Length; quad < Count / 4; quad++)
                foreach (int corner in TrianglesOfQuad) AddIndices(quad * 4 + corner);
        if (verticesChanged)
        {
            Gl.BindBuffer(BufferTargetARB.ArrayBuffer, vertexBuffer);
            Gl.BufferData(BufferTargetARB.ArrayBuffer, Vertices, BufferUsageARB.StreamDraw);
        }
        if (indicesChanged)
            Gl.BufferData<int>(BufferTargetARB.ElementArrayBuffer, CollectionsMarshal.AsSpan(indices),
                BufferUsageARB.DynamicDraw);
        verticesChanged = indicesChanged = false;
    }

    void Create()
    {
        array = Gl.GenVertexArray();
        vertexBuffer = Gl.GenBuffer();
        indexBuffer = Gl.GenBuffer();
        Device.LiveObjects++;
        Gl.BindVertexArray(array);
        Gl.BindBuffer(BufferTargetARB.ArrayBuffer, vertexBuffer);
        Gl.BindBuffer(BufferTargetARB.ElementArrayBuffer, indexBuffer);
        VertexLayout.Describe<TVertex>(perInstance: kind == MeshKind.Instances);
        verticesChanged = true;
        indicesChanged = indices.Count > 0;
    }
}
