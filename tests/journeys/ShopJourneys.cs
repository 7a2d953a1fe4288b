/*
 * Plays purchases from the client's side against a practice server in the same process and
 * compares what the client shows with what the server's session holds. Enter must come first in
 * each test, because it builds the journey that the session, the wallet and the other helpers
 * read. Purchases for play money go through Buy, while those for real money go through Order,
 * which stops at the store's question so that the test can answer Yes or No, or take the receipt
 * away. LoseServerAndReturn ends the server and starts it again, after which both sides are
 * compared once more. Dispose closes the journey and removes its account files.
 */
using Zorth.Client.Accounts;
using Zorth.Client.Items;
using Zorth.Client.Meta.Shops;
using Zorth.Client.Startup;
using Zorth.Client.Ui;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Practice;
using Zorth.Proto;
using Zorth.Rules.Prices;
using Zorth.Rules.Tables;
using Account = Zorth.Client.Accounts.Account;

namespace Zorth.Journeys;

/// <summary>Each purchase made, refused, and cut off by a server that dies: what the player has is always what the server knows.</summary>
public sealed class ShopJourneys : IDisposable
{
    /// <summary>
    /// The GUID gives each test case a file of its own, since xUnit makes a new instance of the
    /// class for each case. The same path is used when the server starts again, so the account
    /// outlives it.
    /// </summary>
    private readonly string m_account = Path.Combine(Path.GetTempPath(), $"gullwake-shop-{Guid.NewGuid():N}.json");
    private Journey m_journey = null!;

    /// <summary>
    /// Enum.GetValues gives one entry for each name, so names that share a value would come up
    /// repeatedly without Distinct.
    /// </summary>
    private static readonly ResourceType.Type[] s_money = [.. Enum.GetValues<ResourceType.Type>().Distinct()];

    /// <summary>
    /// Looked up at each use and not kept, so that after a restart it belongs to the server now
    /// running. Single also fails the test when no client, or more than one, is connected.
    /// </summary>
    private Session Session => m_journey.Server.Realtime.Sessions.Single();

    private Wallet Wallet => Session.Get<Wallet>();

    public void Dispose()
    {
        // The journey closes first, so that nothing it does with the account on its way out can
        // come after the deletion. The pattern also takes files whose names go on after that of
        // the account.
        m_journey.Dispose();
        foreach (var file in Directory.GetFiles(Path.GetDirectoryName(m_account)!, Path.GetFileName(m_account) + "*"))
            File.Delete(file);
    }

    private static Dialog Top => DialogManager.Instance!.TopMostDialog!;

    /// <summary>
    /// Looks in the topmost dialog alone and passes over buttons that aren't active in the scene.
    /// If none has that name, the null reference ends the test right here and not at some later
    /// comparison.
    /// </summary>
    private static void Click(string name) => Top.Object.GetAllInChildren<Button>().Find(button => button.Object.Name == name && button.Object.ActiveInScene)!.Click();

    /// <summary>
    /// Brings each balance to the same figure by adding the difference: with 300 in the wallet and
    /// 0 wanted, it adds -300. The client isn't told; that takes SendBalances. Tests leave that
    /// call out where the server has to be poorer than the client believes.
    /// </summary>
    private void Refill(int each)
    {
        foreach (var type in s_money)
            Wallet.Add(type, each - Wallet[type]);
    }

    /// <summary>
    /// The client's side of the comparison. Shows and Knows give strings, so one equality check
    /// covers whatever BothEnds puts into them.
    /// </summary>
    private static string Shows() => BothEnds.Shown;

    private string Knows() => BothEnds.Known(Session);

