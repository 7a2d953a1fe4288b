/*
 * Plays the game's economy day by day without a real battle, so tests can read how levels, purse,
 * ships and guns develop. LiveADay drives it all: it takes the day's gifts, dives, trades and
 * joins events, then repeats a round of visit, fight and purchase while moving the shared clock.
 * Income passes through Add and things through Take, and both report to quests, whose rewards come
 * back the same way, so these methods call one another recursively. The dice are seeded, and every
 * draw takes from that one sequence, so a change in the order of draws changes all that follows.
 */
using Zorth.Data;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Tables;
using Type = Zorth.Data.ResourceType.Type;

namespace Zorth.Practice.Tests;

/// <summary>
/// A player who never pays, in made-up time: fights with the usual results, takes what there is and buys what helps. It asks the world for
/// all that it gets.
/// </summary>
internal sealed class MadeUpCaptain
{
    private sealed class Gun(ItemRow row)
    {
        public ItemRow Row = row;
        public int Level = 1;

        /// <summary>
        /// One scale across evolutions: level 10 of evolution 1 gives 10, and level 1 of evolution
        /// 2 gives 11.
        /// </summary>
        public int Total => (Row.Evolution - 1) * 10 + Level;
    }

    private sealed class Task(QuestDetail quest)
    {
        public QuestDetail Quest { get; } = quest;
        /// <summary>
        /// Index of the current step; it equals the number of steps once the quest is done.
        /// </summary>
        public int Step;
        public float Done;
    }

    private const int StarsForABox = 8;
    private const int MostPerDive = 10;

    /// <summary>Up to here the other hulls are brought along.</summary>
    private const int OthersLevel = 13;

    private readonly World m_world;
    private readonly MadeUpTime m_time;
    private readonly Random m_dice;
    private readonly Dictionary<Type, int> m_purse = new(new WalletState().Amounts);
    private readonly List<ShipRow> m_ships = [BaseItemRow.GetRow<ShipRow>("SHIP_SHOOTER")!];
    private readonly List<Gun> m_main;
    private readonly List<ItemRow> m_others = [], m_stored = [];
    private readonly Dictionary<uint, int> m_officers = [];
    private readonly Dictionary<string, float> m_deeds = [];
    /// <summary>
    /// Holds paid achievement tiers and, with tier 0, story quests already begun, so neither comes
    /// twice.
    /// </summary>
    private readonly HashSet<(string, int)> m_claimed = [];
    private readonly List<Task> m_daily = [], m_weekly = [], m_story = [];
    private uint m_xp;
    /// <summary>
    /// A ship that is missing here has hull level 1.
    /// </summary>
    private readonly Dictionary<ShipRow, int> m_hulls = [];
    private int m_level = 1, m_dailyDone;
    private float m_wins, m_keysSpent;
    private bool m_hasChoice, m_hasGained;
    private DateTimeOffset m_nextDaily, m_nextFreeBox, m_schoolEnds;

    public MadeUpCaptain(World world, MadeUpTime time, int seed)
    {
        (m_world, m_time, m_dice) = (world, time, new Random(seed));
        // The main guns belong to the first ship for good; what later ships bring goes to
        // m_others.
        m_main = [.. Fittings.MakeDefault(m_ships[0], 1).Items.Select(item => new Gun(item.ItemData))];
        m_nextDaily = m_nextFreeBox = Now;
    }

    private DateTimeOffset Now => m_time.GetUtcNow();

    public int Ships => m_ships.Count;

    public int Level => m_level;

    public uint Infamy { get; private set; }

    public float ItemLevel => (float)m_main.Average(gun => gun.Total);

    public float ItemRarity => (float)m_main.Average(gun => gun.Row.Rarity);

    /// <summary>All pearls that ever came in.</summary>
    public int Pearls { get; private set; }

    public int this[Type type] => m_purse.GetValueOrDefault(type);

    /// <summary>After each battle: whether something was bought, and whether something was bought or won.</summary>
    public List<(bool Bought, bool Gained)> Battles { get; } = [];

    /// <summary>Each day: whether two things for gold were in reach, but not both.</summary>
    public List<bool> Choices { get; } = [];

