/*
 * Checks the way of a text to the screen in its separate stages: the fonts' measures, the filling
 * of outlines, the markup, and the layout with its caret. The stages are tested without one
 * another and without a window. Expected widths are taken as shares of a measured width, so they
 * don't depend on the font's exact numbers.
 */
using System.Numerics;

namespace Zorth.Engine.Tests;

public sealed class TextTests
{
    [Fact]
    public void FontsHaveLettersWidthsKerningAndNamedSymbols()
    {
        var font = Fonts.Get(FontWeight.Regular);
        // Glyph 0 stands for a character that the font lacks, and 0x10FFFF is the last code point,
        // which no font needs to have.
        Assert.True(font.Glyph('A') > 0 && font.Glyph(0x10FFFF) == 0);
        Assert.True(font.Advance(font.Glyph('W')) > font.Advance(font.Glyph('i')) * 2);
        Assert.True(font.Kerning(font.Glyph('A'), font.Glyph('V')) < 0);
        var icons = Fonts.Get(FontWeight.Icons);
        Assert.All((string[])["heart", "plus", "anchor"], name => Assert.True(icons.FindByName(name) > 0, name));
    }

    [Fact]
    public void CoverageIsTheAreaInside()
    {
        var raster = new PathRaster();
        raster.Begin(4, 3);
        Vector2[] corners = [new(0.5f, 0.25f), new(4, 0.25f), new(4, 2), new(0.5f, 2)];
        for (var i = 0; i < 4; i++)
            raster.AddLine(corners[i], corners[(i + 1) % 4]);
        var cover = new float[12];
        raster.Read(cover);
        // Row by row, four pixels each. The left edge covers half a pixel and the top edge three
        // quarters, so the corner has 0.5 * 0.75 = 0.375.
        float[] expected = [0.375f, 0.75f, 0.75f, 0.75f, 0.5f, 1, 1, 1, 0, 0, 0, 0];
        for (var i = 0; i < 12; i++)
            Assert.Equal(expected[i], cover[i], 0.001f);
    }

    /// <summary>
    /// A "&lt;" that begins no tag stays, and a tag needs no end. "&amp;lt;" turns into "&lt;" only
    /// after the tags are gone, or "&lt;b&gt;" would vanish too.
    /// </summary>
    [Theory]
    [InlineData("a <b>bold</b> word", "a bold word")]
    [InlineData("1 < 2 and <3", "1 < 2 and <3")]
    [InlineData("<color=#FF0000>open to the end", "open to the end")]
    [InlineData("<size=80%>x</size>&lt;b>", "x<b>")]
    public void MarkupTakesOnlyTagsAway(string text, string plain) => Assert.Equal(plain, Markup.Strip(text));

    /// <summary>
    /// The second text already contains "&amp;lt;", which must come back as it is and not as
    /// "&lt;".
    /// </summary>
    [Theory]
    [InlineData("<b>bad</b> & <link=x>worse")]
    [InlineData("&lt;size=500>")]
    public void EscapedTextIsShownAsItStands(string text) => Assert.Equal(text, Markup.Strip("<b>" + Markup.Escape(text)));

    [Fact]
    public void ATextShrinksThenIsCut()
    {
        var layout = new TextLayout { Text = "Some captains have long names", Size = 60 };
        var width = layout.MeasureWidth();

        layout.Place(new Vector2(width * 0.8f, 75), true, TextOverflow.Shrink, 30);
        Assert.Single(layout.Lines);
        Assert.InRange(layout.ShrinkFactor, 0.7f, 0.8f);

        // Fitting would take a factor of 0.3, but size 30 of 60 allows no less than 0.5. So the
        // line is cut as well.
        layout.Place(new Vector2(width * 0.3f, 40), true, TextOverflow.Shrink, 30);
        Assert.Equal(0.5f, layout.ShrinkFactor, 0.001f);
        Assert.Single(layout.Lines);
        Assert.InRange(layout.Lines[0].Width, width * 0.15f, width * 0.3f + 1);

        // With height to spare the text wraps into two lines at full size: shrinking comes only
        // after wrapping.
        layout.Place(new Vector2(width * 0.6f, 400), true, TextOverflow.Shrink, 30);
        Assert.Equal(2, layout.Lines.Count);
        Assert.Equal(1, layout.ShrinkFactor);
    }

    [Fact]
    public void ACaretFindsItsWayThroughWrappedLines()
    {
        var layout = new TextLayout { Text = "first line\nsecond", Size = 30 };
        layout.Place(new Vector2(1000, 0), true, TextOverflow.Show, 30);
        Assert.Equal((0, 0f), layout.CaretAt(0));
        // Index 10 is the line break itself and still belongs to the end of the first line. Index
        // 11 starts the second.
        Assert.Equal(0, layout.CaretAt(10).Line);
        Assert.Equal((1, 0f), layout.CaretAt(11));
        // Includes the place behind the last letter, where a caret can stand too.
        for (var index = 0; index <= layout.Text.Length; index++)
        {
            var (line, x) = layout.CaretAt(index);
            Assert.Equal(index, layout.IndexAt(line, x));
        }
    }
}
