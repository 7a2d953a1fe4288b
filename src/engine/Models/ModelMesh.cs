using System.Numerics;

namespace Zorth.Engine;

/// <summary>
/// A built model as plain arrays, one entry a corner. A triangle's front is where Cross(b - a, c - a) points.
/// <para>Colours are red, green, blue, alpha from the lowest byte up, not premultiplied. Alpha is no opacity: its lower half
/// (up to 126) is the baked shade of own paint, its upper half (129 and more) that of paint which takes the team's colour.</para>
/// </summary>
public sealed class ModelMesh
{
    public required string Name { get; init; }
    public required Vector3[] Positions { get; init; }
    public required Vector3[] Normals { get; init; }

    /// <summary>Shade takes the longest to build, and who only asks for nodes or bounds never waits for it.</summary>
    public required Lazy<uint[]> Shaded { get; init; }
    public uint[] Colours => Shaded.Value;

    public required int[] Indices { get; init; }

    /// <summary>Baked sunlight, 0 to 1 a corner. Empty where all is lit, as on everything that moves.</summary>
    public float[] Sun { get; init; } = [];

    public ModelNode[] Nodes { get; init; } = [];

    /// <summary>Outlines (x, z) at the waterline, one a hull: for foam and contact with the water.</summary>
    public Vector2[][] Feet { get; init; } = [];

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

    /// <summary>The shade, 0 to 1, and whether the corner takes the team's colour.</summary>
    public static (float Shade, bool Team) ReadAlpha(uint colour)
    {
        var alpha = colour >> 24;
        return alpha >= 128 ? ((alpha - 129) / 126f, true) : (alpha / 126f, false);
    }
}