    /// <summary>
    /// Built anew at each use, so ships and guns are as of now. The sum is the gun levels still
    /// missing up to 10: guns at levels 4 and 7 give 6 + 3 = 9.
    /// </summary>
    private PlayerProgress Means => new(m_level, m_ships, [.. m_main.Select(gun => gun.Row), .. m_others], m_stored, m_officers, m_main.Sum(gun => 10 - gun.Level), type => this[type]);

    private void Add(Type type, int amount)
    {
        if (type == Type.HC && amount > 0)
            Pearls += amount;
        // The purse must be up to date before Count runs, because a quest finished there can pay
        // out through Add again. Spending is a negative amount; it must never take the purse below
        // zero and doesn't count as earning.
        m_purse[type] = this[type] + amount;
        Assert.True(m_purse[type] >= 0, $"{type} runs dry");
        if (amount > 0)
            Count(QuestTrigger.Trigger.EARN_CURRENCY, type.ToString(), amount);
    }

    private void Take(Reward reward)
    {
        m_hasGained = true;
        if (reward.resource is { } resource)
            Add(resource.type, (int)resource.amount);
        if (reward.item_id != 0)
            Take(reward.item_id);
    }

    /// <summary>
    /// Boxes may hold boxes, so this calls itself until only items are left. An ID that is neither
    /// a box nor an item adds nothing.
    /// </summary>
    private void Take(uint thing)
    {
        m_hasGained = true;
        if (BaseItemRow.GetRow<ItemBoxRow>(thing) is { } box)
        {
            Count(QuestTrigger.Trigger.OPEN_ITEM, box.IDText, 1);
            var loot = ChestContents.Draw(m_world.Tables, box.ContentDescription, Means, m_dice);
            loot.Resources.ForEach(resource => Add(resource.Type, resource.Value));
            loot.ItemIds.ForEach(Take);
        }
        else if (BaseItemRow.GetRow<ItemRow>(thing) is { } item)
            Fit(item);
    }

    private void TakeBundle(string name)
    {
        m_hasGained = true;
        var bundle = StaticData.Bundles.Single(row => row.BundleID == name);
        bundle.Resources.ForEach(resource => Add(resource.Type, resource.Value));
        foreach (var item in bundle.Items)
            Take(BaseItemRow.GetRow<BaseItemRow>(item)!.ID);
    }

    /// <summary>A better one goes aboard, the old one, or this one, is scrapped.</summary>
    private void Fit(ItemRow item)
    {
        var spare = item;
        // Only a gun of the same family and lower rarity gives way, and only below a total of 16,
        // so evolution 2 at level 6 stays aboard. The newcomer starts at level 1, and the tuple
        // reads the old row before it is overwritten.
        if (m_main.Find(gun => RandomLoot.FamilyOf(gun.Row) == RandomLoot.FamilyOf(item) && gun.Row.Rarity < item.Rarity && gun.Total < 16) is { } gun)
            (spare, gun.Row, gun.Level) = (gun.Row, item, 1);
        else if (m_others.FindIndex(other => RandomLoot.FamilyOf(other) == RandomLoot.FamilyOf(item) && other.Rarity < item.Rarity) is >= 0 and var place)
            (spare, m_others[place]) = (m_others[place], item);
        Count(QuestTrigger.Trigger.SCRAP_ITEM, null, 1);
        // Exactly one item is scrapped per call: the replaced one, or the new one if it found no
        // place. Its rarity picks the box table that says what comes back.
        foreach (var line in m_world.Tables.Boxes[$"SCRAP_R{spare.Rarity}_E1_L1"])
            Add(Enum.Parse<Type>(line.Icon!), int.Parse(line.Count!, System.Globalization.CultureInfo.InvariantCulture));
    }

