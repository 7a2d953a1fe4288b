using Zorth.Engine;

namespace Zorth.Client.Ui;

/// <summary>Colours that code gives to texts and icons.</summary>
public static class ZorthColors
{
    public static readonly Colour red = Colour.FromBytes(254, 57, 57);
    public static readonly Colour green = Colour.FromBytes(87, 255, 119);
    public static readonly Colour yellow = Colour.FromBytes(255, 185, 0);
    public static readonly Colour blue = Colour.FromBytes(189, 255, 254);
    public static readonly Colour disabled = new(1, 1, 1, 0.5f);
    public static readonly Colour orange = Colour.FromBytes(255, 185, 0);
    public static readonly Colour player = Colour.FromBytes(255, 185, 0);

    /// <summary>The colours of the other team and of the player's own. Coral and teal, since many people can't tell red from green.</summary>
    public static readonly Colour enemy = Colour.Parse("#FF8166"), friendly = Colour.Parse("#5CE6D6");

    public static readonly Colour rarityCommon = Colour.FromBytes(255, 255, 255);
    public static readonly Colour rarityUncommon = Colour.FromBytes(0, 252, 0);
    public static readonly Colour rarityRare = Colour.FromBytes(62, 235, 255);
    public static readonly Colour rarityEpic = Colour.FromBytes(255, 80, 245);
    public static readonly Colour rarityLegendary = Colour.FromBytes(255, 204, 0);

    /// <summary>A lighter version of a colour, for text on dark backgrounds.</summary>
    public static Colour ForText(Colour tone) => new(tone.R * 0.7f + 0.3f, tone.G * 0.7f + 0.3f, tone.B * 0.7f + 0.3f, tone.A);

    /// <summary>The colour of a rarity from 1 to 5, for backgrounds, glows and bars.</summary>
    public static Colour Rarity(int rarity) => Colour.Named["rarity" + Math.Clamp(rarity, 1, 5).ToString(System.Globalization.CultureInfo.InvariantCulture)];
}
