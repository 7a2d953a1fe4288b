using System.Numerics;
using Zorth.Engine;

namespace Zorth.Client.Battle.Combat;

/// <summary>Tells whether land between the camera and the ship fills the picture, because the camera stands in a rock or behind one.</summary>
public static class LandBeforeEye
{
    /// <summary>How far the tested points lie apart, in shares of the distance to the ship: they span most of the picture.</summary>
    private const float Aside = 0.4f, Above = 0.38f;

    /// <summary>Of its ten points so many must be hidden to say yes, and no more than so few to say no again.</summary>
    private const int Most = 4, Least = 2;

    /// <summary>How much of the way to the ship counts: beside her, land is meant to be seen.</summary>
    private const float Reach = 0.7f;

    /// <param name="did">The answer a moment ago: a tree that passes by doesn't change it.</param>
    public static bool Fills(SeenLand land, Vector3 eye, Vector3 lookAt, bool did)
    {
        var way = lookAt - eye;
        var right = Turns.Direction(Vector3.Cross(Vector3.UnitY, way)) * (Aside * way.Length());
        var up = Vector3.UnitY * (Above * way.Length());
        var hidden = 0;
        for (var row = 0; row < 2; row++)
        {
            for (var column = -2; column <= 2; column++)
            {
                var ray = way + right * column + up * row;
                if (land.Meet(eye, Vector3.Normalize(ray), ray.Length() * Reach) != null)
                    hidden++;
            }
        }
        return hidden >= Most || did && hidden > Least;
    }
}