    public void LiveADay(int battles)
    {
        var week = GameDates.WeekOf(Now);
        // New weekly quests come on the first day of the week; unfinished ones are dropped then.
        // An empty list is refilled on any day, so finishing them all early brings another set.
        if (GameDates.StartOfWeek(week) == GameDates.StartOfDay(GameDates.DayOf(Now)) || m_weekly.Count == 0)
        {
            m_weekly.Clear();
            m_weekly.AddRange(m_world.Quests.Weekly(week, m_level).Select(quest => new Task(quest)));
        }
        if (m_level >= 4)
        {
            Take(LoginCalendar.ForDay(GameDates.DayOf(Now), m_level));
            if (Now.DayOfWeek == DayOfWeek.Sunday)
                Take(LoginCalendar.ForWeek(week));
        }
        if (m_level >= TreasureDive.FirstCaptainLevel)
            Dive();
        Trade();
        JoinIn(battles);
        m_time.Advance(TimeSpan.FromHours(7));
        for (var i = 0; i < battles; i++)
        {
            m_hasGained = false;
            Visit();
            Fight();
            // Must be asked before Buy, which spends the gold in question.
            m_hasChoice |= HasChoice;
            // Buy runs before the flag is read, so a reward that a purchase earns through a quest
            // or a deed still counts for this battle.
            Battles.Add((Buy(), m_hasGained));
            m_time.Advance(TimeSpan.FromMinutes(10));
        }
        Choices.Add(m_hasChoice);
        m_hasChoice = false;
        // Together with the 7 hours above and 10 minutes per battle this makes exactly 24 hours:
        // 12 battles take 2 hours and leave 15. The sum has room for at most 102 battles.
        m_time.Advance(TimeSpan.FromHours(17) - TimeSpan.FromMinutes(10 * battles));
        // The clock already stands on the next day here, so the prize comes when the season
        // differs from that of a day earlier.
        if (GameDates.SeasonAt(Now) is { } season && season.Number != GameDates.SeasonAt(Now.AddDays(-1))?.Number && m_level >= 5)
        {
            // The upper bound is exclusive: places run from 10 to 128, and exactly one reward row
            // of the tier must cover the place.
            var place = m_dice.Next(10, 129);
            TakeBundle(StaticData.LeagueRewards.Single(row => row.LeagueTier == Leagues.TierOf(Infamy).TierID && row.MinRank <= place && row.MaxRank >= place).RewardBundle!);
        }
    }

    private void Fight()
    {
        // A helped beginner wins more; then it goes by the rivals' officers and the own ones.
        var isRanked = m_level >= 5;
        // After ten battles, 40 officer levels in all against an opponent crew level of 5 give
        // 0.52 + 0.03 - 0.11 = 0.44. Below captain level 5 nothing is taken off for rivals.
        var odds = Battles.Count < 10 ? 0.7f : 0.52f + 0.006f * (m_officers.Values.Sum() / 8f) - (isRanked ? 0.022f * Leagues.OpponentCrewLevel(Infamy) : 0);
        var won = m_dice.NextSingle() < odds;
        m_wins += won ? 1 : 0;
        var wages = won ? BattleReward.Victory : BattleReward.Defeat;
        // Worked out before Infamy changes, so the battle pays by the tier it was fought in.
        // Growth applies to gold and sugar only, not to pearls or experience.
        var growth = LevelScaling.FactorAt(m_level) * (isRanked ? Leagues.TierOf(Infamy).BattleRewardMultiplier ?? 1 : 1);
        if (isRanked)
            Infamy = Leagues.InfamyAfterBattle(Infamy, won);
        Add(Type.SC_ITEM, (int)(wages.Gold * growth));
        Add(Type.SC_CREW, (int)(wages.Sugar * growth));
        Add(Type.HC, wages.Pearls);
        Add(Type.VICTORY_TOKEN, Math.Min((won ? 2 : 1) + (m_dice.NextSingle() < 0.1f ? 1 : 0), 3));
        Learn(wages.Xp);
        // A copy, since a finished quest leaves its list during the loop. Of the story quests only
        // the first makes progress.
        foreach (var task in m_daily.Concat(m_weekly).Concat(m_story.Take(1)).ToArray())
        {
            // Earned currency is left out because Add has already counted it, and it would count
            // twice.
            if (AimOf(task) is { } aim && aim.Trigger != QuestTrigger.Trigger.EARN_CURRENCY)
                Advance(task, AverageBattle.PerBattle(aim, m_level));
        }
        // Apart from battles and wins these are fixed averages, so a deed of 0.1 reaches 1 after
        // about ten battles.
        foreach (var (deed, amount) in ((string, float)[])[("BATTLES", 1), ("WINS", won ? 1 : 0), ("SINKER", AverageBattle.Sinkings), ("GUNSMOKE", 3600), ("MENDER", 700), ("RINGMASTER", 4),
            ("FIRST_HIT", 0.1f), ("DOUBLE", 0.15f), ("TRIPLE", 0.04f), ("DOCTOR", 0.1f), ("HAIRS_BREADTH", 0.1f), ("RESCUER", 0.1f), ("HERO_UNTOUCHED", 0.03f),
            ("AVENGER", 0.1f), ("LONG_SHOT", 0.05f), ("LAST_AFLOAT", 0.03f), ("RING_HOLDER", 0.1f), ("UNTOUCHED", 0.02f), ("WEAPON_DECK_GUN", 1600), ("WEAPON_SWIVEL_GUN", 900)])
            Deed(deed, amount);
        // Deed adds up, so the difference is passed to make the total equal the present Infamy. It
        // may be negative, but tiers already paid stay paid.
        Deed("INFAMY", Infamy - m_deeds.GetValueOrDefault("INFAMY"));
        // The best battle so far grows with the number of battles.
        var best = MathF.Log2(1 + Battles.Count);
        foreach (var (record, value) in ((string, float)[])[("RECORD_DAMAGE", 1500 * best), ("RECORD_SINKINGS", 0.6f * best), ("RECORD_HEAL", 600 * best), ("RECORD_RANGE", 4 * best),
            ("RECORD_STREAK", best)])
            Deed(record, Math.Max(0, value - m_deeds.GetValueOrDefault(record)));
    }

