namespace Zorth.Engine;

/// <summary>Which side of triangles isn't drawn. The front is where Cross(b - a, c - a) points.</summary>
public enum Culling
{
    Back,
    Front,
    None,
}
