using Zorth.Client.Audio;
using Zorth.Client.Platform;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Rules.Prices;
using Zorth.Rules.Tables;

namespace Zorth.Client.Accounts;

/// <summary>The player's balance of every resource, as the server last sent it. The client only subtracts in advance what it spends.</summary>
public static class ZorthResources
{
    private sealed class State
    {
        public readonly Dictionary<ResourceType.Type, int> Total = [], Free = [];
        public readonly ZorthEvent<ResourceType.Type> OnChanged = new();
    }

    private static State My => Account.Current.Get<State>();

    /// <summary>Raised after every change of a balance.</summary>
    public static ZorthEvent<ResourceType.Type> OnChanged => My.OnChanged;

    public static IReadOnlyDictionary<ResourceType.Type, int> Resources => My.Total;

    public static int Get(ResourceType.Type restype) => My.Total.GetValueOrDefault(restype);

    /// <summary>The part of the balance that wasn't bought for real money.</summary>
    public static int GetFreeAmount(ResourceType.Type restype) => My.Free.GetValueOrDefault(restype);

    public static int GetPaidAmount(ResourceType.Type restype) => Get(restype) - GetFreeAmount(restype);

    /// <summary>Whether a resource is sold for real money, so that its free and paid parts are counted apart.</summary>
    public static bool HasPaidPart(ResourceType.Type type) => type is ResourceType.Type.HC or ResourceType.Type.SHIP_SC_INTERCEPTOR
        or ResourceType.Type.SHIP_SC_REAPER or ResourceType.Type.SHIP_SC_STRIKER or ResourceType.Type.SHIP_SC_TRICKSTER;

    /// <summary>Sets a balance. The free part stays.</summary>
    public static void Set(ResourceType.Type type, int value)
    {
        My.Total[type] = value;
        OnChanged.Invoke(type);
    }

    public static void Set(ResourceType.Type type, int totalAmount, int freeAmount)
    {
        My.Free[type] = freeAmount;
        Set(type, totalAmount);
    }

    /// <summary>Adds a reward to a balance.</summary>
    /// <param name="cap">Whether the balance has a limit: once that is reached, it never grows.</param>
    /// <param name="allowOverflow">Whether a balance below its limit may grow beyond it.</param>
    public static void Add(ResourceType.Type type, int amount, bool cap, bool allowOverflow)
    {
        if (cap)
            amount = StoreLimit.LimitReward(Cap(type), My.Total[type], amount, allowOverflow);
        Set(type, My.Total[type] + amount);
    }

    private static ResourcesRow? Row(ResourceType.Type type) => StaticData.Resources.SingleOrDefault(row => row.ResourceID == type);

    /// <summary>The most that the player can have of a resource; null for no limit.</summary>
    public static int? Cap(ResourceType.Type restype) => StoreLimit.Of(restype, (int)Captain.Level);

    /// <summary>Whether the balance has reached its limit, so that rewards would be lost.</summary>
    public static bool IsFull(ResourceType.Type type) => Get(type) >= Cap(type);

    /// <summary>Subtracts from a balance.</summary>
    public static void Use(ResourceType.Type type, int value) => Set(type, My.Total[type] - value);

    /// <summary>Subtracts prices from the balances and calls <paramref name="okHandler"/>, which sends the request to the server. If something is missing, first offers to buy that.</summary>
    public static void Spend(Action okHandler, Action? closeHandler, params Price[] prices) => Spend(okHandler, closeHandler, prices, true);

    /// <summary>As <see cref="Spend(Action, Action?, Price[])"/>, but subtracts nothing.</summary>
    public static void CheckSpend(Action okHandler, Action? closeHandler, params Price[] prices) => Spend(okHandler, closeHandler, prices, false);

    private static void Spend(Action okHandler, Action? closeHandler, Price[] prices, bool predictSpend)
    {
        void Ok()
        {
            AudioPlayerWrapper.PostEvent(AudioSettings.Instance?.IAPDoneEvent);
            okHandler();
        }
        var missing = prices.Where(p => Get(p.Type) < p.Value).Select(p => new Price(p.Type, p.Value - Get(p.Type))).ToList();
        if (missing.Count == 0)
        {
            foreach (var price in predictSpend ? prices : [])
                Use(price.Type, price.Value);
            Ok();
            return;
        }
        AudioPlayerWrapper.PostEvent("ui/refused");
        Doors.Open("shortage", new Shortage(missing, Ok, closeHandler));
    }

    public static string? GetIconPath(ResourceType.Type resType)
    {
        if (Row(resType)?.Icon is { } icon)
            return icon;
        Log.Warning($"Resources is missing icon for: {resType}");
        return null;
    }

    public static string? GetLargeIconPath(ResourceType.Type resType) => GetIconPath(resType) is { } path ? path + "_big" : null;

    public static Sprite? GetIcon(ResourceType.Type restype) => Load(restype, "");

    public static Sprite? GetLargeIcon(ResourceType.Type restype) => Load(restype, "_big");

    public static Sprite? GetOfferIcon(ResourceType.Type restype) => Load(restype, "_offer");

    private static Sprite? Load(ResourceType.Type type, string kind) => GetIconPath(type) is { } path ? SceneAssets.Get<Sprite>(path + kind) : null;
}
