/*
 * Holds only a cost; no field says which upgrade it is for.
 */
namespace Zorth.Rules.Tables;

public sealed partial class InventoryUpgradePriceRow : BaseRow
{
    public int Cost;
}
