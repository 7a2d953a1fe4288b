using Zorth.Proto;
using Zorth.Rules.Items;
using Zorth.Rules.Tables;
using Achievement = Zorth.Proto.Achievement;
using Trigger = Zorth.Data.QuestTrigger.Trigger;

namespace Zorth.Practice;

/// <summary>Counts for the achievements what really happened, tells of each new tier and pays each once.</summary>
[HubOrder(HubStep.Rest)]
public sealed class Achievements : Feature
{
    private bool m_isQuiet;

    private AchievementState State => Account.Get<AchievementState>();

    /// <summary>Grows with the rating and never falls: what it has opened stays open.</summary>
    public uint BestInfamy
    {
        get
        {
            var records = Account.Get<CareerState>();
            return records.BestInfamy = Math.Max(records.BestInfamy, Account.Get<ProfileState>().Infamy ?? 0);
        }
    }

    protected internal override void Start()
    {
        On<ClaimAchievementReward>(Claim);
        On<CheckAchievement>(message =>
        {
            CountTotals();
            Send(new AchievementProgress { achievement_id = message.achievement_id, progress = State.Progress.GetValueOrDefault(message.achievement_id) });
        });
    }

    protected internal override void EnterHub()
    {
        // What an old captain has long had is no news.
        m_isQuiet = !State.Progress.ContainsKey(AchievementRow.BestInfamy);
        if (m_isQuiet)
        {
            State.Progress[AchievementRow.BestInfamy] = 0;
            CountTotals();
        }
        m_isQuiet = false;
        SendAll();
        // What has grown meanwhile is.
        CountTotals();
    }

    protected internal override void Refresh() => CountTotals();

    private void SendAll()
    {
        var message = new AchievementData();
        foreach (var id in StaticData.Achievements.Select(row => row.ID).Distinct())
            message.achievements.Add(new Achievement { id = id, level = TierOf(id), rewards_claimed = State.Claimed.GetValueOrDefault(id), progress = State.Progress.GetValueOrDefault(id) });
        Send(message);
    }

    private uint TierOf(uint id)
    {
        var progress = State.Progress.GetValueOrDefault(id);
        return StaticData.Achievements.Where(row => row.ID == id && row.Requirement <= progress).Select(row => row.Tier).DefaultIfEmpty().Max();
    }

    private void Grow(string name, int amount)
    {
        if (amount > 0 && Find(name) is { } id)
            Raise(id, State.Progress.GetValueOrDefault(id) + (ulong)amount);
    }

    private void Raise(string name, long value)
    {
        if (value > 0 && Find(name) is { } id)
            Raise(id, (ulong)value);
    }

    private static uint? Find(string name) => StaticData.Achievements.FirstOrDefault(row => row.IDText == name)?.ID;

    private void Raise(uint id, ulong value)
    {
        if (value <= State.Progress.GetValueOrDefault(id))
            return;
        var before = TierOf(id);
        State.Progress[id] = value;
        if (m_isQuiet)
            return;
        // In a battle this message announces medals; the harbour hears everything anew.
        if (Session.IsInHarbour)
            Send(new AchievementProgress { achievement_id = id, progress = value });
        if (TierOf(id) is var tier && tier > before)
            Send(new AchievementUnlocked { id = id, tier = tier });
    }

    protected internal override void OnPlayerAction(PlayerAction action)
    {
        switch (action.Trigger)
        {
            case Trigger.BATTLE: Grow("BATTLES", action.Amount); break;
            case Trigger.WIN: Grow("WINS", action.Amount); break;
            case Trigger.DESTROY_SHIP: Grow("SINKER", action.Amount); break;
            case Trigger.HEAL: Grow("MENDER", action.Amount); break;
            case Trigger.LEVEL_UP_ITEM: Grow("UPGRADER", action.Amount); break;
            case Trigger.FUSE_ITEM: Grow("EVOLVER", action.Amount); break;
            case Trigger.LEVEL_CREW: Grow("CREW", action.Amount); break;
            case Trigger.COMPLETE_QUEST: Grow("QUESTER", action.Amount); break;
            case Trigger.DAMAGE:
                Grow("GUNSMOKE", action.Amount);
                foreach (var group in action.Names)
                    Grow("WEAPON_" + group, action.Amount);
                break;
        }
        if (Session.IsInHarbour && action.Trigger is not (Trigger.EARN_CURRENCY or Trigger.SPEND_CURRENCY))
            CountTotals();
    }

    /// <summary>What is counted as it stands.</summary>
    private void CountTotals()
    {
        var cargo = Get<PlayerInventory>().State;
        Raise(AchievementRow.BestInfamy, BestInfamy);
        Raise("CAPTAIN_LEVEL", CaptainCurve.CaptainLevel(Account.Get<ProfileState>().Xp));
        Raise("COLLECTOR", cargo.Items.Where(thing => BaseItemRow.GetRow<BaseItemRow>(thing.Type) is ShipRow).DistinctBy(thing => thing.Type).Count());
        Raise("PAINTER", cargo.In(InventoryItemBase.Skins).Count);
    }

    protected internal override void OnBattleFought(Match match, Fighter me)
    {
        foreach (var (medal, count) in match.Medals.Of(me))
        {
            // Some medals count for a heroic action too.
            foreach (var id in StaticData.Achievements.Where(row => row.ID == medal || row.Highlight == medal).Select(row => row.ID).Distinct().ToList())
                Raise(id, State.Progress.GetValueOrDefault(id) + count);
            if (medal == Find("FLAG_RUNNER"))
                Grow("STANDARD", (int)count);
        }
        Grow("RINGMASTER", (int)me.CapturePoints);
        Follow(match.IsWonBy(me), me.FoughtSince);
        Raise("RECORD_DAMAGE", me.DamageDone);
        Raise("RECORD_SINKINGS", me.Kills);
        Raise("RECORD_HEAL", me.HealingDone);
        Raise("RECORD_RANGE", (long)match.Medals.FarthestOf(me));
        Raise("RECORD_STREAK", State.Streak);
    }

    /// <summary>Counts a victory or defeat to those in a row; a battle left when sunk may end after later ones.</summary>
    private void Follow(bool hasWon, int later)
    {
        var (same, others) = hasWon ? ((int)State.Streak, State.Defeats) : (State.Defeats, (int)State.Streak);
        (same, others) = (same >= later ? same + 1 : same, Math.Min(others, later));
        (State.Streak, State.Defeats) = hasWon ? ((uint)same, others) : ((uint)others, same);
    }

    private void Claim(ClaimAchievementReward message)
    {
        var claimed = State.Claimed.GetValueOrDefault(message.id);
        if (message.tier == claimed + 1 && message.tier <= TierOf(message.id)
            && StaticData.Achievements.FirstOrDefault(row => row.ID == message.id && row.Tier == message.tier) is { Status: AchievementRow.AchievementStatus.ENABLED } row
            && StaticData.Bundles.FirstOrDefault(bundle => bundle.BundleID == row.Reward) is { } reward)
        {
            State.Claimed[message.id] = message.tier;
            Get<PlayerInventory>().Give(reward);
        }
        else
        {
            SendAll();
        }
        Get<Wallet>().SendBalances();
    }
}
