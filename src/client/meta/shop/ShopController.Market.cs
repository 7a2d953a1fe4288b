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

// The goods of the day: they come and go by the server's clock, or at once for a price.
public sealed partial class ShopController
{
    private sealed class MarketState
    {
        public Shop? Shop;
        public DateTime ExpirationTime;
    }

    /// <summary>Raised after the goods were told, also when they are the same.</summary>
    public static readonly ZorthEvent OnChanged = new();

    private static MarketState Stall => Account.Current.Get<MarketState>();

    public static Shop? Shop => Stall.Shop;

    /// <summary>Local time at which there are new goods.</summary>
    public static DateTime ExpirationTime => Stall.ExpirationTime;

    private static void OnShop(Shop msg)
    {
        Stall.Shop = msg;
        Stall.ExpirationTime = GameTime.LocalNow.DateTime.AddSeconds(RealtimeConnection.Instance?.SecondsTo(msg.expiration_time) ?? 0);
        OnChanged.Invoke();
    }

    private static void OnGatherReminders()
    {
        if (ZorthOptions.GetBool("notifications.new_shipment") && Shop != null)
            LocalNotifications.Enqueue(LocalNotifications.TextFor("LOCAL_NOTIFICATION_NEW_SHIPMENT"), ExpirationTime);
    }

    /// <summary>The player has looked at the goods.</summary>
    public static void SetSeen()
    {
        if (Shop is not { seen: false } shop)
            return;
        shop.seen = true;
        RealtimeConnection.Send(new ShopSeen());
    }

    /// <summary>New goods at once, for the price of the time that is left.</summary>
    public static void Hurry(Price price, Action? success, Action? failure) => ZorthResources.Spend(() =>
    {
        RealtimeConnection.Send(new HurryShop());
        success?.Invoke();
    }, failure, price);

    /// <summary>New goods for a video.</summary>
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

    /// <summary>New goods for nothing, as premium captains may have them.</summary>
    public static void VIPHurry() => RealtimeConnection.Send(new FreeShopSkip());

    /// <summary>Pays for a good and asks for it, if there is room.</summary>
    public static void BuyItem(ShopItemIcon item) => InventoryController.Instance?.OutOfInventoryCheck(1, () => ZorthResources.Spend(() =>
    {
        item.SetBought();
        DialogManager.Instance?.PopAllDialogs();
        var message = new BuyItem();
        message.items.Add(new BuyItem.Purchase { shop_index = item.ShopIndex, item_index = item.ItemIndex });
        RealtimeConnection.Send(message);
    }, null, item.Price), null);

    /// <summary>The same for a pack of a resource, which needs no room.</summary>
    public static void BuyAndOpenItem(ShopItemIcon item) => ZorthResources.Spend(() =>
    {
        item.SetBought();
        DialogManager.Instance?.PopAllDialogs();
        item.LetContentFly();
        RealtimeConnection.Send(new BuyAndOpenBox { shop_index = item.ShopIndex, item_index = item.ItemIndex });
    }, null, item.Price);
}
