using System.Numerics;

namespace Zorth.Engine;

/// <summary>Shows a text on a canvas. It fits the text into its rectangle; without a width the text starts at the pivot and isn't limited.</summary>
public class Label : Graphic, ILayoutElement
{
    /// <summary>The font size below which texts aren't shrunk to fit.</summary>
    public const float MinShrunkSize = 30;

    internal static readonly Colour Cream = Colour.Parse("#FAF6E8");

    [Bound] private string m_text = "";
    [Bound] private float m_size = 34;
    [Bound] private FontWeight m_weight = FontWeight.Medium;
    [Bound] private TextAlign m_align = TextAlign.Centre;
    [Bound] private TextRow m_row = TextRow.Middle;
    [Bound] private bool m_rich;
    [Bound] private bool m_capitals;
    [Bound] private bool m_wraps = true;
    [Bound] private TextOverflow m_overflow;
    [Bound] private float m_minSize = MinShrunkSize;
    [Bound] private float m_lineSpacing = 1;
    [Bound] private float m_letterSpacing;
    [Bound] private float m_outline;
    [Bound] private Colour m_outlineColour = Colour.Parse("#071A29");
    [Bound] private Vector2 m_shadow;
    [Bound] private float m_shadowSoftness;
    [Bound] private Colour m_shadowColour = Colour.Clear;
    [Bound] private Colour? m_colourBelow;
    [Bound] private string? m_icon;

    private Func<string?>? m_makeText;
    private readonly TextLayout m_layout = new();
    private Vector2 m_placedFor = new(float.NaN);
    private float m_naturalWidth = -1;
    private float m_heightWidth = float.NaN, m_wrappedHeight;

    public Label() => Colour = Cream;

    public string Text
    {
        get => m_text;
        set
        {
            m_makeText = null;
            Change(ref m_text, value ?? "");
        }
    }

    /// <summary>Sets a function that returns the text. It is called again whenever the language changes, also while the label is hidden.</summary>
    public void SetText(Func<string?> make)
    {
        m_makeText = make;
        Change(ref m_text, make() ?? "");
    }

    /// <summary>Updates all labels whose text was set as a function.</summary>
    public static void UpdateTexts()
    {
        foreach (var label in Scenes.FindAll<Label>(true))
        {
            if (label.m_makeText is not { } make)
                continue;
            try { label.Change(ref label.m_text, make() ?? ""); }
            catch (Exception e) { Log.Exception(e, label); }
        }
    }

    /// <summary>The font size, in canvas units.</summary>
    public float Size { get => m_size; set => Change(ref m_size, value); }
    public FontWeight Weight { get => m_weight; set => Change(ref m_weight, value); }
    public TextAlign Align { get => m_align; set => Change(ref m_align, value); }
    public TextRow Row { get => m_row; set => Change(ref m_row, value); }

    /// <summary>Whether markup in the text is interpreted. Never use it for text from other players.</summary>
    public bool Rich { get => m_rich; set => Change(ref m_rich, value); }
    public bool Capitals { get => m_capitals; set => Change(ref m_capitals, value); }
    public bool Wraps { get => m_wraps; set => Change(ref m_wraps, value); }
    public TextOverflow Overflow { get => m_overflow; set => Change(ref m_overflow, value); }
    public float MinSize { get => m_minSize; set => Change(ref m_minSize, value); }
    public float LineSpacing { get => m_lineSpacing; set => Change(ref m_lineSpacing, value); }
    public float Outline { get => m_outline; set => Set(ref m_outline, value); }
    public Colour OutlineColour { get => m_outlineColour; set => Set(ref m_outlineColour, value); }

    /// <summary>A symbol before the text, by its name in the icon font.</summary>
    public string? Icon { get => m_icon; set => Change(ref m_icon, value); }

