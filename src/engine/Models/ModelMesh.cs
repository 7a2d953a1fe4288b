using System.Numerics;

namespace Zorth.Engine;

/// <summary>
/// The mesh of a model as arrays with one element for each vertex. The front of a triangle is where Cross(b - a, c - a) points.
/// <para>Colours have red in the lowest byte, then green, blue and alpha, and aren't premultiplied. Alpha is no opacity but the precomputed shading: values up to 126
/// are for the model's own colour, values from 129 on for parts that take the team's colour.</para>
/// </summary>
public sealed class ModelMesh
{
    public required string Name { get; init; }
    public required Vector3[] Positions { get; init; }
    public required Vector3[] Normals { get; init; }

    /// <summary>The colours with the shading, computed when first needed: that takes longest, and many callers need only nodes or bounds.</summary>
    public required Lazy<uint[]> Shaded { get; init; }
    public uint[] Colours => Shaded.Value;

    public required int[] Indices { get; init; }

    /// <summary>The precomputed sunlight on each vertex, from 0 to 1. Empty for models that move, which are always in the sun.</summary>
    public float[] Sun { get; init; } = [];

    public ModelNode[] Nodes { get; init; } = [];

    /// <summary>The outlines of the hulls at the waterline (x, z), for foam.</summary>
    public Vector2[][] Waterlines { get; init; } = [];

    public Vector3 Min { get; init; }
    public Vector3 Max { get; init; }
    public int Triangles => Indices.Length / 3;

    public bool TryFindNode(string name, out ModelNode node)
    {
        foreach (var candidate in Nodes)
        {
            if (candidate.Name == name)
            {
                node = candidate;
                return true;
            }
        }
        node = default;
        return false;
    }

    /// <summary>Reads the alpha of a colour: the shading from 0 to 1, and whether the vertex takes the team's colour.</summary>
    public static (float Shade, bool Team) ReadAlpha(uint colour)
    {
        var alpha = colour >> 24;
        return alpha >= 128 ? ((alpha - 129) / 126f, true) : (alpha / 126f, false);
    }
}