    /// <summary>A tap on a good that hasn't been had yet.</summary>
    private void Tap(Func<ItemBoxRow?, bool> kind)
    {
        Doors.Open("shop");
        ShopItemIcon? good = null;
        // The search is repeated until the shop has its goods, and the condition itself sets the
        // variable, so it is no longer null afterwards. The test passed in gets null for a good
        // that has no ItemBoxRow, and goods with a price of 0 are passed over.
        m_journey.Until(() => (good = ShopUI.Instance!.Object.GetAllInChildren<ShopItemIcon>().Find(cell => cell.Msg.state == ShopItem.State.NOT_BOUGHT
            && cell.Price.Value > 0 && kind(BaseItemRow.GetRow<ItemBoxRow>(cell.Msg.type)))) != null, "Such a good", 5);
        good!.GetInChildren<BaseItemIcon>()!.Click();
    }

    /// <summary>
    /// Ends with the last click and doesn't run the loop after it. The caller can therefore wait
    /// for the result, or let the server die while the request is still on its way.
    /// </summary>
    private void Buy(string what)
    {
        DialogManager.Instance!.PopAllDialogs();
        switch (what)
        {
            case "a chest":
                Doors.Open("chests");
                ShopUI.Instance!.Object.GetAllInChildren<GachaItem>().Single(item => item.GachaID == 4).OnClicked();
                Click("Buy");
                break;
            case "a good":
                Tap(box => box == null);
                Click("Buy");
                break;
            case "a pack":
                Tap(box => box is { IsResourceStack: true });
                Click("Buy");
                break;
            case "an offer":
                // It hung there only once.
                Session.Account.Get<OfferState>().Periods.Remove(SpecialOffer.MaterialsOfferId);
                // The loop has to run before OfferController is asked, since Single fails until
                // the new offer has arrived. The dialogs are cleared afterwards, because one that
                // came up meanwhile would be on top and take the clicks.
                Session.Get<Offers>().SendOffers();
                m_journey.Loop.Run(1);
                DialogManager.Instance.PopAllDialogs();
                OfferDialogNew.Create(OfferController.Instance!.In(OfferPlacementRow.PlacementType.HUB).Single(), "side_bar").Show();
                Click("Buy");
                Click("Ok");
                break;
            case "a full store room":
                Doors.Open("supplies");
                ShopUI.Instance!.Object.Find("Pages/Supplies/Upper")!.Children[0].Require<BuyResourcesItem>().OnClick();
                Click("Ok");
                break;
            case "new goods":
                Doors.Open("shop");
                ShopUI.Instance!.GetInChildren<MarketShop>()!.HurryClicked();
                break;
        }
    }

    private void Enter()
    {
        m_journey = new Journey(m_account, frameSeconds: 1 / 30f);
        // Both this and the experience have to be set before ReachHarbour, as the arrival already
        // goes by them.
        Preferences.Set("orvex.terms", Orvex.TosDialog.Version);
        // What is for sale follows the captain's level as it is at the arrival.
        m_journey.Server.Account.Get<Practice.ProfileState>().Xp = 40_000;
        m_journey.ReachHarbour();
        m_journey.Loop.Run(1);
    }

    private void LoseServerAndReturn()
    {
        m_journey.LoseServer();
        // The client must have noticed the loss before the new server starts, or the return
        // wouldn't be a real reconnection. Objects taken from the old server's account are stale
        // after this and have to be fetched again.
        m_journey.Until(() => DisconnectedDialog.Instance.IsAlive(), "The word about it", 90);
        m_journey.StartServer();
        m_journey.ReachHarbour(120);
        m_journey.Loop.Run(1);
    }

    /// <summary>Up to the store's question.</summary>
    private void Order(Action order)
    {
        DialogManager.Instance!.PopAllDialogs();
        // An earlier purchase may still be in progress, and CanBuy tells when the store takes the
        // next one. The question is left open for the caller to answer.
        m_journey.Until(() => IAPController.CanBuy, "The store", 5);
        order();
        m_journey.Until(() => DialogManager.Instance.TopMostDialog is GenericConfirmationDialog, "The store's question", 5);
    }

    /// <summary>
    /// Packs count from 1 and children from 0: Order(6) buys Children[5].
    /// </summary>
    private void Order(int pack) => Order(() =>
    {
        Doors.Open("pearls");
        ShopUI.Instance!.Object.Find("Pages/Pearls/Upper")!.Children[pack - 1].Require<IAPItem>().Buy();
    });