    /// <summary>The offset of the shadow, which is visible if its colour isn't transparent.</summary>
    public Vector2 Shadow { get => m_shadow; set => Set(ref m_shadow, value); }
    public float ShadowSoftness { get => m_shadowSoftness; set => Set(ref m_shadowSoftness, value); }
    public Colour ShadowColour { get => m_shadowColour; set => Set(ref m_shadowColour, value); }

    /// <summary>The colour at the bottom of the letters, for a gradient; null for a single colour.</summary>
    public Colour? ColourBelow { get => m_colourBelow; set => Set(ref m_colourBelow, value); }

    private protected void Change<T>(ref T field, T value)
    {
        if (EqualityComparer<T>.Default.Equals(field, value))
            return;
        field = value;
        Forget();
    }

    private void Forget()
    {
        m_placedFor = new Vector2(float.NaN);
        m_naturalWidth = -1;
        m_heightWidth = float.NaN;
        Redraw();
        if (HasObject)
            Layout.MarkDirty(Object);
    }

    /// <summary>The text to show instead of the real one, such as dots for a password.</summary>
    internal string? Shown { get; private set; }

    internal void Show(string? shown)
    {
        if (Shown == shown)
            return;
        Shown = shown;
        Forget();
    }

    private TextLayout Ask()
    {
        m_layout.Text = Shown ?? m_text;
        m_layout.Size = m_size;
        m_layout.Weight = m_weight;
        m_layout.Rich = m_rich;
        m_layout.Icon = m_icon;
        m_layout.Capitals = m_capitals;
        m_layout.LineSpacing = m_lineSpacing;
        m_layout.LetterSpacing = m_letterSpacing;
        m_placedFor = new Vector2(float.NaN);
        return m_layout;
    }

    private bool IsEmpty => (Shown ?? m_text).Length == 0 && string.IsNullOrEmpty(m_icon);

    /// <summary>The width of the text without wrapping.</summary>
    public float PreferredWidth
    {
        get
        {
            if (m_naturalWidth < 0)
                m_naturalWidth = IsEmpty ? 0 : Ask().MeasureWidth();
            return m_naturalWidth;
        }
    }

    /// <summary>The height of the text when it is wrapped at the label's width.</summary>
    public float PreferredHeight => HeightFor(Rect.Width);

    public float HeightFor(float width)
    {
        if (m_heightWidth != width)
            (m_heightWidth, m_wrappedHeight) = (width, Ask().MeasureHeight(width, m_wraps && width > 0));
        return m_wrappedHeight;
    }

    internal override bool FollowsControl(bool isOff) => isOff || Colour == Cream;

    /// <summary>Pointers ignore a text unless another component of its object handles them. Otherwise it would cover the button on which it is written.</summary>
    internal override bool MeetsPointers
    {
        get
        {
            if (!TakesPointers)
                return false;
            for (var i = 0; i < Object.ComponentList.Count; i++)
            {
                if (PointerEvents.IsHandler(Object.ComponentList[i]))
                    return true;
            }
            return false;
        }
    }

    /// <summary>The current layout of the text.</summary>
    internal TextLayout Placed
    {
        get
        {
            var room = Rect.Size;
            if (m_placedFor != room)
            {
                Ask().Place(room, m_wraps, m_overflow, Math.Min(m_size, m_minSize));
                m_placedFor = room;
            }
            return m_layout;
        }
    }

    /// <summary>The upper left corner of a line, in the label's coordinates.</summary>
    internal Vector2 LineStart(int index)
    {
        var (layout, rect, pivot) = (Placed, Rect.Rect, Rect.Pivot);
        var line = layout.Lines[index];
        var free = rect.Width - line.Width;
        // Without a width the pivot decides on which side of the position the text is.
        var x = rect.Width <= 0 ? rect.Min.X - layout.Width * pivot.X + (layout.Width - line.Width) * (int)m_align / 2 : rect.Min.X + free * (int)m_align / 2;
        var top = rect.Height <= 0 ? rect.Max.Y + layout.Height * (1 - pivot.Y) : rect.Max.Y - (rect.Height - layout.Height) * (int)m_row / 2;
        return new Vector2(x, top - line.Top);
    }