    private void Learn(uint xp)
    {
        m_xp += xp;
        // Experience is never used up, so it is held against the sum of all requirements up to the
        // next level and must exceed it. With requirements of 0, 100 and 150, level 3 needs 251.
        // The loop allows several levels at once.
        while (m_level < 30 && m_xp > StaticData.Captain.Where(row => row.LevelID <= m_level + 1).Sum(row => row.XPReq))
        {
            TakeBundle($"CAPTAIN_LEVEL_{++m_level}");
            Deed("CAPTAIN_LEVEL", m_level - m_deeds.GetValueOrDefault("CAPTAIN_LEVEL"));
        }
    }

    private void Count(QuestTrigger.Trigger trigger, string? what, float amount)
    {
        // Rewards can finish or remove other quests during the loop, hence the copy. An aim
        // without a condition value accepts anything with the right trigger.
        foreach (var task in m_daily.Concat(m_weekly).Concat(m_story.Take(1)).ToArray())
        {
            if (AimOf(task) is { } aim && aim.Trigger == trigger && (aim.ConditionValue == null || aim.ConditionValue == what))
                Advance(task, amount);
        }
    }

    /// <summary>Null once the quest is done, which may happen while others are counted.</summary>
    private QuestObjectiveDetail? AimOf(Task task) => task.Step < task.Quest.Steps.Count ? m_world.Tables.ObjectivesOf(task.Quest, task.Step)[0] : null;

    private void Advance(Task task, float amount)
    {
        task.Done += amount;
        if (AimOf(task) is not { } aim || task.Done < aim.Count)
            return;
        // What goes beyond the aim is lost: 9 of 10 plus 3 starts the next step at 0, not at 2.
        task.Done = 0;
        if (++task.Step < task.Quest.Steps.Count)
            return;
        // The quest leaves its list before its rewards are taken, since those can lead back here.
        // One that is in no list any more, such as a weekly quest since replaced, pays nothing.
        var isDaily = m_daily.Remove(task);
        if (!isDaily && !m_weekly.Remove(task) && !m_story.Remove(task))
            return;
        foreach (var reward in QuestCatalogue.RewardsOf(task.Quest, m_level))
            Take(reward);
        Deed("QUESTER", 1);
        if (isDaily && ++m_dailyDone > 0)
            Count(QuestTrigger.Trigger.COMPLETE_DAILY_QUEST, null, 1);
    }

    private void Deed(string name, float amount)
    {
        var now = m_deeds[name] = m_deeds.GetValueOrDefault(name) + amount;
        // The claim comes last in the condition, so a tier is marked only once it is reached.
        // ToArray finishes all the marking before the first bundle, which may call Deed again.
        foreach (var row in StaticData.Achievements.Where(row => row.IDText == name && now >= row.Requirement && m_claimed.Add((name, (int)row.Tier))).ToArray())
            TakeBundle(row.Reward!);
    }

