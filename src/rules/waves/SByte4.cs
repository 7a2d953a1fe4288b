using System.Numerics;

namespace Zorth.Rules.Waves;

/// <summary>A packed sample of the sea: its unit normal and, for amplitude 1, its height, each from -1 to 1.</summary>
public readonly struct SByte4(Vector3 normal, float height)
{
    private const float Scale = 127.5f;

    public readonly sbyte X = Pack(normal.X), Y = Pack(normal.Y), Z = Pack(normal.Z), W = Pack(height);

    private static sbyte Pack(float value) => (sbyte)(value * Scale);

    public Vector4 Values => new Vector4(X, Y, Z, W) / Scale;

    public Vector3 Normal => new Vector3(X, Y, Z) / Scale;

    public float Height => W / Scale;

    /// <summary>As the four bytes of a texture's colour.</summary>
    public uint Colour => (uint)((X + 128) | (Y + 128) << 8 | (Z + 128) << 16) | (uint)(W + 128) << 24;
}
