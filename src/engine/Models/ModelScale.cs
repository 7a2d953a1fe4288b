using System.Numerics;

namespace Zorth.Engine;

internal static class ModelScale
{
    /// <summary>Reads a scale, given as one number for all axes, as width and height, or as x, y and z.</summary>
    public static Vector3 Read(RecipeLine line, string text)
    {
        var n = line.ParseNumbers(text, 1, 3);
        if (n.Contains(0))
            throw line.MakeError("a scale of 0");
        return n.Length switch { 1 => new(n[0]), 2 => new(n[0], n[1], n[0]), _ => new(n[0], n[1], n[2]) };
    }
}
