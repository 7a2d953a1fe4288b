namespace Zorth.Engine;

public enum PixelKind
{
    /// <summary>Red, green, blue, alpha: a byte each, premultiplied.</summary>
    Rgba,

    /// <summary>One byte.</summary>
    Grey,

    /// <summary>One float of 4 bytes.</summary>
    Float,
}
