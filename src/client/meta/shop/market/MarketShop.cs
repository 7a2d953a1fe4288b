/*
 * Shows the market's current goods as cells and lets the player replace them early. ShopController
 * reports a change, and Prepare compares the shop's id with m_currentShopID: the same id only
 * corrects the cells, another one makes SetUp sort the goods into a queue and build new cells.
 * Goods already seen appear at once through FinishReveal, others one by one through Reveal, with
 * the hurry buttons locked meanwhile. A routine updates the countdown's price each second.
 */
using System.Collections;
using Zorth.Client.Accounts;
using Zorth.Client.Adverts;
using Zorth.Client.Audio;
using Zorth.Client.Net;
using Zorth.Client.Platform;
using Zorth.Client.Ui;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Prices;
using Zorth.Rules.Tables;

namespace Zorth.Client.Meta.Shops;

/// <summary>The shop's page with the market, whose goods change regularly. Buttons get new ones at once.</summary>
public sealed class MarketShop : ShopPage
{
    [Bound] private CountBubble m_shopNotification = null!;
    [Bound] private SceneObject m_items = null!;
    [Bound] private SceneObject m_shopOfferTemplate = null!;
    [Bound] private CountdownTimer m_timeRemaining = null!;
    [Bound] private PriceLabel m_hurryPrice = null!;
    [Bound] private ControlGroup m_hurryButton = null!;
    [Bound] private ControlGroup m_freeHurryButton = null!;
    [Bound] private ControlGroup m_vipHurryButton = null!;
    [Bound] private Animator m_trader = null!;
    /// <summary>
    /// In the order of display, which differs from the server's; a cell's ItemIndex gives its place
    /// in the server's list.
    /// </summary>
    private readonly List<ShopItemIcon> m_cells = [];

    /// <summary>Goods that aren't shown yet. One is created per frame, since all of them would take too long.</summary>
    private Queue<(ShopItem Item, int Index)> m_remaining = [];
    private float m_hurryCostMultiplier;
    /// <summary>
    /// The id of the goods that the cells were made for, or null before the first ones.
    /// </summary>
    private uint? m_currentShopID;
    /// <summary>
    /// Must be null again when the goods have appeared, since IsRevealing and OnDisable rely on it.
    /// </summary>
    private Routine? m_reveal;

    /// <summary>Whether new goods are appearing, one after the other.</summary>
    public bool IsRevealing => m_reveal != null;

    protected override void OnCreate() => m_hurryCostMultiplier = StaticData.GetConfigFloat("SHOP_HURRY_MULTIPLIER");

    protected override void OnEnable()
    {
        base.OnEnable();
        this.Listen(ShopController.OnChanged, Prepare);
        this.Listen<BuyResult>(_ => m_trader.SetTrigger("Animate"));
        // Comes before SetSeen, because SetUp reads shop.seen to decide whether the goods appear
        // one by one.
        Prepare();
        StartRoutine(UpdateRegularly());
        ShopController.SetSeen();
    }

    protected override void OnDisable()
    {
        base.OnDisable();
        // Completes the reveal, so that hidden cells and locked buttons don't remain when the page
        // is opened again.
        if (m_reveal != null)
            FinishReveal();
    }

    private IEnumerator UpdateRegularly()
    {
        // The price depends on the time left, so it has to be worked out again as the countdown
        // runs.
        while (true)
        {
            UpdateTimeRemaining();
            yield return Wait.Seconds(1);
        }
    }

    private void Prepare()
    {
        // Nothing to draw yet; OnChanged calls this again.
        if (ShopController.Shop is not { } shop)
            return;
        if (DialogManager.Instance is { DialogsInStack: > 0 })
        {
            // Waits until all dialogs are closed, since one of them may show an item from here.
            DialogManager.OnAllDialogsPopped.RemoveListener(PrepareDelayed);
            // As the listener is removed first, several changes during one dialog still lead to a
            // single update.
            DialogManager.OnAllDialogsPopped.AddListener(PrepareDelayed);
            return;
        }
        m_timeRemaining.TargetFrame = shop.expiration_time;
        if (shop.id == m_currentShopID)
        {
            // Creates the cells that are still queued, so that the corrections below reach them
            // too. It also unlocks the buttons after a hurry that brought no new goods.
            FinishReveal();
            // Finds each item by the server's index, as the cells are sorted by price. The check
            // skips cells beyond the end of a shorter list.
            foreach (var cell in m_cells.Where(cell => cell.ItemIndex < shop.items.Count))
                cell.Correct(shop.items[(int)cell.ItemIndex]);
        }
        else
        {
            SetUp(shop);
        }
        UpdateTimeRemaining();
    }

    private void PrepareDelayed()
    {
        DialogManager.OnAllDialogsPopped.RemoveListener(PrepareDelayed);
        // The page may have been closed together with the dialogs; OnEnable then prepares it next
        // time.
        if (IsOn)
            Prepare();
    }

    /// <summary>Sorts the goods by price, the cheapest first, and then by type. Also returns their index in the server's list.</summary>
    internal static List<(ShopItem Item, int Index)> InOrder(Shop shop)
    {
        // The index is taken before filtering and sorting, so it stays the server's. With prices
        // 30, none and 10 the result holds the indices 2 and 0; the item without a price is left
        // out.
        var goods = shop.items.Select((item, i) => (Item: item, Index: i)).Where(good => good.Item.price.Count > 0).ToList();
        // Not with OrderBy and ThenBy, which take long to compile when the shop is opened for the first time.
        goods.Sort(Compare);
        return goods;
    }

