using Zorth.Engine;
using Zorth.Rules.Tables;

namespace Zorth.Client.Ui;

/// <summary>The flags of countries.</summary>
public static class Flags
{
    private const string Unknown = "unknown";

    public static Sprite? Load(string country, bool useFallback)
    {
        if (Market.IsChina && country.Equals("TW", StringComparison.OrdinalIgnoreCase))
            country = "CN";
        return Content.Load<Sprite>(AssetPaths.Flags + country) ?? (useFallback ? Content.Load<Sprite>(AssetPaths.Flags + Unknown) : null);
    }

    public static Sprite? Load(uint countryCode, bool useFallback) => Load(ToCountryCode(countryCode), useFallback);

    /// <summary>Unpacks a country's code of two letters, the first of which is in the lowest byte; "unknown" for 0.</summary>
    public static string ToCountryCode(uint countryCode) =>
        countryCode == 0 ? Unknown : string.Create(2, countryCode, (text, code) => (text[0], text[1]) = ((char)(code & 0xff), (char)(code >> 8 & 0xff)));
}
