namespace Zorth.Engine;

/// <summary>A key of a colour gradient: a colour at a point from 0 to 1.</summary>
public readonly record struct ColourKey(float At, Colour Colour)
{
    /// <summary>Reads a key such as "0.3 #FFFFFF80".</summary>
    public static ColourKey Parse(string text)
    {
        var space = text.Trim().IndexOf(' ');
        if (space < 0)
            throw new FormatException($"\"{text}\" is no colour key: expected a share and a colour");
        return new ColourKey(float.Parse(text.Trim()[..space], System.Globalization.CultureInfo.InvariantCulture), Colour.Parse(text.Trim()[space..]));
    }

    /// <summary>The colour of a gradient at a point.</summary>
    public static Colour Sample(IReadOnlyList<ColourKey> keys, float at)
    {
        if (keys.Count == 0)
            return Colour.White;
        if (at <= keys[0].At)
            return keys[0].Colour;
        for (var i = 1; i < keys.Count; i++)
        {
            if (at <= keys[i].At)
                return Colour.Mix(keys[i - 1].Colour, keys[i].Colour, (at - keys[i - 1].At) / Math.Max(1e-6f, keys[i].At - keys[i - 1].At));
        }
        return keys[^1].Colour;
    }
}
