/*
 * Compares the server's account with what the client shows while the player is in the harbour, one
 * Book for each part of the account. BeforeServer and AfterServer stand around the server's turn
 * and take a digest of each book, so that a change made between two turns can be told from one
 * made within a turn. Look then runs each book's compare function and passes on the difference
 * that it words, but keeps quiet about a book still marked as untold. Open and Close must stay
 * paired around the server, since both judge by the digest that the other left behind.
 */
using Zorth.Client.Accounts;
using Zorth.Client.Battle.Sim;
using Zorth.Client.Items;
using Zorth.Client.Meta.Crews;
using Zorth.Client.Startup;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Practice;
using Zorth.Rules.Items;
using Zorth.Rules.Quests;
using Zorth.Rules.Tables;
using Account = Zorth.Practice.Account;

namespace Zorth.Journeys;

/// <summary>Keeps the books in the harbour: what the player has, pays and is owed, at both ends.</summary>
public sealed partial class Bookkeeper : Observer
{
    private const double Pause = 0.25;

    /// <summary>Seconds in which a number counts up to what it stands for.</summary>
    private const double Counting = 5;

    /// <summary>
    /// Enum.GetValues gives a number once for each name it has, so Distinct keeps a kind of money
    /// with two names from being mixed in and compared twice.
    /// </summary>
    private static readonly ResourceType.Type[] s_money = [.. Enum.GetValues<ResourceType.Type>().Distinct()];

    private readonly Book[] m_books;
    private double m_next;
    private SceneObject? m_hub;

    public Bookkeeper(Journey journey) : base(journey) =>
        m_books = [new("The purse", DigestPurse, FindMoney, true), new("The hold", DigestHold, FindThing), new("The crew", DigestCrew, FindOfficer, true), new("The quests", DigestQuests, FindQuest),
            new("The captain", DigestCaptain, FindRank, true), new("The friends", DigestFriends, FindFriend)];

    /// <summary>One part of the account at both ends.</summary>
    /// <param name="isToldWhole">After each change the client hears all of it, not only what changed.</param>
    private sealed class Book(string name, Func<Account, long> digest, Func<Account, string?> compare, bool isToldWhole = false)
    {
        /// <summary>
        /// Starts at 0, so the first Open marks the book as untold unless its digest happens to be
        /// 0. Nothing is reported until the client has agreed once or, for a book told whole, the
        /// server has changed it.
        /// </summary>
        private long m_digest;

        public string Name => name;

        public Func<Account, string?> Compare => compare;

        /// <summary>A test has changed it behind the client's back: until both agree again there is nothing to compare.</summary>
        public bool IsUntold { get; set; }

        public void Open(Account account)
        {
            var now = digest(account);
            // The digest was last taken when the server's turn ended, so a difference here arose
            // outside it. The mark is added and not overwritten: a quiet turn afterwards must not
            // lift it while the client still shows the old state.
            IsUntold |= now != m_digest;
            m_digest = now;
        }

        public void Close(Account account)
        {
            var now = digest(account);
            // A change within the server's turn lifts the mark if the client then hears the whole
            // book, for that also brings it what a test changed before. Where it hears just the
            // changed part, the mark stays until Look finds both ends equal.
            IsUntold &= !isToldWhole || now == m_digest;
            m_digest = now;
        }
    }

    private Account Held => Journey.Server.Account;

    /// <summary>
    /// Both ends must agree that the player is in the harbour: the client has its map and no
    /// loading screen, and the server has exactly one session, in a HubMap. While one of them is
    /// still on the way, differences would mean nothing.
    /// </summary>
    private bool IsAtHome => Journey is { IsLineOpen: true, IsClientDeceived: false } && Client.Accounts.Account.Current is { IsMapShown: true, IsInHarbour: true }
        && PlayedMap.IsHub && InstanceController.Instance is { ShowMapReceived: true } && !LoadingScreen.Instance.IsAlive()
        && Journey.Server.Realtime.Sessions is { Count: 1 } sessions && sessions.First() is { IsInMap: true, Map: HubMap };

    internal override void BeforeServer()
    {
        foreach (var book in m_books)
            book.Open(Held);
        OpenLedger();
    }

    internal override void AfterServer()
    {
        CloseLedger();
        foreach (var book in m_books)
            book.Close(Held);
    }

