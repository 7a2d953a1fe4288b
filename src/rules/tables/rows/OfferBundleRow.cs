/*
 * Holds an offer's display texts and discount, with the ids of its bundle and product.
 */
namespace Zorth.Rules.Tables;

public sealed partial class OfferBundleRow : BaseRow
{
    public uint ID;
    public string Name = "";
    public string? Description;
    public string? Icon;
    public string? ItemBundleID;
    public uint OfferDiscount;
    public int IAPID;
}
