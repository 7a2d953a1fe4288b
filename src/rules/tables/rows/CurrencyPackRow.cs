/*
 * Holds a currency pack's currency, fill fraction and discount.
 */
using Zorth.Data;

namespace Zorth.Rules.Tables;

public sealed partial class CurrencyPackRow : BaseRow
{
    public uint ID;
    public ResourceType.Type Currency;
    public float FillFraction;
    public float Discount;
}
