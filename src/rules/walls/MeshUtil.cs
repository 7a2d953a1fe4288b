/*
 * Moves nearly coinciding vertices of a mesh onto one point, in place. FixDuplicates sorts vertex
 * indices into a grid over the mesh's bounds, so that only vertices sharing a cell are compared,
 * and Weld then joins each close pair. The array keeps its length and order, so triangle indices
 * into it stay valid.
 */
using System.Numerics;

namespace Zorth.Rules.Walls;

public static class MeshUtil
{
    private const int Buckets = 256;
    private const float DuplicateVertexThreshold = 0.001f;
    private const int DuplicateVertexRoundDigits = 3;

    /// <summary>Merges vertices that lie almost in one place, so that the edges of neighbouring triangles are equal.</summary>
    public static void FixDuplicates(Vector3[] vertices)
    {
        if (vertices.Length == 0)
            return;
        var (min, max) = (vertices[0].ToPlane(), vertices[0].ToPlane());
        foreach (var vertex in vertices)
        {
            min = PlaneVector.Min(min, vertex.ToPlane());
            max = PlaneVector.Max(max, vertex.ToPlane());
        }
        var (inverseX, inverseY) = (1 / (max.x - min.x), 1 / (max.y - min.y));
        var cells = new List<int>?[Buckets, Buckets];
        for (var i = 0; i < vertices.Length; i++)
        {
            var p = vertices[i].ToPlane();
            // Position in cells from the minimum: a vertex halfway along the range gets 128.
            var x = inverseX * ((p.x - min.x) * Buckets);
            var y = inverseY * ((p.y - min.y) * Buckets);
            var (cellX, cellY) = ((int)x, (int)y);
            // A vertex just past a cell's lower border is filed in the cell before it too, or it
            // would miss a partner across the border. At 5.0004 it goes into cells 5 and 4, and
            // meets one at 4.9997 in cell 4.
            var besideX = Beside(x - cellX);
            var besideY = Beside(y - cellY);
            File(i, cellX, cellY);
            if (besideX != 0)
                File(i, cellX + besideX, cellY);
            if (besideY != 0)
                File(i, cellX, cellY + besideY);
            if (besideX != 0 && besideY != 0)
                File(i, cellX + besideX, cellY + besideY);
        }
        foreach (var cell in cells)
        {
            // A null cell has a null count, which makes the comparison false and skips it.
            for (var a = 1; a < cell?.Count; a++)
            {
                // Pairs each vertex with those filed before it. Weld writes through the
                // references, so later pairs see the moved positions.
                for (var b = 0; b < a; b++)
                    Weld(ref vertices[cell[a]], ref vertices[cell[b]]);
            }
        }

        static int Beside(float fraction) =>
            fraction is >= 0 and < DuplicateVertexThreshold ? -1 : fraction is > -DuplicateVertexThreshold and <= 0 ? 1 : 0;

        void File(int vertex, int x, int y)
        {
            // Drops neighbours outside the grid. A vertex at the maximum can come out at exactly
            // 256, which is dropped, but its fraction of 0 also files it in 255.
            if (x is >= 0 and < Buckets && y is >= 0 and < Buckets)
                (cells[x, y] ??= []).Add(vertex);
        }
    }

    private static void Weld(ref Vector3 vertex, ref Vector3 earlier)
    {
        var (dx, dz) = (vertex.X - earlier.X, vertex.Z - earlier.Z);
        // Height is not compared. Vertices already equal in X and Z are left alone and keep their
        // own heights.
        if (dx == 0 && dz == 0 || MathF.Abs(dx) >= DuplicateVertexThreshold || MathF.Abs(dz) >= DuplicateVertexThreshold)
            return;
        // Both ends take the rounded place and the height of the later vertex: X of 1.2344 and
        // 1.2349 both become 1.234 if the later one has 1.2344.
        vertex = earlier = new Vector3(MathF.Round(vertex.X, DuplicateVertexRoundDigits), vertex.Y, MathF.Round(vertex.Z, DuplicateVertexRoundDigits));
    }
}
