namespace Zorth.Engine;

/// <summary>A square picture of a model, with the top row first. Pixels are premultiplied, with red in the lowest byte, then green, blue and alpha.</summary>
public sealed record ModelPicture(int Size, uint[] Pixels);
