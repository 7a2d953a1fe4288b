namespace Zorth.Client.Accounts;

/// <summary>The prices of what is sold for real money, for features that show such a product. The door "store-purchase" buys one.</summary>
public static class StoreFront
{
    private sealed class State
    {
        public Dictionary<uint, Func<string>> Prices = [];
    }

    /// <summary>Raised after every change of the prices.</summary>
    public static ZorthEvent OnChanged { get; } = new();

    /// <summary>Raised with the id of a product that has been paid for. The server sends what it contains.</summary>
    public static ZorthEvent<uint> OnBought { get; } = new();

    /// <summary>The price of a product as text; null while it can't be bought.</summary>
    public static string? PriceOf(uint product) => Account.Current.Get<State>().Prices.GetValueOrDefault(product)?.Invoke();

    /// <summary>Sets the prices of all products that can be bought now, by product id.</summary>
    public static void SetPrices(Dictionary<uint, Func<string>> prices)
    {
        Account.Current.Get<State>().Prices = prices;
        OnChanged.Invoke();
    }
}
