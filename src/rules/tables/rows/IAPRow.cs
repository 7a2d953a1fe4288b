namespace Zorth.Rules.Tables;

/// <summary>A product for money.</summary>
public sealed partial class IAPRow : BaseRow
{
    public uint ID;

    /// <summary>The product's id in the store.</summary>
    public string IAPID = "";
    public string? Type;
    public uint? Duration;
    public int Context;
    public int Placement;
    public int? Order;
    public float ReferencePrice;
    public string? BundleID;
    public int? FirstTimeMultiplier;
    public bool IsIAPSaleProduct;

    public IAPContext GetContext() => (IAPContext)Context;
}
