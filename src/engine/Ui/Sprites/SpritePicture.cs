namespace Zorth.Engine;

/// <summary>A sprite as it was drawn into the atlas: its part of it, and its borders and margins in pixels. What another thread is still drawing isn't whole yet.</summary>
/// <param name="EmptyBelow">The share of its height below the lowest pixel that was painted.</param>
internal readonly record struct SpritePicture(Rect Part, Edges Border, Edges Margin, bool IsWhole = true, int Version = 0, float EmptyBelow = 0);