    protected override void Look()
    {
        if (!IsAtHome)
        {
            LookAway();
            return;
        }
        // Stands before the pause, so it runs at each look in the harbour, while the checks below
        // wait for m_next.
        SeeLetters();
        if (Now < m_next)
            return;
        m_next = Now + Pause;
        foreach (var book in m_books)
        {
            var fault = book.Compare(Held);
            // The first comparison without a fault ends the silence. A test that adds 100 coins
            // leaves the book untold while the client shows the old sum; once both show the same,
            // a later difference is reported again.
            book.IsUntold &= fault != null;
            Deny(book.Name, book.IsUntold ? null : fault, 1.5);
        }
        CheckClocks();
        CheckSigns();
        CheckBoards();
        CheckDebts();
    }

    /// <summary>Another number once anything in the account's main books is another.</summary>
    internal static long Digest(Account account) => Mix(Mix(Mix(DigestPurse(account), DigestHold(account)), Mix(DigestCrew(account), DigestQuests(account))), DigestCaptain(account));

    /// <summary>
    /// Xor, then a multiplication that may overflow and wrap. The factor is odd, so two different
    /// values mixed into the same sum give different results. Mixing 0 into 0 stays 0, so a purse
    /// with nothing in it has the digest 0.
    /// </summary>
    private static long Mix(long sum, long value) => unchecked((sum ^ value) * 1_099_511_628_211);

    private static long DigestPurse(Account account)
    {
        var amounts = account.Get<WalletState>().Amounts;
        var sum = 0L;
        // Goes through the kinds in the fixed order of s_money and not through the dictionary, so
        // neither the order of its entries nor the lack of one that would be 0 changes the digest.
        foreach (var type in s_money)
            sum = Mix(sum, amounts.GetValueOrDefault(type));
        return sum;
    }

    private static string? FindMoney(Account account)
    {
        var amounts = account.Get<WalletState>().Amounts;
        foreach (var type in s_money)
        {
            if (ZorthResources.Get(type) != amounts.GetValueOrDefault(type))
                return $"the player sees {ZorthResources.Get(type)} {type}, and has {amounts.GetValueOrDefault(type)}";
        }
        return null;
    }

    private static long DigestHold(Account account)
    {
        var cargo = account.Get<InventoryState>();
        var sum = Mix(cargo.Slots, cargo.ActiveShip);
        foreach (var thing in cargo.Items)
        {
            sum = Mix(Mix(Mix(sum, thing.Id), thing.Type), thing.Xp);
            // Puts two numbers into one value: a stack of 5 with a power score of 3 gives 3 ×
            // 1,048,576 + 5 = 3,145,733. They stay apart as long as a stack is below 1,048,576.
            sum = Mix(Mix(Mix(sum, thing.Context), thing.Index), thing.Stack + ((long)thing.PowerScore << 20));
            foreach (var perk in thing.Perks)
                sum = Mix(sum, perk);
        }
        return sum;
    }

    private static string? FindThing(Account account)
    {
        var (cargo, inventory) = (account.Get<InventoryState>(), InventoryController.Instance!);
        foreach (var thing in cargo.Items)
        {
            if (!inventory.Items.TryGetValue(thing.Id, out var shown))
                return $"{NameOf(thing.Type)} is aboard, and the player doesn't see it";
            if (!IsSame(thing, shown))
                return $"the player sees {Describe(shown)}, and has {Describe(thing.ToItem()!)}";
        }
        // The loop has found each held thing on the client, so a greater count there means a thing
        // that the account lacks, and First has one to name.
        if (inventory.Items.Count > cargo.Items.Count)
            return $"the player sees {NameOf(inventory.Items.Values.First(shown => cargo.Find(shown.TemporaryID) == null).TypeID)}, which isn't there";
        return inventory.ActiveShip != cargo.ActiveShip ? $"ship {inventory.ActiveShip} is shown, and ship {cargo.ActiveShip} sails"
            : inventory.Size != cargo.Slots ? $"there are {inventory.Size} places to see, and {cargo.Slots} to use" : null;
    }

    private static bool IsSame(StoredItem thing, InventoryItemBase shown)
    {
        if (shown.TypeID != thing.Type || shown.Context != thing.Context || shown.Index != thing.Index)
            return false;
        return shown switch
        {
            InventoryItem item => item.TotalXP == thing.Xp && item.Perks.SequenceEqual(thing.Perks),
            InventoryShip ship => ship.Level == thing.Xp + 1,
            InventoryPiece piece => piece.StackSize == thing.Stack,
            _ => true,
        };
    }

