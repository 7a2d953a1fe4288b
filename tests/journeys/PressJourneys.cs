/*
 * Plays the client against a practice server in one process and checks what hasty, doubled or
 * interrupted input does to dialogs, balances, sounds and the view. A test first calls Begin,
 * which fills the account on the server and reaches a harbour without dialogs. It then opens a
 * screen, acts on it, often through Click or PressOn, which feed Input and step the loop, and
 * compares the outcome. Session and its Wallet are the server's side, the controllers and Dialogs
 * the client's, so after a change on one side the loop has to run before the other shows it.
 */
using System.Numerics;
using Zorth.Client.Accounts;
using Zorth.Client.Items;
using Zorth.Client.Meta.Achievements;
using Zorth.Client.Meta.Crews;
using Zorth.Client.Meta.Lobbies;
using Zorth.Client.Meta.Queues;
using Zorth.Client.Meta.Shops;
using Zorth.Client.Social.Chats;
using Zorth.Client.Social.Guilds;
using Zorth.Client.Ui;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Practice;
using Zorth.Rules.Items;
using Zorth.Rules.Tables;

namespace Zorth.Journeys;

/// <summary>A careless player with a mouse: clicks twice, and on what happens to be there.</summary>
public sealed class PressJourneys : IDisposable
{
    private readonly Journey m_journey = new(frameSeconds: 1 / 30f);

    public void Dispose() => m_journey.Dispose();

    private static DialogManager Dialogs => DialogManager.Instance!;

    /// <summary>
    /// Single throws unless exactly one player is connected, so this works only while the journey's
    /// client is the server's sole session.
    /// </summary>
    private Session Session => m_journey.Server.Realtime.Sessions.Single();

    /// <summary>
    /// The account is filled before ReachHarbour, so that the client meets it ready on arrival.
    /// With xp above 0 the levels up to 30 count as paid and bring no celebration of their own;
    /// with 0 only level 1 does, which the test of locked entries needs.
    /// </summary>
    private void Begin(uint xp)
    {
        Preferences.Set("orvex.terms", Orvex.TosDialog.Version);
        var profile = m_journey.Server.Account.Get<ProfileState>();
        (profile.IsNamed, profile.Xp) = (true, xp);
        m_journey.Server.Account.Get<CaptainLevelState>().PaidLevel = xp > 0 ? 30u : 1;
        foreach (var type in (ResourceType.Type[])[ResourceType.Type.HC, ResourceType.Type.SC_CREW])
            m_journey.Server.Account.Get<WalletState>().Amounts[type] = 5000;
        m_journey.ReachHarbour();
        // Closing one dialog can bring up the next, so this ends only when none shows half a
        // second after the last pop. The body runs at least once, which gives a late first dialog
        // a second to appear.
        do
        {
            m_journey.Loop.Run(1);
            Dialogs.PopAllDialogs();
            m_journey.Loop.Run(0.5);
        } while (Dialogs.IsShowingDialog());
    }

    /// <summary>
    /// The target's middle is taken once, so a second press lands on the same spot even if
    /// something else has come up there. A press is held for 2 steps and released for 3, which at
    /// 1/30 s a step puts two presses about 0.17 s apart. The last 0.8 s let answers and dialogs
    /// settle before a test looks.
    /// </summary>
    private void Click(SceneObject o, int times = 1)
    {
        Input.TellMouse(Pointers.MiddleOf(o));
        for (var i = 0; i < times; i++)
        {
            Input.TellButton(MouseButton.Left, true);
            m_journey.Loop.Step(2);
            Input.TellButton(MouseButton.Left, false);
            m_journey.Loop.Step(3);
        }
        m_journey.Loop.Run(0.8);
    }

    private static SceneObject Of<T>(string path) where T : Component => Scenes.FindOne<T>()!.Object.Find(path)!;

    /// <summary>Presses in this rhythm, by Enter or by the mouse where it is, until it holds.</summary>
    /// <returns>How many presses it took; so many at most.</returns>
    private int PressOn(double beat, bool byEnter, Func<bool> isDone, int most)
    {
        void Press(bool down)
        {
            if (byEnter)
                Input.TellKey(Key.Enter, down);
            else
                Input.TellButton(MouseButton.Left, down);
        }
        var presses = 0;
        // The condition is asked before each press, so the result is 0 if it holds from the start.
        // The variable next carries how far the last wait overshot the beat, which keeps the
        // average right although time moves in whole frames: at 1/30 s a frame, a beat of 0.15 s
        // ends after 5 frames, 0.017 s late, and the next one, counted from 0.017 s earlier, needs
        // only about 4.
        for (var next = 0.0; presses < most && !isDone(); presses++)
        {
            var began = GameTime.RealTime - next;
            Press(true);
            m_journey.Loop.Step(2);
            Press(false);
            while (GameTime.RealTime - began < beat)
                m_journey.Loop.Step();
            next = GameTime.RealTime - began - beat;
        }
        return presses;
    }

