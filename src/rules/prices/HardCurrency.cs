using Zorth.Data;
using Zorth.Rules.Tables;

namespace Zorth.Rules.Prices;

/// <summary>Converts resources and waiting time to their price in hard currency.</summary>
public static class HardCurrency
{
    /// <summary>Whether players can pay hard currency for a missing amount of this resource.</summary>
    public static bool Buys(ResourceType.Type type) => StaticData.Resources.FirstOrDefault(row => row.ResourceID == type) is { ConversionRatio: not 0 };

    public static float ConvertToHCFloat(Price price)
    {
        var ratio = StaticData.Resources.Single(row => row.ResourceID == price.Type).ConversionRatio;
        return ratio == 0 ? price.Value : price.Value / ratio;
    }

    public static int ConvertToHC(Price price) => (int)MathF.Ceiling(ConvertToHCFloat(price));

    public static float ConvertToHCFloat(float discount, Price price) => (1 - discount) * ConvertToHCFloat(price);

    public static int ConvertToHC(float discount, Price price) => (int)MathF.Ceiling(ConvertToHCFloat(discount, price));

    public static int ConvertToHC(IEnumerable<Price> prices) => prices.Sum(ConvertToHC);

    /// <summary>The price of skipping so many seconds, interpolated between the rows of the table.</summary>
    public static int TimeToHC(float time, float multiplier)
    {
        var rows = StaticData.TimeToHC;
        var i = 1;
        while (i < rows.Count - 1 && rows[i].Hours * 3600 < time)
            i++;
        var t = Maths.InverseLerp(rows[i - 1].Hours * 3600, rows[i].Hours * 3600, time);
        return (int)MathF.Ceiling(Maths.Lerp(rows[i - 1].HC, rows[i].HC, t) * multiplier);
    }
}
