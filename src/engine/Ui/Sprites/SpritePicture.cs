namespace Zorth.Engine;

/// <summary>A sprite in the atlas: its part of the texture, and its borders and margins in pixels. <c>IsWhole</c> is false while another thread is still drawing it.</summary>
/// <param name="EmptyBelow">The empty part at its bottom, as a share of its height.</param>
internal readonly record struct SpritePicture(Rect Part, Edges Border, Edges Margin, bool IsWhole = true, int Version = 0, float EmptyBelow = 0);