    /// <summary>
    /// Five beats by two ways give ten rhythms, the mouse before Enter at each beat. Tests walk
    /// through them in one journey, so a round has to leave things as the next one expects them.
    /// </summary>
    private static readonly (double Beat, bool ByEnter)[] s_rhythms = [.. new[] { 0.15, 0.22, 0.28, 0.45, 0.5 }.SelectMany(beat => new[] { (beat, false), (beat, true) })];

    [Fact]
    public void WhoPressesOnGetsThroughEachChestAndPaysNoPearlsForWhatLacksGold()
    {
        Begin(40_000);
        var row = StaticData.ItemBoxes.First(box => box.GachaRevealFlow);
        var gun = Session.Get<PlayerInventory>().Give(StaticData.Items.First(item => item.IDText == "DECK_GUN_R1_E1").ID).Id;
        // Taking away the whole balance leaves 0 of SC_ITEM, while the 5000 HC from Begin remain
        // for a hasty press to spend. The client learns of it through SendBalances.
        Session.Get<Wallet>().Add(ResourceType.Type.SC_ITEM, -Session.Get<Wallet>()[ResourceType.Type.SC_ITEM]);
        Session.Get<Wallet>().SendBalances();
        m_journey.Until(() => InventoryController.Instance!.Items.ContainsKey(gun), "A gun");
        foreach (var (beat, byEnter) in s_rhythms)
        {
            var box = Session.Get<PlayerInventory>().Give(row.ID).Id;
            m_journey.Until(() => InventoryController.Instance!.Items.ContainsKey(box) && Dialogs.TopMostDialog is BoxOpeningDialog, "A chest");
            var opening = Dialogs.TopMostDialog!;
            // The button is still hidden, hence the search with true. The mouse rests on its place
            // from the first press on, so the presses that hurry the chest also hit the way out as
            // soon as it appears.
            var ok = opening.Object.GetAllInChildren<Button>(true).Single(button => button.Object.Name == "Close").Object;
            Input.TellMouse(Pointers.MiddleOf(ok));
            // 60 presses would mean that the chest never got to its end, and 0 that the way out
            // was there without a press.
            Assert.InRange(PressOn(beat, byEnter, () => ok.ActiveInScene, 60), 1, 59);
            // Presses times beat is the time taken, at most 1 s: 6 presses pass at 0.15 s, but
            // only 2 at 0.45 s or 0.5 s.
            Assert.InRange(PressOn(beat, byEnter, () => Dialogs.TopMostDialog != opening, 10) * beat, 0, 1);
            Dialogs.PopAllDialogs();

            ItemInfoDialog.Create((ItemIcon)BaseItemIcon.Create(InventoryController.Instance!.Items[gun])!, ItemInfoDialog.Mode.Sell).Show();
            m_journey.Loop.Run(0.5);
            var pearls = Session.Get<Wallet>()[ResourceType.Type.HC];
            Input.TellMouse(Pointers.MiddleOf(Dialogs.TopMostDialog!.Object.GetAllInChildren<Button>().Single(button => button.Object.Name is "LevelUp" or "Evolve").Object));
            PressOn(beat, byEnter, () => false, 8);
            // Beat and way stand on both sides only so that a failure names the rhythm; the pearls
            // are what is compared.
            Assert.Equal((beat, byEnter, pearls), (beat, byEnter, Session.Get<Wallet>()[ResourceType.Type.HC]));
            Assert.IsType<BuyMissingResourcesDialog>(Dialogs.TopMostDialog);
            Dialogs.PopAllDialogs();
        }
    }