    /// <summary>The store has sold something, but the server doesn't find it there.</summary>
    private void LoseReceipt()
    {
        Click("Yes");
        // The click has already entered the purchase in Undelivered, and the loop hasn't run
        // since. Clearing it now means that the client asks for a delivery of which the server
        // finds nothing, which has to end in RT_FAILED and a dialog.
        m_journey.Server.Account.Get<PurchaseState>().Undelivered.Clear();
        m_journey.Until(() => IAPController.Instance!.PurchaseState == IAPController.PurchaseStatus.RT_FAILED, "The refusal", 5);
        Assert.IsType<ConfirmationDialog>(Top);
    }

    [Fact]
    public void PearlsComeOnceForEachPurchase()
    {
        Enter();
        // Carries the expected balance through the whole test; it goes up only where a delivery is
        // due, so a refused purchase or a second delivery shows as a difference.
        var pearls = Wallet[ResourceType.Type.HC];
        Order(1);
        Click("No");
        m_journey.Loop.Run(1);
        Assert.Equal(pearls, Wallet[ResourceType.Type.HC]);

        // The first time twice as many.
        foreach (var amount in (int[])[160, 80])
        {
            Order(1);
            Click("Yes");
            pearls += amount;
            m_journey.Until(() => ZorthResources.Get(ResourceType.Type.HC) == pearls && IAPController.CanBuy, $"{amount} pearls", 5);
        }
        // 160 + 80 = 240: the doubled part of the first purchase counts as paid too, while pearls
        // the captain had on arrival don't.
        Assert.Equal(240, ZorthResources.GetPaidAmount(ResourceType.Type.HC));

        // The prices speak the player's language, also after it was changed under them.
        foreach (var (language, price) in new[] { ("de", "0,99 €"), ("en", "€0.99") })
        {
            // English comes last, so the rest of the test runs in it. The label is read with
            // no-break spaces turned into plain ones, because a price may have one before the
            // currency sign.
            Localization.Instance.SetLocale(language, false);
            m_journey.Loop.Run(0.2);
            Assert.Equal(price, ShopUI.Instance!.Object.Find("Pages/Pearls/Upper")!.Children[0].Find("Paper/Money")!.Require<Label>().Text.Replace('\u00a0', ' '));
        }
        Assert.Equal(Knows(), Shows());

        // The store has sold them when the server dies: they come with the next start, and only then.
        Order(1);
        Click("Yes");
        Assert.Equal([1u], m_journey.Server.Account.Get<PurchaseState>().Undelivered);
        LoseServerAndReturn();
        pearls += 80;
        m_journey.Until(() => ZorthResources.Get(ResourceType.Type.HC) == pearls, "What was paid for", 5);
        // Reaching the right sum isn't enough, as a second delivery could still follow. The extra
        // time gives it the chance to appear before the balance is checked again.
        m_journey.Loop.Run(2);
        Assert.Equal(pearls, Wallet[ResourceType.Type.HC]);
        Assert.Equal(Knows(), Shows());

        // Nothing was sold after all: no goods, and a word about it.
        Order(2);
        LoseReceipt();
        Assert.Equal(pearls, Wallet[ResourceType.Type.HC]);
        Assert.Empty(m_journey.Errors);
    }

