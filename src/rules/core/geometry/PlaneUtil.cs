/*
 * Drops a world vector's height, so that its z becomes the plane's y.
 */
using System.Numerics;

namespace Zorth;

public static class PlaneUtil
{
    public static PlaneVector ToPlane(this Vector3 vector) => new(vector.X, vector.Z);
}