    /// <summary>Where "Train now" was, the button for the next training comes up.</summary>
    [Fact]
    public void ThreePressesOnTrainNowTrainOnceAndBeginNothing()
    {
        Begin(40_000);
        Scenes.FindOne<CrewButtonNotification>()!.Open();
        m_journey.Until(() => CrewController.Crew != null && CrewPanel.Instance != null, "The crew");
        m_journey.Loop.Run(1);
        SceneObject Part(string path) => CrewUI.Instance!.Object.Find(path)!;
        foreach (var (beat, byEnter) in s_rhythms)
        {
            var officer = CrewController.Crew!.Keys.First(CrewController.CanQuickTrain);
            Part($"Officers/Grid/CrewButton ({officer})").Require<Button>().Click();
            Part("Officer/Quick").Require<Button>().Click();
            m_journey.Loop.Run(0.5);
            var buy = Part("Quick/Buy");
            // For Enter the pointer is put one button height away from the button, so that the key
            // has to do the pressing and the mouse doesn't already point at it.
            Input.TellMouse(Pointers.MiddleOf(buy) + (byEnter ? new Vector2(0, buy.Rect.Height * buy.Transform.WorldScale.Y) : default));
            m_journey.Loop.Step(2);
            if (byEnter)
            {
                // The arrows lead there.
                Input.TellKey(Key.Down, true);
                Input.TellKey(Key.Down, false);
                m_journey.Loop.Step(3);
            }
            var (level, sugar) = (CrewController.GetLevel(officer), Session.Get<Wallet>()[ResourceType.Type.SC_CREW]);
            PressOn(beat, byEnter, () => false, 3);
            m_journey.Loop.Run(1);
            Assert.True(CrewController.GetLevel(officer) >= level + 3, $"Nothing was trained at {beat} s, {Pointers.ObjectAt(Input.MousePosition)?.Path}");
            // Below LookSeconds the presses must neither begin a training nor spend sugar. At a
            // slower beat the player may have seen the new button, so a training is allowed; it is
            // hurried to its end to leave the crew free for the next round.
            if (beat < Presses.LookSeconds)
                Assert.Equal((beat, byEnter, sugar, null), (beat, byEnter, Session.Get<Wallet>()[ResourceType.Type.SC_CREW], CrewController.CurrentlyTraining()));
            else if (CrewController.IsTraining())
                CrewController.HurryTraining();
            m_journey.Loop.Run(1);
        }
    }

    [Fact]
    public void WhatIsLockedSaysSoOnce()
    {
        Begin(0);
        Doors.Open("battle-menu");
        m_journey.Loop.Run(1);
        foreach (var entry in (Component[])[Scenes.FindOne<BattleMenuEntryRanked>()!, Scenes.FindOne<BattleMenuEntryCustom>()!])
        {
            Click(entry.Object, 2);
            // Two dialogs are the menu and one notice over it; a notice for each click would make
            // three.
            Assert.Equal((true, 2), (Dialogs.TopMostDialog is FeatureLockedDialog, Dialogs.DialogsInStack));
            Dialogs.CloseCurrent();
            m_journey.Loop.Run(0.5);
        }
        Assert.IsType<BattleMenu>(Dialogs.TopMostDialog);
    }

    [Fact]
    public void ADoubleClickBuysOnce()
    {
        Begin(40_000);
        var wallet = Session.Get<Wallet>();
        Scenes.FindOne<CrewButtonNotification>()!.Open();
        m_journey.Until(() => CrewController.Crew != null && CrewPanel.Instance != null, "The crew");
        m_journey.Loop.Run(1);
        var pearls = wallet[ResourceType.Type.HC];
        Click(CrewPanel.Instance!.Object.GetAllInChildren<Button>().Single(button => button.Object.Name == "Train").Object, 2);
        Assert.NotNull(CrewController.CurrentlyTraining());
        Assert.Equal(pearls, wallet[ResourceType.Type.HC]);
        HubView.ActiveView!.Object.Active = false;

        GroupController.Join(m_journey.Server.World.Guilds.All.First(guild => guild.Properties is { flags: 0, minimum_infamy: 0 }).Address);
        m_journey.Until(() => QuestsController.GuildQuestState != null && GroupController.Instance?.GuildInfo != null, "A guild");
        Doors.Open("guild-boosts");
        m_journey.Loop.Run(1);
        var dear = Scenes.FindAll<GuildBoost>().Select(boost => boost.Object.Find("Buy")!).Where(buy => buy.Active).MaxBy(buy => buy.GetInChildren<PriceLabel>()!.Cost!.Value.Value)!;
        var price = dear.GetInChildren<PriceLabel>()!.Cost!.Value.Value;
        // With 5000 pearls and a price of, say, 300, the double click has to leave 4700 and the
        // single click after it 4400. So the hasty second press is swallowed, but a later purchase
        // is not. The pearls must cover the price twice.
        Click(dear, 2);
        Assert.Equal(pearls - price, wallet[ResourceType.Type.HC]);
        Click(dear);
        Assert.Equal(pearls - 2 * price, wallet[ResourceType.Type.HC]);
    }