    /// <summary>Looks after quests and chests between battles.</summary>
    private void Visit()
    {
        while (m_level >= 3 && m_nextDaily <= Now)
        {
            // With room left the timer moves on by one interval, so a long absence is made up for
            // by several draws. With a full list it restarts from now, which ends the loop and
            // saves up nothing.
            m_nextDaily = m_daily.Count < QuestCatalogue.MaxDaily ? m_nextDaily + QuestCatalogue.DailyInterval : Now + QuestCatalogue.DailyInterval;
            if (m_daily.Count < QuestCatalogue.MaxDaily && m_world.Quests.DrawDaily(Means, [.. m_daily.Select(task => task.Quest.ID)], m_dice) is { } quest)
                m_daily.Add(new Task(quest));
        }
        // One story quest runs at a time. The claim is made inside the search, after the level
        // test, so only the quest that is picked gets marked.
        if (m_story.Count == 0 && m_world.Quests.OfCategory(QuestCategory.Category.QUEST).FirstOrDefault(quest => m_level >= quest.MinLevel && m_claimed.Add((quest.TextID, 0))) is { } next)
            m_story.Add(new Task(next));
        if (m_level >= 2 && Now >= m_nextFreeBox)
        {
            // The wait counts from the moment of opening, so free boxes don't pile up.
            m_nextFreeBox = Now.AddSeconds(m_world.Tables.Gachas.Single(row => row.BoxID == "BOX_COMMON").Wait);
            Take(BaseItemRow.GetRow<ItemBoxRow>("BOX_COMMON")!.ID);
        }
        if (m_level >= 4 && this[Type.VICTORY_TOKEN] >= StarsForABox)
        {
            Add(Type.VICTORY_TOKEN, -StarsForABox);
            Take(BaseItemRow.GetRow<ItemBoxRow>("BOX_BATTLE")!.ID);
        }
    }

    private void Dive()
    {
        var catches = new List<Reward>();
        var rescued = false;
        for (var level = 1; level <= MostPerDive; level++)
        {
            var chests = TreasureDive.DrawChests(level, Means, m_dice).ToList();
            var pick = chests[m_dice.Next(chests.Count)];
            // A chest without resource and item is the mine. The first one is swapped for another
            // chest of the same draw; a second ends the dive and loses the whole catch.
            if (pick.resource == null && pick.item_id == 0)
            {
                // The mine is gone after the free rescue.
                if (rescued)
                    return;
                rescued = true;
                pick = chests.First(chest => chest != pick);
            }
            catches.Add(pick);
            // A diver who has used up the rescue goes home with the catch of level 5 instead of
            // risking it further.
            if (level == 5 && rescued)
                break;
        }
        // Nothing is taken before the end, so all draws of a dive see the same means.
        catches.ForEach(Take);
    }

    /// <summary>The day's gift, pieces for pearls, and plain materials for finer ones.</summary>
    private void Trade()
    {
        if (m_level < 4)
            return;
        var load = Market.DrawOffers(Means, true, m_dice);
        Assert.Equal(10, load.Count);
        foreach (var cell in (int[])[0, 1, 2, 6])
        {
            var good = load[cell];
            // Cell 6 is bought only if the next ship to collect is open at this level; with no
            // such ship the 99 rules it out. A price of zero always passes.
            if (m_level < good.FromLevel || this[good.Price.Type] < good.Price.Value || cell == 6 && (RandomLoot.FindNextShipToCollect(Means)?.CaptainRequirement ?? 99) > m_level)
                continue;
            Add(good.Price.Type, -good.Price.Value);
            Take(good.Item);
        }
        // Asking for 300 but paying 150 keeps at least 150 pearls in reserve.
        if (this[Type.HC] >= 300 && RandomLoot.FindNextShipToCollect(Means) == null)
        {
            Add(Type.HC, -150);
            Take(BaseItemRow.GetRow<ItemBoxRow>("BOX_RARE")!.ID);
        }
    }