    private static string NameOf(uint type) => BaseItemRow.GetRow<BaseItemRow>(type)?.IDText ?? $"thing {type}";

    private static string Describe(InventoryItemBase thing) => $"{thing.BaseData.IDText} at {thing.Context}/{thing.Index}" + thing switch
    {
        InventoryItem item => $" with {item.TotalXP} XP and perks {string.Join(',', item.Perks)}",
        InventoryShip ship => $" of level {ship.Level}",
        InventoryPiece piece => $" ×{piece.StackSize}",
        _ => "",
    };

    private static long DigestCaptain(Account account)
    {
        var profile = account.Get<Practice.ProfileState>();
        return Mix(Mix(Mix(profile.Xp, profile.Infamy ?? 0), profile.Badge), profile.PremiumUntil?.Ticks ?? 0);
    }

    private static string? FindRank(Account account)
    {
        var profile = account.Get<Practice.ProfileState>();
        // A missing end date compares as false and so counts as no premium. Premium can also run
        // out by the clock alone, with no change to the digest.
        var hasPremium = profile.PremiumUntil > GameTime.UtcNow;
        if (Client.Accounts.Account.Current.IsPremium() != hasPremium)
            return hasPremium ? "the player has premium and doesn't see it" : "premium is over and still there";
        var (seen, truth) = ((Captain.Level, Captain.XP, Captain.EffectiveInfamy), (CaptainCurve.CaptainLevel(profile.Xp), profile.Xp, profile.Infamy ?? 0));
        return seen == truth ? null : $"the player sees level, XP and infamy {seen}, in truth they are {truth}";
    }

    private static long DigestCrew(Account account)
    {
        var roster = account.Get<CrewState>();
        var sum = Mix(roster.Training ?? 0, roster.TrainingEnds.Ticks);
        foreach (var (id, level) in roster.Levels)
            sum = Mix(Mix(sum, id), level);
        return sum;
    }

    private static string? FindOfficer(Account account)
    {
        var roster = account.Get<CrewState>();
        foreach (var (id, member) in CrewController.Crew ?? [])
        {
            // An officer whom the roster doesn't list counts as level 0, so the client may show
            // her untrained without a fault.
            if (member.level != roster.Levels.GetValueOrDefault(id))
                return $"the player sees {CrewRow.Get(id).IDText} at level {member.level}, in truth it is {roster.Levels.GetValueOrDefault(id)}";
        }
        // Two nulls are equal here, so nobody learning at either end is agreement.
        return CrewController.CurrentlyTraining()?.id == roster.Training ? null
            : $"the player sees officer {CrewController.CurrentlyTraining()?.id} learn, in truth it is {roster.Training}";
    }

    private static long DigestQuests(Account account)
    {
        var sum = 0L;
        foreach (var quest in account.Get<QuestsState>().Quests)
        {
            sum = Mix(Mix(Mix(sum, quest.Id), quest.Type), quest.IsClaimed ? 1 : 0);
            foreach (var count in quest.Progress)
                sum = Mix(sum, count);
        }
        return sum;
    }

    private static string? FindQuest(Account account)
    {
        var held = account.Get<QuestsState>().Quests;
        foreach (var quest in held)
        {
            // Guild quests are left out here and in the search for surplus ones below, since they
            // aren't looked for in this account's list. A claimed quest must still be found on the
            // board, but its step and progress are no longer compared.
            if (QuestsController.All.FirstOrDefault(other => other.quest_id == quest.Id && QuestComparer.CategoryOf(other) != QuestCategory.Category.GUILD_QUEST) is not { } shown)
                return $"{QuestRules.RowOf(quest.Type).Name} isn't on the board";
            if (!quest.IsClaimed && (shown.step_index != quest.Step || !shown.progress.SequenceEqual(quest.Progress)))
                return $"{QuestRules.RowOf(quest.Type).Name} stands at {string.Join(',', shown.progress)}, in truth at {string.Join(',', quest.Progress)}";
        }
        var others = QuestsController.All.Where(shown => QuestComparer.CategoryOf(shown) != QuestCategory.Category.GUILD_QUEST && !held.Exists(quest => quest.Id == shown.quest_id));
        return others.FirstOrDefault() is { } gone ? $"{QuestRules.RowOf(gone.quest_type_id).Name} hangs on the board and is no quest any more" : null;
    }
}
