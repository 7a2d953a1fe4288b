/*
 * Turns one XML element into the ControlStyle that a Control shows. The colours and the radius are
 * read first, then the local function Draw builds a layered sprite recipe for each state from
 * them. Only the name is required, as the other attributes have defaults. The lifts returned with
 * the sprites keep a button's content in step with its face.
 */
using System.Numerics;
using System.Xml.Linq;

namespace Zorth.Engine;

/// <summary>Creates the style of a button from a single colour: a face with a gradient and a darker lower edge, for each state.</summary>
internal static class ButtonSprites
{
    private const float Lip = 12, PressedLip = 3;

    private static readonly Colour s_off = Colour.Parse("#41586A"), s_offText = Colour.Parse("#9FB2BF");

    public static ControlStyle Style(XElement element)
    {
        string Text(string name, string otherwise) => element.Attribute(name)?.Value ?? otherwise;
        var name = element.Attribute("name")?.Value ?? throw new FormatException("a button needs a name");
        // Without a colour attribute the name itself is parsed, so it must then be a valid colour.
        var colour = Colour.Parse(Text("colour", name));
        var from = element.Attribute("from") is { } light ? Colour.Parse(light.Value) : Colour.Mix(colour, Colour.White, 0.16f);
        var lip = element.Attribute("lip") is { } dark ? Colour.Parse(dark.Value) : Colour.Mix(colour, Colour.Black, 0.38f);
        var radius = SpriteRecipe.Number(Text("radius", "24"));
        Sprite Draw(string state, Colour top, Colour face, Colour below, bool pressed, float shadow, bool glows)
        {
            // A pressed face sinks by 12 - 3 = 9.
            var drop = pressed ? Lip - PressedLip : 0;
            var layers = new List<SpriteLayer>();
            if (shadow > 0)
                layers.Add(new ShadowLayer { Radius = radius, Down = 8, Soft = 20, Colour = Colour.Parse("#04121E") with { A = shadow } });
            if (glows)
                layers.Add(new GlowLayer { Radius = radius, Reach = 22, Colour = colour with { A = 0.6f } });
            layers.Add(new BoxLayer { Radius = radius, Fill = (below, below), Inset = new Edges(0, 0, drop + 6, 0) });
            // The last two insets add up to 12 in both cases, 0 + 12 or 9 + 3, so pressing moves
            // the face without changing its height.
            layers.Add(new BoxLayer
            {
                Radius = radius,
                Fill = (top, face),
                Inset = new Edges(0, 0, drop, pressed ? PressedLip : Lip),
                Light = pressed || state == "off" ? null : (4, Colour.Mix(top, Colour.White, 0.55f)),
            });
            // The side borders leave 16 units between them at any radius: 2 * radius + 24 less 2 *
            // (radius + 4).
            return new Sprite($"{name}.{state}",
                new SpriteRecipe
                {
                    Size = new Vector2(2 * radius + 24, 120),
                    Border = new Edges(radius + 4, radius + 4, radius + 6, radius + Lip + 4),
                    Margin = new Edges(24, 24, 22, 30),
                    Layers = layers
                });
        }
        // Lift is 6 and PressedLift 1.5 - 4.5 = -3, so content moves by the same 9 as the face;
        // change them together.
        return new ControlStyle
        {
            Name = name,
            Normal = Draw("normal", from, colour, lip, false, 0.42f, false),
            Hover = Draw("hover", Colour.Mix(from, Colour.White, 0.16f), Colour.Mix(colour, Colour.White, 0.16f), lip, false, 0.42f, true),
            Pressed = Draw("pressed", colour, colour, lip, true, 0.21f, false),
            Off = Draw("off", s_off, s_off, Colour.Mix(s_off, Colour.Black, 0.35f), false, 0, false),
            Text = Colour.Parse(Text("text", "cream")),
            OffText = s_offText,
            Lift = Lip / 2,
            PressedLift = PressedLip / 2 - (Lip - PressedLip) / 2,
        };
    }
}
