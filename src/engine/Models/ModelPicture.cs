namespace Zorth.Engine;

/// <summary>A painted model: square, rows from the top, premultiplied red, green, blue, alpha from the lowest byte up.</summary>
public sealed record ModelPicture(int Size, uint[] Pixels);