    /// <summary>
    /// Compares price, kind of item, type number and finally the server's index. The last step
    /// matters because List.Sort doesn't keep the order of equal elements.
    /// </summary>
    private static int Compare((ShopItem Item, int Index) a, (ShopItem Item, int Index) b)
    {
        var order = PriceOf(a.Item).CompareTo(PriceOf(b.Item));
        if (order == 0)
            order = (int)(BaseItemRow.FindType(a.Item.type) ?? 0) - (int)(BaseItemRow.FindType(b.Item.type) ?? 0);
        if (order == 0)
            order = a.Item.type.CompareTo(b.Item.type);
        return order == 0 ? a.Index - b.Index : order;
    }

    /// <summary>
    /// Converts to hard currency, so that prices in different resources can be compared.
    /// </summary>
    private static float PriceOf(ShopItem item) => HardCurrency.ConvertToHCFloat(ShopItemIcon.PriceOf(item));

    private void SetUp(Shop shop)
    {
        // Stopped before the cells and the queue are replaced, as the old routine works on both.
        m_reveal?.Stop();
        SetButtons(false);
        // Must be set before CreateNext, which passes it to the cells.
        m_currentShopID = shop.id;
        m_items.DestroyChildren();
        m_cells.Clear();
        m_remaining = new(InOrder(shop));
        if (shop.seen)
            FinishReveal();
        else
            m_reveal = StartRoutine(Reveal());
    }

    /// <summary>
    /// Needs a queue that isn't empty. Since it takes the item out, FinishReveal can carry on
    /// wherever Reveal was stopped.
    /// </summary>
    private ShopItemIcon CreateNext()
    {
        var (item, index) = m_remaining.Dequeue();
        var cell = m_shopOfferTemplate.Copy(m_items).Require<ShopItemIcon>();
        cell.Object.Active = true;
        cell.Prepare(item, m_currentShopID!.Value, (uint)index);
        m_cells.Add(cell);
        return cell;
    }

    /// <summary>
    /// Works in two passes: first it creates the hidden cells, one per frame, then it shows them in
    /// order of price, each after a pause that depends on its price.
    /// </summary>
    private IEnumerator Reveal()
    {
        while (m_remaining.Count > 0)
        {
            CreateNext().Hide();
            yield return null;
        }
        foreach (var cell in m_cells)
        {
            yield return Wait.Seconds(ShopItemIcon.PriceToDuration(cell.Price));
            cell.SetUp();
            AudioPlayerWrapper.PostEvent("ui/good_set_up");
        }
        m_reveal = null;
        SetButtons(true);
    }

    /// <summary>
    /// Also works without a running reveal, for goods that were seen before: it then creates all
    /// cells from the queue.
    /// </summary>
    private void FinishReveal()
    {
        m_reveal?.Stop();
        m_reveal = null;
        while (m_remaining.Count > 0)
            CreateNext();
        foreach (var cell in m_cells)
            cell.SetState();
        SetButtons(true);
    }

    private void SetButtons(bool enabled)
    {
        foreach (var button in (ControlGroup[])[m_hurryButton, m_freeHurryButton, m_vipHurryButton])
            UIUtils.SetInteractable(button, enabled);
    }

    private void UpdateTimeRemaining()
    {
        var shop = ShopController.Shop;
        // Multiplies the configured factor by the shop's own, so 2 and 0.5 give 1. Without a shop
        // the configured one applies alone.
        var price = HardCurrency.TimeToHC(m_timeRemaining.TimeRemaining(), m_hurryCostMultiplier * (shop?.hurry_cost_multiplier ?? 1));
        m_hurryPrice.Prepare(price, ResourceType.Type.HC, overrideColor: true, showIconWhenZero: true);
        var isFree = shop?.free_shop_available == true;
        // Premium players get the VIP button and others the one for a video, if one is available,
        // so both are never shown together.
        m_freeHurryButton.Object.Active = isFree && !Account.Current.IsPremium() && Ads.HaveShopHurry;
        m_vipHurryButton.Object.Active = isFree && Account.Current.IsPremium();
    }

    public void HurryClicked()
    {
        if (!PaymentServices.IsPaymentServicesActApplicable)
        {
            Hurry();
            return;
        }
        var dialog = ConfirmationDialog.Create();
        dialog.SetTitle("MB_REFRESH");
        dialog.SetText("MI_ARE_YOU_SURE");
        dialog.SetButtonText("MB_REFRESH");
        dialog.ShowPrice(true);
        dialog.Price?.Prepare(m_hurryPrice);
        // Keeps the id from when the question was asked, to compare it when the player confirms.
        var goods = ShopController.Shop?.id;
        dialog.SetOk(() =>
        {
            DialogManager.Instance?.CloseCurrent();
            // Not if new goods have arrived by themselves meanwhile.
            if (ShopController.Shop?.id == goods)
                Hurry();
        });
        dialog.Show();
    }

    private void Hurry()
    {
        // Takes the price from the label, which UpdateTimeRemaining keeps current, and sends
        // nothing if it has none.
        if (m_hurryPrice.Cost is { } price)
            ShopController.Hurry(price, () => SetButtons(false), null);
    }

    public void FreeHurryClicked() => ShopController.FreeHurry();

    public void VIPHurryClicked()
    {
        // Prevents a second request; the next Prepare unlocks the buttons through FinishReveal or
        // at the end of Reveal.
        SetButtons(false);
        ShopController.VIPHurry();
    }

    /// <summary>Whether one of the goods is free.</summary>
    public static bool ShowMarketNotification() => ShopController.Shop?.items.Exists(item => item is { state: ShopItem.State.NOT_BOUGHT, price: [{ amount: 0 }, ..] }) == true;

    /// <summary>Updates the badge on this page's button. Called by the shop's screen, since this page may be closed.</summary>
    public void ShowBadge() => m_shopNotification.Count = ShowMarketNotification() ? 1 : 0;
}