    /// <summary>"Buy" among the shop's items presses the item, which has a sound too.</summary>
    [Fact]
    public void AButtonThatPressesAnotherSoundsOnce()
    {
        Begin(40_000);
        Doors.Open("buy-item");
        m_journey.Loop.Run(1);
        var sounds = SoundsOf(() => Click(Scenes.FindAll<ItemShopEntry>().Select(entry => entry.Object.Find("Buy")!).First(buy => buy.Active)));
        Assert.IsType<ItemInfoDialog>(Dialogs.TopMostDialog);
        // Given a value, Single counts only the entries equal to it, so other sounds may be heard
        // beside this one.
        Assert.Single(sounds, "ui/ui_select");
    }

    /// <summary>
    /// The handler listens only while the action runs, so a sound that comes some frames later is
    /// missed unless the action itself runs the loop, as Click does. Duplicates are kept, because
    /// the tests count them.
    /// </summary>
    private static List<string> SoundsOf(Action action)
    {
        var sounds = new List<string>();
        void Hear(string name, SoundAction what, SceneObject? owner, string? plays) => sounds.Add(name);
        SoundEvents.Posted += Hear;
        action();
        SoundEvents.Posted -= Hear;
        return sounds;
    }

    [Fact]
    public void RewardsRingAndANewLevelHasItsFanfareOnce()
    {
        Begin(5_000);
        var sinker = StaticData.Achievements.First(row => row.IDText == "SINKER").ID;
        Session.Report(new PlayerAction(QuestTrigger.Trigger.DESTROY_SHIP, 10));
        m_journey.Loop.Run(0.5);
        foreach (var claim in (Action[])[() => AchievementsController.ClaimAchievement(sinker), () => DonationController.Instance!.ClaimDonation(999)])
            Assert.Contains("ui/quests/quest_claim_reward", SoundsOf(claim));

        // Without a battle's results, and after results that have played it.
        foreach (var isCelebrated in (bool[])[false, true])
        {
            m_journey.Loop.Run(1);
            Dialogs.PopAllDialogs();
            var level = Captain.Level + 1;
            // Tells the client what a battle's results would: that this level's fanfare has been
            // played. The dialog still has to come, only without that sound.
            if (isCelebrated)
                Captain.CelebratedLevel = level;
            Session.Account.Get<CaptainLevelState>().PaidLevel = Captain.Level;
            var sounds = SoundsOf(() =>
            {
                // Adds what is missing to one point above the sum of XPReq up to the wanted level:
                // with rows of 0, 100 and 200 and a captain at 150, level 3 takes 300 + 1 - 150 =
                // 151.
                Session.Get<CaptainLevels>().AddXp((uint)StaticData.Captain.Where(row => row.LevelID <= level).Sum(row => row.XPReq) + 1 - Captain.XP);
                m_journey.Until(() => Dialogs.TopMostDialog is CaptainLevelUpDialog, "The new level", 5);
            });
            Assert.Equal(isCelebrated ? 0 : 1, sounds.Count(sound => sound == "crewLevelup"));
        }
    }

    [Fact]
    public void TheChatOpensWithADoubleClickAndLetsTheHarbourStandStraight()
    {
        Begin(40_000);
        var eye = Scenes.FindNamed("World")!.Find("Eye")!.Transform;
        var before = eye.LocalAngles.Y;
        ChatUI.Instance!.SelectTab(Scenes.FindOne<ChatUI>()!.Object.GetAllInChildren<DialogTab>(true)[0]);
        m_journey.Loop.Run(1);
        Assert.NotEqual(before, eye.LocalAngles.Y, 1f);
        var tab = Scenes.FindAll<ChatTabButton>()[^1];
        Click(tab.Object, 2);
        Assert.NotNull(ChatUI.Instance.SelectedTab);
        // A room takes the eye while it is turned.
        Doors.Open("pearls");
        m_journey.Loop.Run(1);
        Assert.Equal(0, eye.LocalAngles.Y, 0.1f);
        HubView.ActiveView!.Object.Active = false;
        m_journey.Loop.Run(1);
        Assert.Equal(before, eye.LocalAngles.Y, 0.1f);

        // Who comes back to a guild isn't called by what was said meanwhile.
        var guild = m_journey.Server.World.Guilds.All.First(guild => guild.Properties is { flags: 0, minimum_infamy: 0 });
        var window = Scenes.FindOne<GuildChatWindow>(true)!;
        // The first round sets the stage: its last step logs a message on the server after the
        // player has left, and the second join must still find a count of 0.
        for (var i = 0; i < 2; i++)
        {
            GroupController.Join(guild.Address);
            m_journey.Until(() => GroupController.Instance?.GuildInfo != null, "A guild");
            Assert.Equal(0, window.CountBubble!.Count);
            m_journey.Loop.Run(1);
            GroupController.Leave();
            m_journey.Until(() => GroupController.Instance?.GuildInfo == null, "None");
            m_journey.Server.RunLocked(() => Session.Get<Chats>().AddToLog(guild.Address, guild.Members[0].Id, "Anna", message => message.chat = new Proto.GroupMessage.ChatParams { text = "Ahoy" }));
        }
    }