    [Fact]
    public void AChestIsOpenedOnce()
    {
        Enter();
        // The captain's levels have brought some already, which would come first.
        Session.Get<PlayerInventory>().Remove([.. Session.Get<PlayerInventory>().State.Items.Where(thing => BaseItemRow.GetRow<ItemBoxRow>(thing.Type) != null)]);
        m_journey.Loop.Run(1);
        DialogManager.Instance!.PopAllDialogs();
        StoredItem? given = null;
        // Puts a chest into the inventory on the server and waits until the client shows it. The
        // gift is remembered so that the last part can take it away again.
        BoxOpeningDialog Arrive()
        {
            given = Session.Get<PlayerInventory>().Give(BaseItemRow.GetRow<ItemBoxRow>("BOX_BATTLE")!.ID);
            return Wait();
        }
        BoxOpeningDialog Wait()
        {
            // Each pass closes one other dialog if it is on top, so several in a row are cleared
            // one after another until the chest's own is reached.
            m_journey.Until(() =>
            {
                // What else calls at the arrival goes first.
                if (DialogManager.Instance!.TopMostDialog is { } other and not BoxOpeningDialog)
                    other.Close();
                return DialogManager.Instance.TopMostDialog is BoxOpeningDialog;
            }, "The chest", 10);
            return (BoxOpeningDialog)Top;
        }
        void SeeContents(bool any)
        {
            // Close becomes active whether or not the chest held something, so it marks the end of
            // both outcomes; the children of Items tell them apart.
            m_journey.Until(() => Top.Object.Find("Close")!.Active, "The way on", 5);
            Assert.Equal(any, Top.Object.Find("Items")!.Children.Count > 0);
            Assert.Equal(Knows(), Shows());
            DialogManager.Instance!.PopAllDialogs();
        }

        var before = Knows();
        Arrive().OpenClicked();
        SeeContents(true);
        Assert.NotEqual(before, Knows());

        // It dies with the request on its way: the chest is still there, and full.
        var chest = Arrive();
        // Taken after the chest has arrived, so an equal state after the restart means that the
        // chest is still among the items. Wait then finds that same chest, where Arrive would give
        // another.
        before = Knows();
        chest.OpenClicked();
        LoseServerAndReturn();
        Assert.Equal(before, Knows());
        Wait().OpenClicked();
        SeeContents(true);
        Assert.NotEqual(before, Knows());

        // The server knows of no such chest.
        chest = Arrive();
        // The item leaves the server's state while its dialog is already open on the client. The
        // state is read after that, so equality proves that opening brought nothing.
        Session.Get<PlayerInventory>().State.Items.Remove(given!);
        before = Knows();
        chest.OpenClicked();
        SeeContents(false);
        Assert.Equal(before, Knows());
        Assert.Empty(m_journey.Errors);
    }

    [Fact]
    public void PremiumRunsForTheDaysThatWerePaid()
    {
        Enter();
        var profile = m_journey.Server.Account.Get<Practice.ProfileState>();
        var pearls = Wallet[ResourceType.Type.HC];
        void OrderWeek() => Order(() =>
        {
            Doors.Open("pearls");
            m_journey.Loop.Run(1);
            ShopUI.Instance!.Object.Find("Pages/Pearls/Top/Premium/Buy/Spans")!.Children[0].Require<IAPItem>().ShowBuySubscriptionDialog();
            Click("Ok");
        });
        // Rounded because some time has passed since the purchase: 6.99 days count as 7. Without
        // premium it is 0.
        double Days() => profile.PremiumUntil is { } end ? Math.Round((end - GameTime.UtcNow).TotalDays) : 0;

        OrderWeek();
        Click("No");
        m_journey.Loop.Run(1);
        Assert.False(Account.Current.IsPremium());

        OrderWeek();
        Click("Yes");
        pearls += StaticData.GetConfigInt("SUBSCRIPTION_PEARLS");
        m_journey.Until(() => Account.Current.IsPremium() && ZorthResources.Get(ResourceType.Type.HC) == pearls, "Premium and its pearls", 5);
        Assert.Equal(7, Days());

        // A month more comes on top, though the server dies before it could say so. Its pearls of today are had already.
        void OrderMonth() => Order(() => IAPController.Instance!.Buy(IAPController.Instance.GetProduct(8)!));
        OrderMonth();
        Click("Yes");
        LoseServerAndReturn();
        // The profile read earlier belongs to the server that died and would stay at 7 days. The
        // new one has to reach 7 + 30 = 37.
        profile = m_journey.Server.Account.Get<Practice.ProfileState>();
        m_journey.Until(() => Days() == 37, "The month", 5);
        Assert.True(Account.Current.IsPremium());

        OrderMonth();
        LoseReceipt();
        Assert.Equal(37, Days());
        Assert.Equal(pearls, Wallet[ResourceType.Type.HC]);
        Assert.Equal(Knows(), Shows());
        Assert.Empty(m_journey.Errors);
    }

