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

/// <summary>What the shop has for this player, as the server last told, and the one place that asks the server for it.</summary>
[UpdateOrder(UpdateOrders.Offers)]
public sealed partial class ShopController : SingletonBehaviour<ShopController>
{
    private sealed class State
    {
        public GachaState? Gacha;

        /// <summary>For which the set of chests was told.</summary>
        public uint Level;
    }

    /// <summary>Raised after the chests were told.</summary>
    public static readonly ZorthEvent OnGachaChanged = new();

    private readonly Dictionary<uint, GachaTodoEntry> m_todoEntries = [];

    private static State My => Account.Current.Get<State>();

    /// <summary>The chests by their ids. The first message of a visit, and of a new level, says which there are, later ones how they stand.</summary>
    public static GachaState? Gacha => My.Gacha;

    protected override void OnCreate()
    {
        base.OnCreate();
        this.Listen<GachaState>(OnGachaState);
        this.Listen<Shop>(OnShop);
        this.Listen<SubscriptionReward>(msg => StartRoutine(ShowPremiumReward(msg)));
        this.Listen(LocalNotifications.OnGather, OnGatherReminders);
    }

    protected override void OnDestroy()
    {
        base.OnDestroy();
        My.Gacha = null;
        Stall.Shop = null;
    }

    private static IEnumerator ShowPremiumReward(SubscriptionReward msg)
    {
        // An offer that is being looked at comes first.
        yield return Wait.Until(() => Account.Current is { IsMapShown: true, IsInTutorial: false }
            && DialogManager.Instance?.FindDialog(dialog => dialog.Object.Name == nameof(DialogAssets.OfferDialog)) == null);
        if (msg.reward is [{ resource: not null } first, ..])
            SubscriptionRewardDialog.Create(first).ShowInTurn();
    }

    private void OnGachaState(GachaState msg)
    {
        if (My.Gacha is not { } held || My.Level != Captain.Level)
            (My.Gacha, My.Level) = (held = msg, Captain.Level);
        foreach (var news in msg.gachas)
        {
            if (held == msg || held.gachas.Find(chest => chest.id == news.id) is not { } chest)
                continue;
            chest.available = news.available;
            chest.available_at = news.available_at;
            chest.available_atSpecified = news.available_atSpecified;
            chest.price = news.price == null ? null! : new Resource { type = news.price.type, amount = news.price.amount };
        }
        held.gachas.Sort((a, b) => a.id.CompareTo(b.id));
        foreach (var chest in held.gachas.Where(IsInHarbour))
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

    /// <summary>Whether it waits in the harbour's list and not in the shop.</summary>
    public static bool IsInHarbour(Chest chest) => chest is { placementSpecified: true, placement: Chest.Placement.HUB };

    public static Price PriceOf(Chest chest) => chest.price is { } price ? new Price(price.type, price.amount) : new Price(ResourceType.Type.SC_CREW, 0);

    public static bool IsFree(Chest chest) => PriceOf(chest).Value == 0;

    /// <summary>A chest's terms for its dialog; one that is gone can't be had.</summary>
    public static Deal TermsOf(uint gachaID) => Gacha?.gachas.Find(chest => chest.id == gachaID) is not { } chest
        ? new Deal(new Price(ResourceType.Type.SC_CREW, 0), null)
        : new Deal(PriceOf(chest), chest.available ? () => PullGacha(gachaID) : null, chest.available ? null : chest.available_at);

    /// <summary>Pays for a chest and asks for it. It opens when it arrives.</summary>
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
