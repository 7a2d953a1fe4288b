using Zorth.Client.Accounts;
using Zorth.Client.Adverts;
using Zorth.Client.Audio;
using Zorth.Client.Items;
using Zorth.Client.Net;
using Zorth.Client.Platform;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Tables;
using Reward = Orvex.Ads.RewardResult;

namespace Zorth.Client.Meta.Shops;

// The part for the market, whose goods the server replaces at certain times, or at once for a price.
public sealed partial class ShopController
{
    private sealed class MarketState
    {
        public Shop? Shop;
        public DateTime ExpirationTime;

        /// <summary>The id of the goods from which the player has just bought, until the server answers.</summary>
        public uint? BoughtFrom;
    }

    /// <summary>Raised when the server has sent the goods, even if they haven't changed.</summary>
    public static readonly ZorthEvent OnChanged = new();

    private static MarketState CurrentMarket => Account.Current.Get<MarketState>();

    public static Shop? Shop => CurrentMarket.Shop;

    /// <summary>When the goods are replaced, in local time.</summary>
    public static DateTime ExpirationTime => CurrentMarket.ExpirationTime;

    private static void OnShop(Shop msg)
    {
        CurrentMarket.Shop = msg;
        CurrentMarket.ExpirationTime = GameTime.LocalNow.DateTime.AddSeconds(RealtimeConnection.Instance?.SecondsTo(msg.expiration_time) ?? 0);
        OnChanged.Invoke();
    }

    private static void OnGatherReminders()
    {
        if (ZorthOptions.GetBool("notifications.new_shipment") && Shop != null)
            LocalNotifications.Enqueue(LocalNotifications.TextFor("LOCAL_NOTIFICATION_NEW_SHIPMENT"), ExpirationTime);
    }

    /// <summary>Marks the goods as seen.</summary>
    public static void SetSeen()
    {
        if (Shop is not { seen: false } shop)
            return;
        shop.seen = true;
        RealtimeConnection.Send(new ShopSeen());
    }

    /// <summary>Buys new goods at once.</summary>
    public static void Hurry(Price price, Action? success, Action? failure) => ZorthResources.Spend(() =>
    {
        RealtimeConnection.Send(new HurryShop());
        success?.Invoke();
    }, failure, price);

    /// <summary>Gets new goods for watching a video.</summary>
    public static void FreeHurry()
    {
        static void Mute(bool muted)
        {
            AudioSettings.Instance?.MuteMusic(muted, false);
            AudioSettings.Instance?.MuteEffects(muted, false);
        }
        Mute(true);
        Ads.Instance?.WatchShopSkip(OnFreeShopSkip, () => Mute(false));
    }

    private static void OnFreeShopSkip(Reward result)
    {
        if (result is Reward.RewardCompleted or Reward.RewardConfirmed)
            VIPHurry();
    }

    /// <summary>Gets new goods for free, which players with premium can do.</summary>
    public static void VIPHurry() => RealtimeConnection.Send(new FreeShopSkip());

    /// <summary>Whether a good is still for sale. Says so if it isn't: new goods may have come while the player looked at it.</summary>
    private static bool IsForSale(ShopItemIcon item)
    {
        if (item.ShopIndex == Shop?.id)
            return true;
        DialogManager.Instance?.PopAllDialogs();
        Refusal.Tell("MI_NO_LONGER_SOLD", "MI_EXPIRED");
        return false;
    }

    private static void OnBuyResult(BuyResult msg)
    {
        // The server has sent the new goods before it refuses to sell one of the old.
        if (CurrentMarket.BoughtFrom is { } goods && goods != Shop?.id)
            Refusal.Tell("MI_NO_LONGER_SOLD", "MI_EXPIRED");
        CurrentMarket.BoughtFrom = null;
    }

    private static void SetBought(ShopItemIcon item)
    {
        item.SetBought();
        CurrentMarket.BoughtFrom = item.ShopIndex;
        DialogManager.Instance?.PopAllDialogs();
    }

    /// <summary>Buys an item if there is a free place in the inventory.</summary>
    public static void BuyItem(ShopItemIcon item)
    {
        if (!IsForSale(item))
            return;
        InventoryController.Instance?.OutOfInventoryCheck(1, () => ZorthResources.Spend(() =>
        {
            SetBought(item);
            var message = new BuyItem();
            message.items.Add(new BuyItem.Purchase { shop_index = item.ShopIndex, item_index = item.ItemIndex });
            RealtimeConnection.Send(message);
        }, null, item.Price), null);
    }

    /// <summary>Buys a pack of a resource, which needs no place in the inventory.</summary>
    public static void BuyAndOpenItem(ShopItemIcon item)
    {
        if (!IsForSale(item))
            return;
        ZorthResources.Spend(() =>
        {
            SetBought(item);
            item.LetContentFly();
            RealtimeConnection.Send(new BuyAndOpenBox { shop_index = item.ShopIndex, item_index = item.ItemIndex });
        }, null, item.Price);
    }
}