    /// <summary>The weekend's event, and the guild's wheel once a week.</summary>
    private void JoinIn(int battles)
    {
        var weekend = WeekendEvent.OfWeek(Now);
        // Battles stand for tickets here, and the division rounds down: 5 tickets bring 7 keys.
        if (weekend.IsOpenAt(Now) && m_level >= WeekendEvent.FirstCaptainLevel)
            Add(Type.EVENT_TOKEN, weekend.Mode == null ? 6 : Math.Min(battles, WeekendEvent.MaxTickets) * 3 / 2);
        // Goes through the prizes from the last to the first, buying each at most once a day and
        // none below 15 keys. Keys not spent stay in the purse.
        foreach (var (keys, item) in WeekendEvent.Prizes.Reverse())
        {
            if (keys < 15 || this[Type.EVENT_TOKEN] < keys)
                continue;
            Add(Type.EVENT_TOKEN, -keys);
            Take(BaseItemRow.GetRow<ItemBoxRow>(item)!.ID);
            if ((m_keysSpent += keys) < WeekendEvent.GreatPrizeKeys)
                continue;
            // Only the threshold is taken off, so keys spent beyond it count towards the next
            // great prize.
            m_keysSpent -= WeekendEvent.GreatPrizeKeys;
            Take(BaseItemRow.GetRow<ItemBoxRow>(WeekendEvent.GreatPrize)!.ID);
        }
        if (m_level < 7 || Now.DayOfWeek != DayOfWeek.Sunday)
            return;
        var guild = m_world.Guilds.All.First(guild => guild.Members.Count is >= 12 and <= 16);
        Add(Type.SC_GUILD, (int)new GuildWeek(m_world, guild, Now).OpenedBoards.Sum(board => board.Where(task => task.IsDone).Sum(task => task.Quest.RewardAmount ?? 0)));
        var wheel = StaticData.RaffleBoards.First(board => board.GiveCurrency != null);
        var wins = new int[wheel.Slots];
        while (this[wheel.UseCurrency] >= wheel.UsePrice)
        {
            Add(wheel.UseCurrency, -wheel.UsePrice);
            var slot = m_dice.Next(wheel.Slots);
            // MakeSlot gets the number of earlier wins in this slot, 0 and then 1, and the count
            // starts afresh with each weekly visit. Currency won on the way extends the loop.
            TakeBundle(StaticData.Bundles.Single(row => row.ID == Raffle.MakeSlot(wheel, slot, wins[slot]++).bundle_id).BundleID);
        }
    }

    /// <summary>Ships first, then officers, then whatever makes the main ship better; true if anything was bought.</summary>
    private bool Buy()
    {
        var bought = false;
        foreach (var ship in StaticData.Ships.Where(ship => ship.InShipyard && ship.CaptainRequirement <= m_level && !m_ships.Contains(ship)).OrderBy(ship => ship.CaptainRequirement).ToArray())
        {
            // A ship that is too dear is passed over, and later ones still get their chance.
            if (!Pay(new Price(ship.BuyCurrency, ship.BuyPrice)))
                continue;
            m_ships.Add(ship);
            m_others.AddRange(Fittings.MakeDefault(ship, 1).Items.Select(item => item.ItemData));
            // The first ship was never counted, so the second counts for both and the total equals
            // the fleet.
            Deed("COLLECTOR", m_ships.Count == 2 ? 2 : 1);
            bought = true;
        }
        // One training at a time. The candidates are the levels directly above what each officer
        // has, with 0 for one not yet hired. Only the one with the lowest price is tried; if it
        // can't be paid, nobody trains.
        if (Now >= m_schoolEnds
            && StaticData.CrewLevels.Where(row => StaticData.Crew.Any(officer => officer.IDText == row.IDText && !officer.Obsolete
                && m_officers.GetValueOrDefault(officer.ID) + 1 == row.Level) && row.CaptainRequirement <= m_level)
            .MinBy(row => row.Price) is { } tutorial && Pay(new Price(tutorial.Currency, tutorial.Price)))
        {
            var officer = StaticData.Crew.First(officer => officer.IDText == tutorial.IDText).ID;
            // The new level counts at once; the training time only holds back the next lesson.
            m_officers[officer] = m_officers.GetValueOrDefault(officer) + 1;
            m_schoolEnds = Now.AddSeconds(tutorial.TrainingTime);
            Count(QuestTrigger.Trigger.START_TRAINING_CREW_LEVEL, null, 1);
            Learn((uint)tutorial.XP);
            Deed("CREW", 1);
            bought = true;
        }
        // Who saves for a ship makes small things better only.
        var dearest = NextShip is { } wanted ? wanted.BuyPrice / 8 : int.MaxValue;
        // The list is rebuilt on each pass, because every improvement changes what comes next and
        // what it costs. When nothing fits, the default tuple has no Do and the loop ends.
        while (NextWork.FirstOrDefault(work => Affords(work.Prices) && GoldOf(work.Prices) <= dearest) is { Do: { } work } next)
        {
            next.Prices.ForEach(price => Pay(price));
            work();
            bought = true;
        }
        return bought;
    }

