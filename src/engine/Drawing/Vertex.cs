using System.Numerics;
using System.Runtime.InteropServices;

namespace Zorth.Engine;

/// <summary>A vertex for <see cref="Painter"/>: position, premultiplied colour, and texture coordinates from the upper left corner.</summary>
[StructLayout(LayoutKind.Sequential)]
public struct Vertex(Vector3 position, uint colour, Vector2 uv)
{
    public Vector3 Position = position;
    public uint Colour = colour;
    public Vector2 Uv = uv;

    public Vertex(Vector2 position, uint colour, Vector2 uv) : this(new Vector3(position, 0), colour, uv) { }
}
