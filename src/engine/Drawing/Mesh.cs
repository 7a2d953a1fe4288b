using System.Numerics;
using Raylib_cs;

namespace Zorth.Engine;

/// <summary>The vertices and triangles of a shape, which can be changed at any time. The front of a triangle is where Cross(b - a, c - a) points.</summary>
public sealed unsafe class Mesh : IDisposable
{
    // Positions, normals, colours and two sets of texture coordinates, each in its own buffer, so that only changed ones are uploaded.
    private static readonly (uint Slot, int Parts, int Type, bool Normalised, int Size)[] s_layout =
        [(0, 3, 0x1406, false, 12), (2, 3, 0x1406, false, 12), (3, 4, 0x1401, true, 4), (1, 2, 0x1406, false, 8), (5, 2, 0x1406, false, 8)];

    private readonly uint[] m_buffers = new uint[5];
    private readonly int[] m_rooms = new int[5];
    private readonly bool[] m_stale = new bool[6];
    private uint m_array, m_indexBuffer;
    private int m_indexRoom;
    private Vector3[] m_positions = [], m_normals = [];
    private uint[] m_colours = [];
    private Vector2[] m_uv = [], m_uv2 = [];
    private int[] m_triangles = [];
    private Bounds? m_bounds;

    public string Name { get; set; } = "";

    public int CornerCount => m_positions.Length;

    /// <summary>The array isn't copied: after changing its elements, set it again. The same holds for the other arrays.</summary>
    public Vector3[] Positions
    {
        get => m_positions;
        set
        {
            m_positions = value;
            m_stale[0] = true;
            if (!m_hasOwnBounds)
                m_bounds = null;
        }
    }

    public Vector3[] Normals { get => m_normals; set { m_normals = value; m_stale[1] = true; } }

    /// <summary>Colours with red in the lowest byte, then green, blue and alpha.</summary>
    public uint[] Colours { get => m_colours; set { m_colours = value; m_stale[2] = true; } }

    public Vector2[] Uv { get => m_uv; set { m_uv = value; m_stale[3] = true; } }

    public Vector2[] Uv2 { get => m_uv2; set { m_uv2 = value; m_stale[4] = true; } }

    /// <summary>The indices of the vertices, three for each triangle.</summary>
    public int[] Triangles
    {
        get => m_triangles;
        set
        {
            m_triangles = value;
            DrawnIndices = value.Length;
            m_stale[5] = true;
        }
    }

    /// <summary>How many of the indices are drawn. Setting the triangles sets this to all of them.</summary>
    public int DrawnIndices { get; set; }

    private bool m_hasOwnBounds;

    /// <summary>The box around the vertices, unless another one has been set.</summary>
    public Bounds Bounds
    {
        get => m_bounds ??= Bounds.Of(m_positions);
        set
        {
            m_bounds = value;
            m_hasOwnBounds = true;
        }
    }

    public static Mesh From(ModelMesh model) => new()
    {
        Name = model.Name,
        Positions = model.Positions,
        Normals = model.Normals,
        Colours = model.Colours,
        Uv = [.. model.Sun.Select(s => new Vector2(s, 0))],
        Triangles = model.Indices,
        Bounds = new Bounds(model.Min, model.Max),
    };

    public void Clear()
    {
        Positions = Normals = [];
        Colours = [];
        Uv = Uv2 = [];
        Triangles = [];
        m_hasOwnBounds = false;
        m_bounds = null;
    }

    /// <summary>Computes smooth normals: for each vertex the mean of its triangles, weighted by their size.</summary>
    public void RecalculateNormals()
    {
        var normals = m_normals.Length == m_positions.Length ? m_normals : new Vector3[m_positions.Length];
        Array.Clear(normals);
        for (var i = 0; i + 2 < m_triangles.Length; i += 3)
        {
            var (a, b, c) = (m_triangles[i], m_triangles[i + 1], m_triangles[i + 2]);
            var normal = Vector3.Cross(m_positions[b] - m_positions[a], m_positions[c] - m_positions[a]);
            normals[a] += normal;
            normals[b] += normal;
            normals[c] += normal;
        }
        for (var i = 0; i < normals.Length; i++)
            normals[i] = normals[i].LengthSquared() > 1e-16f ? Vector3.Normalize(normals[i]) : Vector3.UnitY;
        Normals = normals;
    }

    /// <summary>Draws the mesh with the current material.</summary>
    internal void Draw() => Draw(0, Math.Min(DrawnIndices, m_triangles.Length));

    internal void Draw(int first, int count)
    {
        if (count <= 0 || m_positions.Length == 0)
            return;
        if (m_array == 0)
            m_array = Rlgl.LoadVertexArray();
        Gpu.UseVertexArray(m_array);
        fixed (void* positions = m_positions, normals = m_normals, colours = m_colours, uv = m_uv, uv2 = m_uv2)
        {
            Send(0, positions, m_positions.Length);
            Send(1, normals, m_normals.Length);
            Send(2, colours, m_colours.Length);
            Send(3, uv, m_uv.Length);
            Send(4, uv2, m_uv2.Length);
        }
        if (m_stale[5])
        {
            m_stale[5] = false;
            fixed (int* data = m_triangles)
            {
                if (m_triangles.Length > m_indexRoom)
                {
                    Gpu.Release(Gpu.Thing.Buffer, m_indexBuffer);
                    m_indexBuffer = Rlgl.LoadVertexBufferElement(data, m_triangles.Length * 4, true);
                    m_indexRoom = m_triangles.Length;
                }
                else
                {
                    Rlgl.UpdateVertexBufferElements(m_indexBuffer, data, m_triangles.Length * 4, 0);
                }
            }
        }
        Gpu.DrawIndexed(first, count);
    }

    private void Send(int part, void* data, int count)
    {
        if (!m_stale[part])
            return;
        m_stale[part] = false;
        var (slot, parts, type, normalised, size) = s_layout[part];
        if (count == 0 || count < m_positions.Length)
        {
            Rlgl.DisableVertexAttribute(slot);
            return;
        }
        if (count > m_rooms[part])
        {
            Gpu.Release(Gpu.Thing.Buffer, m_buffers[part]);
            m_buffers[part] = Rlgl.LoadVertexBuffer(data, count * size, true);
            m_rooms[part] = count;
        }
        else
        {
            Rlgl.UpdateVertexBuffer(m_buffers[part], data, count * size, 0);
            Rlgl.EnableVertexBuffer(m_buffers[part]);
        }
        Painter.Attribute(slot, parts, type, normalised, size, 0);
    }

    public void Dispose()
    {
        Release();
        GC.SuppressFinalize(this);
    }

    ~Mesh() => Release();

    private void Release()
    {
        foreach (var buffer in m_buffers)
            Gpu.Release(Gpu.Thing.Buffer, buffer);
        Gpu.Release(Gpu.Thing.Buffer, m_indexBuffer);
        Gpu.Release(Gpu.Thing.VertexArray, m_array);
        Array.Clear(m_buffers);
        Array.Clear(m_rooms);
        m_array = m_indexBuffer = 0;
        m_indexRoom = 0;
        Array.Fill(m_stale, true);
    }
}