    private bool Affords(List<Price> prices) => prices.TrueForAll(price => this[price.Type] >= price.Value);

    private bool Pay(Price price)
    {
        if (this[price.Type] < price.Value)
            return false;
        Add(price.Type, -price.Value);
        return true;
    }

    private static int GoldOf(List<Price> prices) => prices.Find(price => price.Type == Type.SC_ITEM).Value;

    /// <summary>The ship for gold that is open and missing.</summary>
    private ShipRow? NextShip =>
        StaticData.Ships.Where(ship => ship.InShipyard && ship.BuyCurrency == Type.SC_ITEM && ship.CaptainRequirement <= m_level && !m_ships.Contains(ship)).MinBy(ship => ship.BuyPrice);

    /// <summary>What could be made better on the main ship, the cheapest first.</summary>
    private IEnumerable<(List<Price> Prices, Action Do)> NextWork
    {
        get
        {
            var all = new List<(List<Price> Prices, Action Do)>();
            foreach (var gun in m_main)
            {
                // No further level cost means the gun is at its top level, so evolution is offered
                // instead, if there is one; it puts the gun back to level 1.
                if (LevelCostRow.GetLevelCost(gun.Row.LevelCostID, gun.Level) is { } cost)
                    all.Add((cost.Prices, () => { gun.Level++; Deed("UPGRADER", 1); Count(QuestTrigger.Trigger.LEVEL_UP_ITEM, null, 1); }));
                else if (StaticData.Evolution.FirstOrDefault(row => row.SourceID == gun.Row.IDText) is { } stage)
                    all.Add((stage.Prices, () => { (gun.Row, gun.Level) = (BaseItemRow.GetRow<ItemRow>(stage.TargetID)!, 1); Deed("EVOLVER", 1); Count(QuestTrigger.Trigger.FUSE_ITEM, null, 1); }));
            }
            foreach (var ship in m_ships)
            {
                var (levels, level) = (ShipLevelRow.GetLevelsForShip(ship.IDText), m_hulls.GetValueOrDefault(ship, 1));
                // The list counts from zero, so levels[level] is the next level and levels[level -
                // 1] the present one, which holds the upgrade's price. At level 1 the captain's
                // level comes from entry 1 and the cost from entry 0. Other ships stop at 13.
                if (level < (ship == m_ships[0] ? levels.Count : OthersLevel) && levels[level].MinCaptainLevel <= m_level)
                    all.Add(([new Price(levels[level - 1].UpgradeCurrency, (int)levels[level - 1].UpgradeCost)], () => m_hulls[ship] = level + 1));
            }
            return all.OrderBy(work => GoldOf(work.Prices));
        }
    }

    private bool HasChoice
    {
        get
        {
            var gold = this[Type.SC_ITEM];
            var prices = NextWork.Where(work => Affords(work.Prices)).Select(work => GoldOf(work.Prices))
                .Concat(StaticData.Ships.Where(ship => ship.InShipyard && ship.BuyCurrency == Type.SC_ITEM && ship.CaptainRequirement <= m_level && !m_ships.Contains(ship)
                && ship.BuyPrice <= gold).Select(ship => (int)ship.BuyPrice)).ToList();
            // Each price is affordable alone, so the two dearest decide: with 100 gold, 70 and 50
            // make a choice, 40 and 30 don't.
            return prices.Count > 1 && prices.OrderDescending().Take(2).Sum() > gold;
        }
    }
}
