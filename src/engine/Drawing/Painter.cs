using System.Numerics;
using Raylib_cs;

namespace Zorth.Engine;

/// <summary>Draws lists of triangles or rectangles at once, for the user interface and effects. Use it only while a frame is drawn; without a window it does nothing.</summary>
public static unsafe class Painter
{
    private const int Buffers = 4;

    private static readonly uint[] s_arrays = new uint[Buffers], s_vertices = new uint[Buffers], s_indices = new uint[Buffers];
    private static readonly int[] s_vertexRoom = new int[Buffers], s_indexRoom = new int[Buffers];
    private static int s_next;
    private static int[] s_quads = [];
    private static Material? s_flat;

    /// <summary>
    /// The matrix from the vertices to the picture, in which x and y go from -1 to 1. It is set for pixels before the screen's canvases are drawn,
    /// and for world positions before those of a camera.
    /// </summary>
    public static Matrix4x4 View { get; set; } = Matrix4x4.Identity;

    /// <summary>The default material: colour times texture, blended, without depth.</summary>
    public static Material Flat => s_flat ??= new Material("flat") { Name = "flat", IsTransparent = true, TestsDepth = false, WritesDepth = false, Culling = Culling.None };

    /// <summary>Draws triangles, with three indices each.</summary>
    public static void DrawTriangles(ReadOnlySpan<Vertex> vertices, ReadOnlySpan<int> indices, Texture? texture = null, Material? material = null, ShaderValues? values = null)
    {
        if (!Gpu.IsReady || indices.IsEmpty || vertices.IsEmpty)
            return;
        material ??= Flat;
        var variant = material.Use(View, values);
        if (variant.World >= 0)
            Gpu.SetUniform(variant.World, Matrix4x4.Identity);
        if (texture != null || material == Flat)
            Gpu.UseTexture(0, (texture ?? Texture.White).Use());
        var buffer = s_next;
        s_next = (s_next + 1) % Buffers;
        Fill(buffer, vertices, indices);
        Gpu.DrawIndexed(0, indices.Length);
    }

    /// <summary>Draws rectangles, with four vertices each, in order around the rectangle.</summary>
    public static void DrawQuads(ReadOnlySpan<Vertex> vertices, Texture? texture = null, Material? material = null, ShaderValues? values = null)
    {
        if (!Gpu.IsReady)
            return;
        var count = vertices.Length / 4;
        if (s_quads.Length < count * 6)
        {
            s_quads = new int[Math.Max(count, 1024) * 2 * 6];
            for (var i = 0; i < s_quads.Length / 6; i++)
                (s_quads[i * 6], s_quads[i * 6 + 1], s_quads[i * 6 + 2], s_quads[i * 6 + 3], s_quads[i * 6 + 4], s_quads[i * 6 + 5]) =
                    (i * 4, i * 4 + 1, i * 4 + 2, i * 4, i * 4 + 2, i * 4 + 3);
        }
        DrawTriangles(vertices, s_quads.AsSpan(0, count * 6), texture, material, values);
    }

    private static void Fill(int buffer, ReadOnlySpan<Vertex> vertices, ReadOnlySpan<int> indices)
    {
        if (s_vertexRoom[buffer] < vertices.Length || s_indexRoom[buffer] < indices.Length)
        {
            Gpu.Release(Gpu.Thing.VertexArray, s_arrays[buffer]);
            Gpu.Release(Gpu.Thing.Buffer, s_vertices[buffer]);
            Gpu.Release(Gpu.Thing.Buffer, s_indices[buffer]);
            s_vertexRoom[buffer] = Math.Max(4096, vertices.Length * 3 / 2);
            s_indexRoom[buffer] = Math.Max(6144, indices.Length * 3 / 2);
            s_arrays[buffer] = Rlgl.LoadVertexArray();
            Gpu.UseVertexArray(s_arrays[buffer]);
            s_vertices[buffer] = Rlgl.LoadVertexBuffer(null, s_vertexRoom[buffer] * sizeof(Vertex), true);
            Attribute(0, 3, 0x1406, false, sizeof(Vertex), 0);
            Attribute(3, 4, 0x1401, true, sizeof(Vertex), 12);
            Attribute(1, 2, 0x1406, false, sizeof(Vertex), 16);
            s_indices[buffer] = Rlgl.LoadVertexBufferElement(null, s_indexRoom[buffer] * sizeof(int), true);
        }
        Gpu.UseVertexArray(s_arrays[buffer]);
        fixed (Vertex* data = vertices)
            Rlgl.UpdateVertexBuffer(s_vertices[buffer], data, vertices.Length * sizeof(Vertex), 0);
        fixed (int* data = indices)
            Rlgl.UpdateVertexBufferElements(s_indices[buffer], data, indices.Length * sizeof(int), 0);
    }

    internal static void Attribute(uint slot, int parts, int type, bool normalised, int stride, int offset)
    {
        Rlgl.SetVertexAttribute(slot, parts, type, normalised, stride, offset);
        Rlgl.EnableVertexAttribute(slot);
    }

    internal static void Close()
    {
        Array.Clear(s_arrays);
        Array.Clear(s_vertexRoom);
        Array.Clear(s_indexRoom);
        Array.Clear(s_vertices);
        Array.Clear(s_indices);
    }
}
