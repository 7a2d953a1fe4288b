namespace Zorth.Meta;

/// <summary>What the store sells for money, for features that show a product of it. The store fills it in.</summary>
public static class StoreFront
{
    /// <summary>The price of a product in the store's words; null while it can't be bought.</summary>
    public static Func<uint, string?>? PriceOf { get; set; }

    /// <summary>Takes the product, and the title under which the player is asked where the law wants that.</summary>
    public static Action<uint, string>? Buy { get; set; }

    public static ZorthEvent OnChanged { get; } = new();

    /// <summary>A product has been paid for; its goods come from the server.</summary>
    public static ZorthEvent<uint> OnBought { get; } = new();
}