    [Fact]
    public void OffersForMoneyAreSoldOnce()
    {
        const uint starter = 1;
        Enter();
        Dictionary<uint, OfferPeriod> Runs() => Session.Account.Get<OfferState>().Periods;
        // Without its period the offer starts afresh and unsold. The loop then runs so that the
        // client has it before Offer looks for it.
        void Renew()
        {
            Runs().Remove(starter);
            Session.Get<Offers>().SendOffers();
            m_journey.Loop.Run(1);
        }
        void Take()
        {
            Doors.Open("offers");
            OfferDialogNew.Create(Offer(), "popup").Show();
            Click("Buy");
        }
        TargetedOffer Offer() => OfferController.Instance!.In(OfferPlacementRow.PlacementType.SHOP).Single(offer => offer.offer_id == starter);
        bool IsForSale() => Offer().stock == 1;

        Order(Take);
        Click("No");
        m_journey.Loop.Run(1);
        Assert.Equal(Knows(), Shows());
        Assert.True(IsForSale());

        var before = Knows();
        Order(Take);
        Click("Yes");
        // All three have to hold at once: the server has delivered, the client has caught up, and
        // the offer is out of stock. Knows() == Shows() alone would be true before anything
        // happened.
        m_journey.Until(() => Knows() != before && Knows() == Shows() && !IsForSale(), "What the offer brings", 5);

        // Sold, but the server dies before it could deliver.
        Renew();
        before = Knows();
        Order(Take);
        Click("Yes");
        Assert.Equal(before, Knows());
        LoseServerAndReturn();
        m_journey.Until(() => Knows() != before && Knows() == Shows() && Runs()[starter].IsSold, "What was paid for", 5);

        // Over, though the client doesn't know yet: the store isn't even asked.
        Renew();
        before = Knows();
        // Changed on the server without SendOffers, so the client still shows one in stock. Order
        // can't be used here, since it waits for a question from the store that doesn't come; that
        // is why the dialogs are cleared by hand.
        Runs()[starter].IsSold = true;
        DialogManager.Instance!.PopAllDialogs();
        Take();
        m_journey.Until(() => IAPController.Instance!.PurchaseState == IAPController.PurchaseStatus.RT_OFFER_PURCHASE_FAILURE && !IsForSale(), "The truth about it", 5);
        // It hangs there sold, and calls no more.
        Assert.False(Offer().client_data.banner_modeSpecified || Offer().client_data.popup_modeSpecified);

        Renew();
        Order(Take);
        LoseReceipt();
        Assert.True(IsForSale());
        // The state still dates from before the attempt on the sold offer, so this covers both
        // that refusal and the lost receipt.
        Assert.Equal(before, Knows());
        Assert.Equal(before, Shows());
        Assert.Empty(m_journey.Errors);
    }

