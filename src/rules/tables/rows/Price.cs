using Zorth.Data;

namespace Zorth.Rules.Tables;

/// <summary>An amount of a resource.</summary>
public readonly record struct Price(ResourceType.Type Type, int Value)
{
    public Price(ResourceType.Type type, uint value) : this(type, unchecked((int)value)) { }

    /// <summary>Adds the price from a pair of columns to a list, unless they are empty. A currency without an amount is an error in the table.</summary>
    internal static void AddTo(List<Price> prices, ResourceType.Type? type, int? value)
    {
        if (type is { } currency)
            prices.Add(new Price(currency, value ?? throw new FormatException($"A price in {currency} has no amount")));
    }
}