    [Fact]
    public void RewardsGoOnAfterOneWasLookedAt()
    {
        Begin(40_000);
        var row = StaticData.ItemBoxes.First(box => !box.GachaRevealFlow && BoxUIDescriptionRow.GetDescriptions(box.ContentDescription) is { Count: > 3 });
        // One that the guild's wheel brings waits until that stands still.
        Client.Accounts.Account.Current.BlockNotifications = true;
        Session.Send(new Gacha.BoxOpened { box_type_id = row.ID });
        m_journey.Loop.Run(1);
        Assert.False(Dialogs.IsShowingDialog());
        Client.Accounts.Account.Current.BlockNotifications = false;
        m_journey.Until(() => Dialogs.TopMostDialog is BoxOpeningDialog, "The wheel's chest");
        Dialogs.PopDialog();
        var box = Session.Get<PlayerInventory>().Give(row.ID).Id;
        m_journey.Until(() => InventoryController.Instance!.Items.ContainsKey(box), "A chest");
        if (Dialogs.TopMostDialog is not BoxOpeningDialog opening)
            (opening = BoxOpeningDialog.Create((InventoryBox)InventoryController.Instance!.Items[box], 1, 1, null)).Show();
        opening.OpenClicked();
        BaseItemIcon? won = null;
        m_journey.Until(() => (won = opening.GetAllInChildren<BaseItemIcon>().Find(icon => icon != opening.Box.Get<BaseItemIcon>())) != null, "The first thing");
        won!.Click();
        m_journey.Loop.Run(1);
        Assert.NotSame(opening, Dialogs.TopMostDialog);
        Dialogs.CloseCurrent();
        // The way out stands for the end of the rewards, so its coming within the limit shows that
        // looking at one didn't stop the rest.
        m_journey.Until(() => opening.Object.GetAllInChildren<Button>().Exists(button => button.Object.Name == "Close"), "The way out", 5);
    }

    [Fact]
    public void AShipIsGreetedBeforeWhatIsLeftOfHerPieces()
    {
        Begin(40_000);
        var ship = StaticData.Ships.First(row => PiecesBar.IsPaidInPieces(row) && !ShopController.Owns(row.ID));
        // Five more than the price are left over after the purchase, and these are what the refund
        // is for: at a price of 200, 205 are given and 5 remain.
        Session.Get<Wallet>().Add(ship.BuyCurrency, (int)ship.BuyPrice + 5);
        Session.Get<Wallet>().SendBalances();
        m_journey.Loop.Run(0.5);
        Doors.Open("buy-ship");
        m_journey.Loop.Run(0.5);
        BuyShipDialog.Create(ship).Show();
        ((BuyShipDialog)Dialogs.TopMostDialog!).Buy();
        m_journey.Until(() => Dialogs.FindDialog(dialog => dialog is ShipRefundDialog) != null, "The pay for the rest");
        // Hasty clicks only hurry her in; the next one is for who has seen her.
        Click(Dialogs.TopMostDialog!.Object, 3);
        Assert.IsType<NewShipDialog>(Dialogs.TopMostDialog);
        Click(Dialogs.TopMostDialog.Object);
        Assert.IsType<ShipRefundDialog>(Dialogs.TopMostDialog);
        Dialogs.PopDialog();
        Assert.IsType<ConfirmationDialog>(Dialogs.TopMostDialog);
    }

    [Fact]
    public void TheStoreAsksAgainAfterItsQuestionWentWithTheScene()
    {
        Begin(40_000);
        m_journey.Until(() => IAPController.CanBuy, "The store");
        var store = IAPController.Instance!;
        store.Buy(store.GetProduct(StaticData.IAPs[0].ID)!);
        m_journey.Loop.Run(0.5);
        Assert.IsType<GenericConfirmationDialog>(Dialogs.TopMostDialog);
        // The question is left unanswered, so that the change of scene takes it away. CanBuy must
        // hold again afterwards, or one lost question would keep the store shut.
        m_journey.GoToBattle();
        m_journey.Until(() => IAPController.CanBuy, "The store again");
    }
}
