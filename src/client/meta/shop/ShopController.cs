using System.Collections;
using Zorth.Client.Accounts;
using Zorth.Client.Items;
using Zorth.Client.Net;
using Zorth.Client.Ui;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Tables;
using Chest = Zorth.Proto.Gacha;

namespace Zorth.Client.Meta.Shops;

/// <summary>Keeps what the shop sells, as the server last sent it, and sends all purchases for in-game currencies.</summary>
[UpdateOrder(UpdateOrders.Offers)]
public sealed partial class ShopController : SingletonBehaviour<ShopController>
{
    private sealed class State
    {
        public GachaState? Gacha;

        /// <summary>The player level for which the server has sent the list of chests.</summary>
        public uint Level;
    }

    /// <summary>Raised when the server has sent the chests.</summary>
    public static readonly ZorthEvent OnGachaChanged = new();

    private readonly Dictionary<uint, GachaTodoEntry> m_todoEntries = [];

    private static State My => Account.Current.Get<State>();

    /// <summary>The chests, sorted by id. The server's first message in the harbour, and after a new level, lists them; later ones only update them.</summary>
    public static GachaState? Gacha => My.Gacha;

    protected override void OnCreate()
    {
        base.OnCreate();
        this.Listen<GachaState>(OnGachaState);
        this.Listen<Shop>(OnShop);
        this.Listen<BuyResult>(OnBuyResult);
        this.Listen<SubscriptionReward>(msg => StartRoutine(ShowPremiumReward(msg)));
        this.Listen(LocalNotifications.OnGather, OnGatherReminders);
    }

    protected override void OnDestroy()
    {
        base.OnDestroy();
        My.Gacha = null;
        CurrentMarket.Shop = null;
    }

    private static IEnumerator ShowPremiumReward(SubscriptionReward msg)
    {
        // Not while an offer is open.
        yield return Wait.Until(() => Account.Current is { IsMapShown: true, IsInTutorial: false }
            && DialogManager.Instance?.FindDialog(dialog => dialog.Object.Name == nameof(DialogAssets.OfferDialog)) == null);
        if (msg.reward is [{ resource: not null } first, ..])
            SubscriptionRewardDialog.Create(first).ShowInTurn();
    }

    private void OnGachaState(GachaState msg)
    {
        if (My.Gacha is not { } current || My.Level != Captain.Level)
            (My.Gacha, My.Level) = (current = msg, Captain.Level);
        foreach (var update in msg.gachas)
        {
            if (current == msg || current.gachas.Find(chest => chest.id == update.id) is not { } chest)
                continue;
            chest.available = update.available;
            chest.available_at = update.available_at;
            chest.available_atSpecified = update.available_atSpecified;
            chest.price = update.price == null ? null! : new Resource { type = update.price.type, amount = update.price.amount };
        }
        current.gachas.Sort((a, b) => a.id.CompareTo(b.id));
        foreach (var chest in current.gachas.Where(IsInHarbour))
        {
            if (m_todoEntries.TryGetValue(chest.id, out var entry))
            {
                entry.Prepare(chest);
                continue;
            }
            m_todoEntries[chest.id] = entry = GachaTodoEntry.Create(chest);
            TodoController.Instance?.AddEntry(entry);
        }
        OnGachaChanged.Invoke();
        Deal.OnChanged.Invoke();
    }

    /// <summary>Whether a chest is shown in the harbour's list instead of the shop.</summary>
    public static bool IsInHarbour(Chest chest) => chest is { placementSpecified: true, placement: Chest.Placement.HUB };

    public static Price PriceOf(Chest chest) => chest.price is { } price ? new Price(price.type, price.amount) : new Price(ResourceType.Type.SC_CREW, 0);

    public static bool IsFree(Chest chest) => PriceOf(chest).Value == 0;

    /// <summary>The price of a chest, and when it can be opened, for its dialog. One that no longer exists can't be bought.</summary>
    public static Deal TermsOf(uint gachaID) => Gacha?.gachas.Find(chest => chest.id == gachaID) is not { } chest
        ? new Deal(new Price(ResourceType.Type.SC_CREW, 0), null)
        : new Deal(PriceOf(chest), chest.available ? () => PullGacha(gachaID) : null, chest.available ? null : chest.available_at);

    /// <summary>Buys a chest. It opens when the server has sent it.</summary>
    public static void PullGacha(uint gachaID)
    {
        if (Gacha?.gachas.Find(chest => chest.id == gachaID) is not { } chest)
            return;
        var price = PriceOf(chest);
        void Pull() => ZorthResources.Spend(() =>
        {
            DialogManager.Instance?.PopAllDialogs();
            RealtimeConnection.Send(new GachaPull { gacha_id = gachaID });
        }, null, price);
        if (price.Type == ResourceType.Type.HC)
            Pull();
        else
            InventoryController.Instance?.OutOfInventoryCheck(1, Pull, null);
    }
}
