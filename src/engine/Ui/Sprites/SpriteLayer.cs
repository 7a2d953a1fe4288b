/*
 * Defines what the layers of a sprite recipe have in common, and makes them from XML. SpriteRecipe
 * calls Parse for each child element; the element's name picks the type and its attributes fill
 * the properties. Later the recipe calls Draw on its layers in order, all on the same paper, so
 * each paints over those before it. A single layer with IsSlow makes the whole recipe slow.
 */
using System.Numerics;
using System.Xml.Linq;

namespace Zorth.Engine;

/// <summary>One layer of a sprite.</summary>
internal abstract class SpriteLayer
{
    /// <summary>The distances from the sprite's edges to those of the layer.</summary>
    public Edges Inset { get; set; }

    /// <summary>Whether drawing it takes so long that another thread must do it.</summary>
    public virtual bool IsSlow => false;

    /// <summary>
    /// The size is the sprite's natural one in units, not in pixels; the paper knows the scale and
    /// the origin.
    /// </summary>
    public abstract void Draw(PixelPaper paper, Vector2 size);

    /// <summary>The layer's rectangle in pixels, as its middle and half its size.</summary>
    protected (Vector2 Middle, Vector2 Half) Place(PixelPaper paper, Vector2 size)
    {
        // Insets count inwards from their own edge: a size of 100 by 100 with 10 on every side
        // gives the corners (10, 10) and (90, 90), still in units until the paper converts them.
        var from = paper.ToPixels(new Vector2(Inset.Left, Inset.Top));
        var to = paper.ToPixels(size - new Vector2(Inset.Right, Inset.Bottom));
        return ((from + to) / 2, (to - from) / 2);
    }

    /// <summary>
    /// Throws a FormatException for an unknown layer, a malformed number or a name that doesn't
    /// exist; SpriteRecipe.Parse catches it and adds the line. Attributes that a case doesn't read
    /// are ignored.
    /// </summary>
    public static SpriteLayer Parse(XElement element)
    {
        string? Text(string name) => element.Attribute(name)?.Value;
        float Number(string name, float otherwise) => Text(name) is { } text ? SpriteRecipe.Number(text) : otherwise;
        Colour Tone(string name, Colour otherwise) => Text(name) is { } text ? Colour.Parse(text) : otherwise;
        // The name is checked while parsing, so that a misspelt one is reported with its line in
        // the XML and not first when the layer is drawn. A missing "of" fails in the same way.
        string Known(string what, Func<string, bool> exists) =>
            Text("of") is { } name && exists(name) ? name : throw new FormatException($"there is no {what} \"{Text("of")}\"");
        var inset = Text("inset") is { } distances ? Edges.Parse(distances) : default;
        // A default can depend on another attribute: a light without "edge" ends in its own colour
        // with alpha 0. Counts and seeds lose their fraction, so 12.9 becomes 12.
        SpriteLayer layer = element.Name.LocalName switch
        {
            "box" => new BoxLayer
            {
                Radius = Number("radius", 0),
                Fill = BoxLayer.Colours(Text("fill")),
                Rim = BoxLayer.Line(Text("rim")),
                Light = BoxLayer.Line(Text("light")),
                Across = Text("across") == "true",
                RimBelow = Text("rimBelow") is { } below ? Colour.Parse(below) : null,
                Corners = Text("corners"),
            },
            "shadow" => new ShadowLayer
            {
                Radius = Number("radius", 0),
                Down = Number("down", 10),
                Soft = Number("soft", 22),
                Colour = Tone("colour", Colour.Black with { A = 0.45f }),
                IsOutside = Text("outside") == "true"
            },
            "glow" => new GlowLayer { Radius = Number("radius", 0), Reach = Number("reach", 20), Colour = Tone("colour", Colour.White), Inwards = Text("inwards") == "true" },
            "light" => new LightLayer
            {
                Colour = Tone("colour", Colour.White),
                Edge = Tone("edge", Tone("colour", Colour.White) with { A = 0 }),
                Power = Number("power", 1),
                Adds = Text("adds") == "true"
            },
            "rays" => new RaysLayer
            {
                Count = (int)Number("count", 12),
                Colour = Tone("colour", Colour.White),
                Width = Number("width", 0.3f),
                Seed = (int)Number("seed", 1),
                Radius = Number("radius", 0),
                Fade = Number("fade", 0.75f),
            },
            "icon" => new SymbolLayer
            {
                Glyph = Known("symbol", name => Fonts.Get(FontWeight.Icons).FindByName(name) != 0),
                Colour = Tone("colour", Colour.White),
                Outline = BoxLayer.Line(Text("outline")),
                Turn = Number("turn", 0)
            },
            "model" => new ModelLayer { Model = Known("model", ModelPictures.Has), Tint = Tone("tint", Colour.White) },
            "map" => new MapLayer { Map = Known("map", name => Content.FileAt("maps", name + ".txt") != null), IsPlain = Text("plain") == "true", Radius = Number("radius", 0) },
            "sprite" => new OtherLayer { Of = Text("of") ?? throw new FormatException("a sprite needs a path") },
            var other => throw new FormatException($"there is no layer <{other}>"),
        };
        // The inset applies to every type of layer, so it is set here once and not in each case.
        layer.Inset = inset;
        return layer;
    }
}
