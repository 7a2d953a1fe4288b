/*
 * Lays out a text and draws its glyphs from the shared atlas as quads. Changing the text or size
 * only marks the layout as stale; Laid renews it when the bounds or the painting next need it.
 * Paint chooses a resolution for the glyphs and calls PaintLayer once for the outline, if there is
 * one, and then for the letters over it. The buffer of corners is shared by all texts, so two
 * texts must not be painted at the same time.
 */
using System.Numerics;

namespace Zorth.Engine;

/// <summary>Draws a text in the world, in the plane of its object.</summary>
public sealed class TextRenderer : Renderer
{
    private static readonly Material s_texts = new("flat") { Name = "texts", IsTransparent = true, WritesDepth = false, Culling = Culling.None };
    /// <summary>
    /// Filled anew by each layer and doubled when full; it never shrinks.
    /// </summary>
    private static Vertex[] s_corners = new Vertex[256];

    [Bound] private string m_text = "";
    [Bound] private float m_size = 0.4f;
    [Bound] private Colour m_colour = Colour.White;
    [Bound] private Colour m_outline = Colour.Parse("#071A29");
    [Bound] private float m_outlineWidth = 0.06f;
    [Bound] private FontWeight m_weight = FontWeight.Bold;
    [Bound] private TextAlign m_align = TextAlign.Centre;
    private readonly TextLayout m_layout = new();
    /// <summary>
    /// Colours don't set this, since they don't affect the layout.
    /// </summary>
    private bool m_stale = true;

    public string Text
    {
        get => m_text;
        set
        {
            if (m_text == value)
                return;
            m_text = value;
            m_stale = true;
        }
    }

    /// <summary>The font size in the object's units.</summary>
    public float Size { get => m_size; set { m_size = value; m_stale = true; } }

    public Colour Colour { get => m_colour; set => m_colour = value; }

    public Colour Outline { get => m_outline; set => m_outline = value; }

    private protected override Material DefaultMaterial() => s_texts;

    private TextLayout Laid
    {
        get
        {
            if (m_stale)
            {
                m_layout.Text = m_text;
                m_layout.Size = m_size;
                m_layout.Weight = m_weight;
                m_layout.Place(default, false, TextOverflow.Show, m_size);
                m_stale = false;
            }
            return m_layout;
        }
    }

    public override Bounds WorldBounds
    {
        get
        {
            // Centred text reaches half its size to each side, so 0.6 leaves some margin. Text
            // aligned left or right lies wholly on one side of the origin and needs its full
            // width, hence 1.1.
            var half = new Vector3(Laid.Width, Laid.Height, 0) * (m_align == TextAlign.Centre ? 0.6f : 1.1f);
            return new Bounds(-half, half).Transformed(Transform.WorldMatrix);
        }
    }

    internal override void Paint(in DrawView view)
    {
        if (m_text.Length == 0)
            return;
        // Pixels per unit of the object. The scale below rounds the font's height in pixels up to
        // a third of a power of two, within 8 to 160: 50 pixels become about 50.8, which at size
        // 0.4 makes a scale of 127 atlas pixels per unit.
        var pixels = view.Camera is { } camera ? camera.PixelsPerUnit(Transform.Position) * Transform.WorldScale.Y : Transform.WorldScale.Y;
        // The size of the glyphs changes in steps, so that a text that comes closer doesn't fill the atlas.
        var scale = MathF.Pow(2, MathF.Ceiling(MathF.Log2(Math.Clamp(pixels * m_size, 8, 160)) * 3) / 3) / m_size;
        Painter.View = view.ViewProjection;
        // The outline goes first, so that the letters cover its inside. Its alpha includes that of
        // the text, so both fade together.
        if (m_outlineWidth > 0 && m_outline.A > 0)
            PaintLayer(scale, m_outlineWidth * m_size, m_outline with { A = m_outline.A * m_colour.A * view.Opacity });
        PaintLayer(scale, 0, m_colour with { A = m_colour.A * view.Opacity });
    }

    private void PaintLayer(float scale, float wider, Colour colour)
    {
        var layout = Laid;
        var world = Transform.WorldMatrix;
        // Must be read before the first glyph is fetched. Fetching can empty the atlas, and the
        // corners collected until then would point at places that no longer hold their glyphs.
        var generation = UiAtlas.Generation;
        var used = 0;
        var paint = colour.Premultiplied;
        foreach (var line in layout.Lines)
        {
            var left = m_align switch { TextAlign.Left => 0, TextAlign.Right => -line.Width, _ => -line.Width / 2 };
            // Places the middle of the text's height at the origin. Base counts downwards and the
            // object's Y upwards, hence the minus.
            var height = layout.Height / 2 - line.Base;
            for (var k = line.First; k < line.End; k++)
            {
                var glyph = layout.Glyphs[k];
                var picture = GlyphPictures.Get(glyph.Font, glyph.Glyph, glyph.Size * m_size * layout.ShrinkFactor * scale, 0, wider * scale);
                // Nothing to draw, as for a space.
                if (picture.Size.X <= 0)
                    continue;
                if (used + 4 > s_corners.Length)
                    Array.Resize(ref s_corners, s_corners.Length * 2);
                // Pictures are measured in atlas pixels, so dividing by the scale brings them back
                // to the object's units. The corner is the upper left one, so the picture's height
                // is taken off to reach the bottom.
                var min = new Vector2(left + glyph.X, height) + new Vector2(picture.Corner.X, picture.Corner.Y - picture.Size.Y) / scale;
                var max = min + picture.Size / scale;
                var part = picture.Part;
                s_corners[used++] = new Vertex(Vector3.Transform(new Vector3(min, 0), world), paint, new Vector2(part.Min.X, part.Max.Y));
                s_corners[used++] = new Vertex(Vector3.Transform(new Vector3(min.X, max.Y, 0), world), paint, part.Min);
                s_corners[used++] = new Vertex(Vector3.Transform(new Vector3(max, 0), world), paint, new Vector2(part.Max.X, part.Min.Y));
                s_corners[used++] = new Vertex(Vector3.Transform(new Vector3(max.X, min.Y, 0), world), paint, part.Max);
            }
        }
        // If the atlas was emptied meanwhile, the glyphs are drawn again in the next frame.
        if (generation == UiAtlas.Generation)
            Painter.DrawQuads(s_corners.AsSpan(0, used), UiAtlas.Texture, Used, OwnValues);
    }
}