    [Fact]
    public void WhoRunsShortIsLedToWhatIsMissing()
    {
        Enter();
        Refill(0);
        Wallet.Add(ResourceType.Type.HC, 1000);
        Wallet.SendBalances();
        m_journey.Loop.Run(1);

        // Gold is missing, but there are pearls: the purchase goes on by itself.
        OrderChest();
        Assert.IsType<BuyMissingResourcesDialog>(Top);
        Click("Ok");
        m_journey.Loop.Run(1);
        Assert.Contains(ShopController.Gacha!.gachas, chest => chest is { id: 3 });
        // Between 1 and 999 of the 1000 pearls are left: some paid for the missing gold, but not
        // all of them.
        Assert.InRange(Wallet[ResourceType.Type.HC], 1, 999);
        Assert.Equal(Knows(), Shows());

        // Those are gone as well: the way leads to the pearls, and back to the chest.
        Refill(0);
        Wallet.SendBalances();
        m_journey.Loop.Run(1);
        OrderChest();
        Click("Ok");
        Assert.IsType<OutOfPearlsDialog>(Top);
        Click("Ok");
        Assert.False(DialogManager.Instance!.IsShowingDialog());
        Order(6);
        Click("Yes");
        // The balance was 0 before, so the 13,000 come from this pack alone.
        m_journey.Until(() => ZorthResources.Get(ResourceType.Type.HC) == 13_000, "Many pearls", 5);
        OrderChest();
        Click("Ok");
        m_journey.Loop.Run(1);
        Assert.InRange(Wallet[ResourceType.Type.HC], 1, 12_999);
        Assert.Equal(Knows(), Shows());

        // The server dies with the request on its way, or has become poor without a word: nothing is bought, and nothing paid.
        var before = Knows();
        OrderChest();
        Click("Ok");
        LoseServerAndReturn();
        Assert.Equal(before, Knows());
        Assert.Equal(before, Shows());
        OrderChest();
        // The wallet is emptied while the dialog is open, and no balances are sent. The client
        // goes on with its old figures, and the refusal has to bring it the true ones.
        Refill(0);
        before = Knows();
        Click("Ok");
        m_journey.Until(() => Shows() == before, "The truth", 5);
        Assert.Equal(before, Knows());
        Assert.Empty(m_journey.Errors);

        void OrderChest()
        {
            DialogManager.Instance!.PopAllDialogs();
            Doors.Open("chests");
            ShopUI.Instance!.Object.GetAllInChildren<GachaItem>().Single(item => item.GachaID == 3).OnClicked();
            Click("Buy");
        }
    }

    /// <summary>New goods come while the player looks at one of the old, or in the moment of the click.</summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void WhoBuysTooLateIsToldSo(bool isBeforeTheClick)
    {
        Enter();
        Refill(2000);
        Wallet.SendBalances();
        m_journey.Loop.Run(1);
        var before = Knows();
        DialogManager.Instance!.PopAllDialogs();
        Tap(box => box == null);
        // With its end set to default the current stock has run out, so SendGoods sends new goods.
        // With true the client takes them in before the click; with false the click comes before
        // the loop has run, and the server has to refuse the old good.
        Session.Account.Get<MarketState>().Until = default;
        Session.Get<ShopMarket>().SendGoods();
        if (isBeforeTheClick)
            m_journey.Loop.Run(0.5);
        Click("Buy");
        // Looks for the text's ID and not its words, so the check doesn't depend on the language.
        m_journey.Until(() => DialogManager.Instance.TopMostDialog?.GetAllInChildren<TextLocalizer>().Exists(text => text.TextID == "MI_NO_LONGER_SOLD") == true, "The word about it", 5);
        m_journey.Loop.Run(0.5);
        Assert.Equal(before, Knows());
        Assert.Equal(before, Shows());
        Assert.Empty(m_journey.Errors);
    }