    /// <summary>The id of the markup's link at a point of the screen; null if there is none.</summary>
    public string? LinkAt(Vector2 screen, Camera? camera = null)
    {
        if (!m_rich || !CanvasCameras.ToLocal(Rect, screen, camera, out var point))
            return null;
        for (var i = 0; i < Placed.Lines.Count; i++)
        {
            var start = LineStart(i);
            if (point.Y <= start.Y && point.Y > start.Y - Placed.Lines[i].Height && Placed.CharacterAt(i, point.X - start.X) is { } index)
                return Markup.LinkAt(m_text, index);
        }
        return null;
    }

    protected internal override float Reach =>
        Rect.Width <= 0 || m_overflow == TextOverflow.Show ? float.PositiveInfinity : m_size + m_outline + m_shadowSoftness + m_shadow.Length();

    protected internal override void Build(UiMesh mesh)
    {
        if (IsEmpty)
            return;
        var layout = Placed;
        var paint = Paint;
        if (m_shadowColour.A > 0)
            BuildLayer(mesh, layout, m_shadow, m_outline, m_shadowSoftness, m_shadowColour with { A = m_shadowColour.A * paint.A }, null);
        if (m_outline > 0)
            BuildLayer(mesh, layout, default, m_outline, 0, m_outlineColour with { A = m_outlineColour.A * paint.A }, null);
        BuildLayer(mesh, layout, default, 0, 0, paint, m_colourBelow);
    }

    private void BuildLayer(UiMesh mesh, TextLayout layout, Vector2 shift, float wider, float soft, Colour paint, Colour? below)
    {
        var scale = mesh.Scale;
        var factor = m_size * layout.ShrinkFactor;
        var isFace = wider == 0 && soft == 0 && shift == default;
        for (var i = 0; i < layout.Lines.Count; i++)
        {
            var line = layout.Lines[i];
            var start = LineStart(i) + shift;
            var baseLine = MathF.Round((start.Y - (line.Base - line.Top)) * scale);
            for (var k = line.First; k < line.End; k++)
            {
                var glyph = layout.Glyphs[k];
                if (glyph.Glyph == 0 && glyph.Kind == ' ')
                    continue;
                var pen = (start.X + glyph.X) * scale;
                var quarters = (int)MathF.Floor(pen * 4 + 0.5f);
                var whole = quarters >> 2;
                var picture = GlyphPictures.Get(glyph.Font, glyph.Glyph, glyph.Size * factor * scale, quarters & 3, wider * scale, soft * scale);
                if (picture.Size.X <= 0)
                    continue;
                var corner = new Vector2(whole + picture.Corner.X, baseLine + picture.Corner.Y);
                var place = new Rect(new Vector2(corner.X, corner.Y - picture.Size.Y) / scale, picture.Size / scale);
                var colour = isFace && glyph.Colour is { } own ? own with { A = own.A * paint.A } : paint;
                if (glyph.Alpha < 1)
                    colour = colour with { A = colour.A * glyph.Alpha };
                var at = mesh.Count;
                mesh.AddQuad(place, picture.Part, colour);
                if (below is { } foot)
                    Run(mesh.Corners[at..], colour, foot with { A = foot.A * colour.A }, baseLine / scale, glyph.Size * factor * 0.73f);
            }
        }
    }

    /// <summary>Colours the letters with a gradient from the top of the capitals to the base line.</summary>
    private static void Run(Span<Vertex> corners, Colour top, Colour foot, float baseLine, float height)
    {
        foreach (ref var corner in corners)
            corner.Colour = Colour.Mix(foot, top, Math.Clamp((corner.Position.Y - baseLine) / height, 0, 1)).Premultiplied;
    }
}
