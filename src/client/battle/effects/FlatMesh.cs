using System.Numerics;
using Zorth.Engine;

namespace Zorth.Client.Battle.SeaEffects;

/// <summary>A mesh of unlit triangles that can change every frame. Its vertices are in world space, whatever the position of its object.</summary>
internal sealed class FlatMesh
{
    private readonly Mesh m_mesh = new() { Name = "flat", Bounds = Bounds.Everywhere };
    private readonly MeshRenderer m_renderer;

    public Vector3[] Positions { get; private set; } = [];

    public Vector2[] Uv { get; private set; } = [];

    /// <summary>The colours of the vertices, premultiplied with their alpha.</summary>
    public uint[] Colours { get; private set; } = [];

    public int[] Triangles { get; private set; } = [];

    public FlatMesh(SceneObject owner, Texture? texture = null, string shader = "flat")
    {
        m_renderer = owner.Get<MeshRenderer>() ?? owner.AddComponent<MeshRenderer>();
        m_renderer.Mesh = m_mesh;
        m_renderer.Material = new Material(shader) { Name = shader, IsTransparent = true, WritesDepth = false, Culling = Culling.None, Texture = texture ?? Texture.White };
    }

    public Material Material => m_renderer.Material;

    public Texture Texture { set => m_renderer.Material.Texture = value; }

    public bool Shown { set => m_renderer.Enabled = value; }

    public Bounds Bounds { set => m_mesh.Bounds = value; }

    /// <summary>Makes the arrays large enough. Their old contents may be lost.</summary>
    public void Reserve(int corners, int indices)
    {
        if (Positions.Length < corners)
        {
            var room = Math.Max(corners, Positions.Length * 2);
            (Positions, Uv, Colours) = (new Vector3[room], new Vector2[room], new uint[room]);
        }
        if (Triangles.Length < indices)
            Triangles = new int[Math.Max(indices, Triangles.Length * 2)];
    }

    /// <summary>Writes the triangles of a ribbon whose vertices are pairs of left and right edges. Returns the number of indices.</summary>
    public int WriteRibbonTriangles(int pairs)
    {
        var at = 0;
        for (var k = 0; k < 2 * (pairs - 1); k += 2)
        {
            (Triangles[at++], Triangles[at++], Triangles[at++]) = (k, k + 2, k + 1);
            (Triangles[at++], Triangles[at++], Triangles[at++]) = (k + 1, k + 2, k + 3);
        }
        return at;
    }

    /// <summary>Writes the triangles of a grid whose vertices are in rows. Returns the number of indices.</summary>
    public int WriteGridTriangles(int columns, int rows)
    {
        var at = 0;
        for (var r = 0; r < rows - 1; r++)
        {
            for (var c = 0; c < columns - 1; c++)
            {
                var k = r * columns + c;
                (Triangles[at++], Triangles[at++], Triangles[at++]) = (k, k + columns, k + 1);
                (Triangles[at++], Triangles[at++], Triangles[at++]) = (k + 1, k + columns, k + columns + 1);
            }
        }
        return at;
    }

    /// <summary>Uploads the arrays after they were changed.</summary>
    /// <param name="indices">The number of indices to draw.</param>
    public void Upload(int indices)
    {
        (m_mesh.Positions, m_mesh.Uv, m_mesh.Colours, m_mesh.Triangles) = (Positions, Uv, Colours, Triangles);
        m_mesh.DrawnIndices = indices;
    }

    /// <summary>Uploads only the positions, if nothing else has changed.</summary>
    public void UploadPositions() => m_mesh.Positions = Positions;

    public void Dispose() => m_mesh.Dispose();
}
