/*
 * Plays treasure dives through the buttons of the screen and compares what the client shows with
 * the server's record of the dive. The constructor brings a captain with pearls to the harbour;
 * Enter opens the screen, OpenChest takes one chest, and DiveOn pays the way past a mine. DiveTo
 * joins the last two until a level is reached, whatever the chests hold. State, Catch and Pearls
 * are the client's view, Log and Wallet the server's, and the tests set the two apart on purpose
 * by changing the wallet without sending it.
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
using DiveRules = Zorth.Practice.TreasureDive;
using TreasureDive = Zorth.Client.Meta.Shops.TreasureDive;

namespace Zorth.Journeys;

/// <summary>Dives to the end, into mines, on again, given up, and cut off in the middle: what was found is there once it is claimed.</summary>
public sealed class DiveJourneys : IDisposable
{
    /// <summary>
    /// The name is unique for each test instance, so no test finds the account of another.
    /// </summary>
    private readonly string m_account = Path.Combine(Path.GetTempPath(), $"gullwake-dive-{Guid.NewGuid():N}.json");
    private readonly Journey m_journey;

    public DiveJourneys()
    {
        m_journey = new Journey(m_account, frameSeconds: 1 / 30f);
        Preferences.Set("orvex.terms", Orvex.TosDialog.Version);
        m_journey.Server.Account.Get<Practice.ProfileState>().Xp = 40_000;
        m_journey.ReachHarbour();
        m_journey.Loop.Run(1);
        Wallet.Add(ResourceType.Type.HC, 5000);
        // Add changes the server's wallet alone; the client learns of it through this call.
        Wallet.SendBalances();
        m_journey.Loop.Run(1);
    }

    public void Dispose()
    {
        // The journey ends first, so that it no longer uses the account when the files go. The
        // pattern also catches files whose names continue the account's.
        m_journey.Dispose();
        foreach (var file in Directory.GetFiles(Path.GetDirectoryName(m_account)!, Path.GetFileName(m_account) + "*"))
            File.Delete(file);
    }

    /// <summary>
    /// Looked up at each use, as are the properties built on it, because a restarted server has a
    /// new session.
    /// </summary>
    private Session Session => m_journey.Server.Realtime.Sessions.Single();

    private Wallet Wallet => Session.Get<Wallet>();

    private TreasureDiveState Log => Session.Account.Get<TreasureDiveState>();

    private static TreasureDive Screen => Scenes.FindOne<TreasureDive>(true)!;

    private static TOFState State => TreasureDiveController.TOFState!;

    private static int Pearls => ZorthResources.Get(ResourceType.Type.HC);

    private static int Things => InventoryController.Instance!.Items.Count;

    private void Enter()
    {
        DialogManager.Instance!.PopAllDialogs();
        Doors.Open("dive");
        m_journey.Loop.Run(0.5);
        Assert.True(Screen.Object.ActiveInScene);
    }

    /// <summary>Opens the first chest and waits until all has been shown; false for a mine.</summary>
    private bool OpenChest()
    {
        // A good chest raises the level and a mine sets the flag, so one of the two tells that the
        // answer has come.
        var level = Log.Level;
        Screen.ChestButtonClicked(0);
        m_journey.Until(() => Log.Level > level || Log.HasHitMine, "The chest's content", 5);
        m_journey.Loop.Run(0.3);
        // Skips the show of the content; the time after it lets the screen settle before the next
        // click.
        Screen.SkipToNextPhase();
        m_journey.Loop.Run(1.5);
        return !Log.HasHitMine;
    }

    private void DiveOn()
    {
        // Both are read before the click: the rescue takes the pearls, and the price belongs to
        // the mine just hit.
        var (pearls, price) = (Pearls, (int)State.retry_price.amount);
        Screen.ReviveButtonClicked();
        m_journey.Until(() => !Log.HasHitMine && !State.failed, "The way on", 5);
        m_journey.Loop.Run(1.5);
        Assert.Equal(pearls - price, Pearls);
        Assert.Equal(4, (int)State.slot_count);
    }

    private void DiveTo(int level)
    {
        // After a mine the level is still the same, so the loop goes on to try another chest on
        // it.
        while (Log.Level < level)
        {
            if (!OpenChest())
                DiveOn();
        }
    }

    private string Catch => string.Join(' ', TreasureDiveController.Catch.Select(found => $"{found.Item}/{found.Resource}:{found.Amount}").Order(StringComparer.Ordinal));

    /// <summary>
    /// Written exactly as Catch writes it: things carry the default resource, resources the item 0.
    /// Both are sorted by ordinal comparison, so neither storage order nor culture can make them
    /// differ.
    /// </summary>
    private string Kept => string.Join(' ', Log.Items.Select(thing => $"{thing.Key}/{default(ResourceType.Type)}:{thing.Value}")
        .Concat(Log.Resources.Select(found => $"0/{found.Key}:{found.Value}")).Order(StringComparer.Ordinal));

    [Fact]
    public void ToTheBottomAndHome()
    {
        Enter();
        // One level past the last: all chests are behind the diver, and no slots are left to
        // choose from.
        DiveTo(DiveRules.LevelCount + 1);
        Assert.Equal(0u, State.slot_count);
        Assert.Equal(Kept, Catch);
        // What the harbour should show after the claim, worked out beforehand because claiming
        // empties the record.
        var (gold, things) = (ZorthResources.Get(ResourceType.Type.SC_ITEM) + Log.Resources.GetValueOrDefault(ResourceType.Type.SC_ITEM), Things + Log.Items.Values.Sum());
        Screen.ClaimButtonClicked();
        Screen.FinalClaimButtonClicked();
        m_journey.Until(() => !Screen.Object.ActiveInScene, "The harbour after the dive", 5);
        Assert.Equal(gold, ZorthResources.Get(ResourceType.Type.SC_ITEM));
        Assert.Equal(things, Things);
        Assert.Empty(TreasureDiveController.Catch);

        // The next one is to be waited or paid for.
        Enter();
        Assert.True(State.next_available > 0);
        var pearls = Pearls;
        Screen.ReEntryButtonClicked();
        m_journey.Until(() => State.next_available < 1, "Another dive", 5);
        m_journey.Loop.Run(1);
        Assert.Equal(pearls - DiveRules.ExtraDivePrice, Pearls);
        DiveTo(2);
        Assert.Empty(m_journey.Errors);
    }

    [Fact]
    public void WhatWasFoundWaitsForWhoeverComesBack()
    {
        Enter();
        DiveTo(4);
        var found = Catch;
        Assert.True(found.Length > 0, "Four chests were opened, and nothing was found");
        m_journey.LoseServer();
        // The click goes to a server that is no longer there. It must neither open a chest nor
        // cost what was found, as the level and the catch show after the return.
        Screen.ChestButtonClicked(1);
        m_journey.Until(() => DisconnectedDialog.Instance.IsAlive(), "The word about it", 90);
        m_journey.StartServer();
        m_journey.ReachHarbour(120);
        m_journey.Loop.Run(1);
        Assert.Equal(found, Catch);
        Assert.Equal(4u, State.level);
        Enter();

        // A mine takes it all, if the player gives up.
        while (OpenChest()) { }
        // Nothing has been claimed yet, so after giving up both numbers must be the same as here.
        var (gold, things) = (ZorthResources.Get(ResourceType.Type.SC_ITEM), Things);
        Screen.GiveUpButtonClicked();
        ((ConfirmationDialog)DialogManager.Instance!.TopMostDialog!).OkClicked();
        m_journey.Until(() => State.next_available > 0, "The end of the dive", 5);
        Assert.False(Screen.Object.ActiveInScene);
        Assert.Empty(TreasureDiveController.Catch);
        Assert.Equal(gold, ZorthResources.Get(ResourceType.Type.SC_ITEM));
        Assert.Equal(things, Things);

        // The server has become poor without a word: no dive, and the truth about it.
        Enter();
        // The balances are not sent, so the client still believes it can pay and makes the
        // request. The refusal then brings it the real balance.
        Wallet.Add(ResourceType.Type.HC, -Wallet[ResourceType.Type.HC]);
        Screen.ReEntryButtonClicked();
        m_journey.Until(() => Pearls == 0, "The refusal", 5);
        m_journey.Loop.Run(1);
        Assert.True(State.next_available > 0);
        Assert.Empty(m_journey.Errors);
    }

    [Fact]
    public void PremiumDivesOnceMoreAndARefusedRescueIsNoRescue()
    {
        Session.Account.Get<Practice.ProfileState>().PremiumUntil = DateTimeOffset.MaxValue;
        Enter();
        DiveTo(2);
        Screen.ClaimButtonClicked();
        Screen.FinalClaimButtonClicked();
        m_journey.Until(() => !Screen.Object.ActiveInScene, "The harbour after the dive", 5);

        // The next one is free at once, and says so.
        Enter();
        Assert.Equal((true, 0L), (State.for_vip, State.next_available));
        Assert.True(Screen.Object.Find("Entry")!.ActiveInScene);
        // That ends with premium, also while the screen is open.
        foreach (var isPremium in (bool[])[false, true])
        {
            Session.Account.Get<Practice.ProfileState>().PremiumUntil = isPremium ? DateTimeOffset.MaxValue : m_journey.Loop.Time.GetUtcNow();
            m_journey.Loop.Run(0.5);
            Assert.Equal((isPremium, !isPremium), (State.for_vip, State.next_available > 0));
        }
        var pearls = Pearls;
        Screen.ReEntryButtonClicked();
        m_journey.Loop.Run(0.5);
        Assert.True(Screen.Object.Find("Chests")!.ActiveInScene);
        // The client's pearls did not change, so this entry was free.
        Assert.Equal(pearls, Pearls);

        // The first rescue is free. Before the second the server has become poor without a word.
        while (OpenChest()) { }
        DiveOn();
        while (OpenChest()) { }
        // Kept so that the same sum can be returned once the refusal has been seen.
        var held = Wallet[ResourceType.Type.HC];
        Wallet.Add(ResourceType.Type.HC, -held);
        Screen.ReviveButtonClicked();
        m_journey.Until(() => Pearls == 0, "The refusal", 5);
        m_journey.Loop.Run(1.5);
        // The mine still holds the diver, and both ways out are offered again instead of a screen
        // that waits for ever.
        Assert.True(State.failed);
        Assert.True(Screen.Object.Find("Chests/Catch/Buttons/Revive")!.ActiveInScene && Screen.Object.Find("Chests/Catch/Buttons/GiveUp")!.ActiveInScene);
        Wallet.Add(ResourceType.Type.HC, held);
        Wallet.SendBalances();
        m_journey.Loop.Run(0.5);
        // The same rescue succeeds now that it can be paid, and DiveOn checks that its price was
        // taken.
        DiveOn();

        // Premium gives one such dive, not all.
        Screen.ClaimButtonClicked();
        // The mines may have stopped the diver at the first level, so the claim and the wait after
        // it are checked only for a dive that got further.
        if (State.level > 1)
        {
            Screen.FinalClaimButtonClicked();
            m_journey.Until(() => State.next_available > 0, "The wait for the next free dive", 5);
            Assert.False(State.for_vip);
        }
        Assert.Empty(m_journey.Errors);
    }
}
