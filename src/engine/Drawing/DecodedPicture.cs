namespace Zorth.Engine;

/// <summary>A picture read from a file: premultiplied pixels of four bytes each, the top row first.</summary>
public readonly record struct DecodedPicture(int Width, int Height, byte[] Pixels);
