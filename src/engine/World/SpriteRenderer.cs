/*
 * Draws one textured quad for a sprite. LocalRect derives the rectangle from the sprite's size,
 * pivot and flips, and both WorldBounds and Paint build on it, so that the bounds match what is
 * drawn. Paint asks the sprite for a picture that suits its size on the screen. Without a sprite,
 * the rectangle is empty and nothing is painted.
 */
using System.Numerics;

namespace Zorth.Engine;

/// <summary>Draws a sprite in the world, in the plane of its object.</summary>
public sealed class SpriteRenderer : Renderer
{
    private static readonly Material s_sprites = new("flat") { Name = "sprites", IsTransparent = true, WritesDepth = false, Culling = Culling.None };

    [Bound] private Sprite? m_sprite;
    [Bound] private Colour m_colour = Colour.White;
    [Bound] private bool m_flipX;
    [Bound] private bool m_flipY;
    [Bound] private float m_pixelsPerUnit = 100;

    public Sprite? Sprite { get => m_sprite; set => m_sprite = value; }

    public Colour Colour { get => m_colour; set => m_colour = value; }

    /// <summary>How many units of the sprite make one world unit.</summary>
    public float PixelsPerUnit { get => m_pixelsPerUnit; set => m_pixelsPerUnit = Math.Max(value, 0.001f); }

    private protected override Material DefaultMaterial() => s_sprites;

    /// <summary>The sprite's rectangle in the object's coordinates.</summary>
    public Rect LocalRect
    {
        get
        {
            if (m_sprite == null)
                return default;
            var size = m_sprite.Size / m_pixelsPerUnit;
            // The pivot lies at the object's origin, so flipping must mirror it too. A sprite 2
            // units wide with its pivot at 0.25 reaches from -0.5 to 1.5, and flipped from -1.5 to
            // 0.5.
            var pivot = new Vector2(m_flipX ? 1 - m_sprite.Pivot.X : m_sprite.Pivot.X, m_flipY ? 1 - m_sprite.Pivot.Y : m_sprite.Pivot.Y);
            return new Rect(-size * pivot, size);
        }
    }

    public override Bounds WorldBounds
    {
        get
        {
            var rect = LocalRect;
            return new Bounds(new Vector3(rect.Min, 0), new Vector3(rect.Max, 0)).Transformed(Transform.WorldMatrix);
        }
    }

    internal override void Paint(in DrawView view)
    {
        if (m_sprite == null)
            return;
        var rect = LocalRect;
        var world = Transform.WorldMatrix;
        // Used when the view has no camera from which to work out a size on the screen.
        var pixels = Vector2.One * 64;
        if (view.Camera is { } camera)
            pixels = rect.Size * (Transform.WorldScale.Y * camera.PixelsPerUnit(Transform.Position));
        var (texture, part) = m_sprite.PictureFor(pixels);
        // The opacity must go into the alpha before premultiplying, so that the colour fades along
        // with it.
        var colour = (m_colour with { A = m_colour.A * view.Opacity }).Premultiplied;
        // Flipping swaps the edges of the texture, not the corners of the quad. The top takes the
        // smaller Y, as the picture's rows run downwards while the object's Y runs upwards.
        var (left, right) = m_flipX ? (part.Max.X, part.Min.X) : (part.Min.X, part.Max.X);
        var (top, bottom) = m_flipY ? (part.Max.Y, part.Min.Y) : (part.Min.Y, part.Max.Y);
        Painter.View = view.ViewProjection;
        Painter.DrawQuads([
            new Vertex(Vector3.Transform(new Vector3(rect.Min, 0), world), colour, new Vector2(left, bottom)),
            new Vertex(Vector3.Transform(new Vector3(rect.Min.X, rect.Max.Y, 0), world), colour, new Vector2(left, top)),
            new Vertex(Vector3.Transform(new Vector3(rect.Max, 0), world), colour, new Vector2(right, top)),
            new Vertex(Vector3.Transform(new Vector3(rect.Max.X, rect.Min.Y, 0), world), colour, new Vector2(right, bottom)),
        ], texture, Used, OwnValues);
    }
}
