namespace Zorth.Client.Accounts;

/// <summary>What the store sells for money, for features that show a product of it. Its door is "store-purchase".</summary>
public static class StoreFront
{
    private sealed class State
    {
        public Dictionary<uint, Func<string>> Prices = [];
    }

    /// <summary>Prices or stock changed.</summary>
    public static ZorthEvent OnChanged { get; } = new();

    /// <summary>A product has been paid for; its goods come from the server.</summary>
    public static ZorthEvent<uint> OnBought { get; } = new();

    /// <summary>The price of a product in the store's words; null while it can't be bought.</summary>
    public static string? PriceOf(uint product) => Account.Current.Get<State>().Prices.GetValueOrDefault(product)?.Invoke();

    /// <summary>The store tells what can be bought now, by product.</summary>
    public static void Show(Dictionary<uint, Func<string>> prices)
    {
        Account.Current.Get<State>().Prices = prices;
        OnChanged.Invoke();
    }
}
