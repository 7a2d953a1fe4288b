using System.Numerics;
using Zorth.Engine;

namespace Zorth.Client.Battle.Combat;

/// <summary>Tells whether land between the camera and the ship hides most of the picture, because the camera is inside a rock or behind one.</summary>
public static class ViewObstruction
{
    /// <summary>The distance between the tested points, as shares of the distance to the ship: together they cover most of the picture.</summary>
    private const float ColumnSpacing = 0.4f, RowSpacing = 0.38f;

    /// <summary>The view counts as hidden if at least so many of ten points are. Once hidden, it stays so while more than the second number are.</summary>
    private const int HiddenFrom = 4, StaysHiddenAbove = 2;

    /// <summary>The share of the way to the ship in which land counts as hiding it: land beside the ship should be seen.</summary>
    private const float Reach = 0.7f;

    /// <param name="wasHidden">The previous answer. It makes a difference for few hidden points, so that the answer doesn't change back and forth.</param>
    public static bool IsHidden(SeenLand land, Vector3 eye, Vector3 lookAt, bool wasHidden)
    {
        var way = lookAt - eye;
        var right = VectorMath.NormalizeOrZero(Vector3.Cross(Vector3.UnitY, way)) * (ColumnSpacing * way.Length());
        var up = Vector3.UnitY * (RowSpacing * way.Length());
        var hidden = 0;
        for (var row = 0; row < 2; row++)
        {
            for (var column = -2; column <= 2; column++)
            {
                var ray = way + right * column + up * row;
                if (land.FindHit(eye, Vector3.Normalize(ray), ray.Length() * Reach) != null)
                    hidden++;
            }
        }
        return hidden >= HiddenFrom || wasHidden && hidden > StaysHiddenAbove;
    }
}
