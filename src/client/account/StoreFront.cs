namespace Zorth.Meta;

/// <summary>What the store sells for money, for features that show a product of it. The store fills it in.</summary>
public static class StoreFront
{
    /// <summary>The price of a product in the store's words; null while it can't be bought.</summary>
    public static Func<uint, string?>? PriceOf { get; set; }

    public static Action<uint>? Buy { get; set; }

    public static ZorthEvent OnChanged { get; } = new();

    /// <summary>A product has been paid for; its goods come from the server.</summary>
    public static ZorthEvent<uint> OnBought { get; } = new();
}