    /// <summary>Also the server counts: its wallet may hold one less than the client believes.</summary>
    [Fact]
    public void ExactlyThePriceIsEnoughAndOneLessIsNot()
    {
        Enter();
        var inventory = InventoryController.Instance!;
        // Something lies in the last place, which stays the last one when there are more.
        var kept = Session.Get<PlayerInventory>().Give(BaseItemRow.GetRow<BaseItemRow>("PERK_HEAVY_CHARGE_R2")!.ID).Id;
        m_journey.Loop.Run(1);
        // The old place is read before Index is overwritten, because MoveItem needs it as well as
        // the new one.
        var (thing, place) = (inventory.Items[kept], inventory.Items[kept].Index);
        thing.Index = (int)inventory.Size - 1;
        inventory.MoveItem(thing, -1, place);
        m_journey.Loop.Run(1);
        var (ship, paint) = (BaseItemRow.GetRow<ShipRow>("SHIP_SPEEDER")!, BaseItemRow.GetRow<ShipSkinsRow>("SKIN_SHOOTER_S2")!);
        var good = StaticData.StoreItems.Last(row => row.Currency == ResourceType.Type.SC_ITEM);
        foreach (var (price, buy) in new (Price, Action)[]
        {
            (ShopController.PriceOf(ship), () => ShopController.BuyShip(ship)),
            (paint.SkinPrice, () => ShopController.BuySkin(paint)),
            (new Price(ResourceType.Type.SC_ITEM, good.Cost!.Value), () => ShopController.BuyStoreItem(good)),
            (new Price(ResourceType.Type.HC, GridRows.Price(0)), () =>
            {
                Doors.Open("shipyard");
                inventory.BuyInventory();
                Click("Ok");
            }),
        })
        {
            // With a price of 500 the client is told 499, 500 and 500, while the server has 499,
            // 499 and 500. Only the last case may buy, so the thing is still to be had when its
            // turn comes.
            foreach (var (told, has) in new[] { (-1, -1), (0, -1), (0, 0) })
            {
                Refill(0);
                Wallet.Add(price.Type, price.Value + told);
                Wallet.SendBalances();
                m_journey.Loop.Run(1);
                // Moves the server from the told amount to the one it should have, without sending
                // it: in the second case that is -1 - 0 = -1.
                Wallet.Add(price.Type, has - told);
                var before = Knows();
                buy();
                // Checked before the loop runs: the client takes the price off at once if it
                // believes it can pay. In the second case it shows 0 here and must be back at the
                // price less one after the answer.
                Assert.Equal(told == 0 ? 0 : price.Value - 1, ZorthResources.Get(price.Type));
                m_journey.Loop.Run(1);
                Assert.Equal(Knows(), Shows());
                // Read as (has == 0) == (Knows() != before): the server's state changes exactly
                // when it had the full price.
                Assert.True(has == 0 == (Knows() != before), $"{price}, of which the server has {price.Value + has}");
                Assert.Equal(has == 0 ? 0 : price.Value - 1, Wallet[price.Type]);
                DialogManager.Instance!.PopAllDialogs();
            }
        }
        // The purchase of more room has raised Size, and the item must have moved along to the new
        // last place.
        Assert.Equal((int)inventory.Size - 1, thing.Index);
        Assert.Empty(m_journey.Errors);
    }

    [Theory]
    [InlineData("a chest")]
    [InlineData("a good")]
    [InlineData("a pack")]
    [InlineData("new goods")]
    [InlineData("an offer")]
    [InlineData("a full store room")]
    public void WhatIsBoughtIsThere(string what)
    {
        Enter();
        Refill(2000);
        Wallet.SendBalances();
        m_journey.Loop.Run(1);
        var before = Knows();
        Assert.Equal(before, Shows());

        Buy(what);
        // Waits for a change on the server as well as for agreement, because both sides also agree
        // before the request has arrived.
        m_journey.Until(() => Knows() != before && Knows() == Shows(), $"{what}, bought", 5);

        // The server has become poor without a word.
        Refill(0);
        before = Knows();
        Buy(what);
        // The state was read after the wallet was emptied, so the client reaches it only by giving
        // up the balances it still believed in.
        m_journey.Until(() => Shows() == before, $"The truth about {what}, refused ({before}, not {Shows()})", 5);
        Assert.Equal(before, Knows());

        // It dies with the request on its way.
        Refill(2000);
        Wallet.SendBalances();
        m_journey.Loop.Run(3);
        // Taken once the new balances have settled on both sides. Buy then returns with its
        // request unanswered, and after the restart neither side may show a trace of it.
        before = Knows();
        Buy(what);
        LoseServerAndReturn();
        Assert.Equal(before, Knows());
        Assert.Equal(before, Shows());
        Assert.Empty(m_journey.Errors);
    }
}
