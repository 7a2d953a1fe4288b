namespace Zorth.Engine;

/// <summary>Which faces are left out. The front is where Cross(b - a, c - a) points.</summary>
public enum Culling
{
    Back,
    Front,
    None,
}
