using Zorth.Proto;
using Zorth.Rules.Items;
using Zorth.Rules.Tables;
using Achievement = Zorth.Proto.Achievement;
using Trigger = Zorth.Data.QuestTrigger.Trigger;

namespace Zorth.Practice;

/// <summary>Counts the player's progress in achievements, announces each new tier and gives its reward once.</summary>
[HubOrder(HubStep.Achievements)]
public sealed class Achievements : Feature
{
    /// <summary>True while progress is counted without sending it to the client.</summary>
    private bool m_isSilent;

    private AchievementState State => Account.Get<AchievementState>();

    /// <summary>The highest infamy that the player has reached. Maps that it has unlocked stay unlocked when infamy falls.</summary>
    public uint BestInfamy
    {
        get
        {
            var career = Account.Get<CareerState>();
            return career.BestInfamy = Math.Max(career.BestInfamy, Account.Get<ProfileState>().Infamy ?? 0);
        }
    }

    protected internal override void Start()
    {
        On<ClaimAchievementReward>(Claim);
        On<CheckAchievement>(message =>
        {
            UpdateTotals();
            Send(new AchievementProgress { achievement_id = message.achievement_id, progress = State.Progress.GetValueOrDefault(message.achievement_id) });
        });
    }

    protected internal override void EnterHub()
    {
        // The first time, tiers that the player has reached long ago aren't announced.
        m_isSilent = !State.Progress.ContainsKey(AchievementRow.BestInfamy);
        if (m_isSilent)
        {
            State.Progress[AchievementRow.BestInfamy] = 0;
            UpdateTotals();
        }
        m_isSilent = false;
        SendAll();
        // What has been reached since the last visit is announced.
        UpdateTotals();
    }

    protected internal override void Refresh() => UpdateTotals();

    private void SendAll()
    {
        var message = new AchievementData();
        foreach (var id in StaticData.Achievements.Select(row => row.ID).Distinct())
            message.achievements.Add(new Achievement { id = id, level = TierOf(id), rewards_claimed = State.Claimed.GetValueOrDefault(id), progress = State.Progress.GetValueOrDefault(id) });
        Send(message);
    }

    /// <summary>Returns the tier that the player has reached in an achievement; 0 for none.</summary>
    private uint TierOf(uint id)
    {
        var progress = State.Progress.GetValueOrDefault(id);
        return StaticData.Achievements.Where(row => row.ID == id && row.Requirement <= progress).Select(row => row.Tier).DefaultIfEmpty().Max();
    }

    /// <summary>Adds to the progress in an achievement, given by its text id.</summary>
    private void AddProgress(string name, int amount)
    {
        if (amount > 0 && IdOf(name) is { } id)
            RaiseProgress(id, State.Progress.GetValueOrDefault(id) + (ulong)amount);
    }

    /// <summary>Sets the progress in an achievement, given by its text id, unless it is higher already.</summary>
    private void RaiseProgress(string name, long value)
    {
        if (value > 0 && IdOf(name) is { } id)
            RaiseProgress(id, (ulong)value);
    }

    private static uint? IdOf(string name) => StaticData.Achievements.FirstOrDefault(row => row.IDText == name)?.ID;

    /// <summary>Sets the progress in an achievement, unless it is higher already, and announces a new tier.</summary>
    private void RaiseProgress(uint id, ulong value)
    {
        if (value <= State.Progress.GetValueOrDefault(id))
            return;
        var previousTier = TierOf(id);
        State.Progress[id] = value;
        if (m_isSilent)
            return;
        // During a battle the client takes this message for a medal. It is sent all achievements when it enters the harbour.
        if (Session.IsInHarbour)
            Send(new AchievementProgress { achievement_id = id, progress = value });
        if (TierOf(id) is var tier && tier > previousTier)
            Send(new AchievementUnlocked { id = id, tier = tier });
    }

    protected internal override void OnPlayerAction(PlayerAction action)
    {
        switch (action.Trigger)
        {
            case Trigger.BATTLE: AddProgress("BATTLES", action.Amount); break;
            case Trigger.WIN: AddProgress("WINS", action.Amount); break;
            case Trigger.DESTROY_SHIP: AddProgress("SINKER", action.Amount); break;
            case Trigger.HEAL: AddProgress("MENDER", action.Amount); break;
            case Trigger.LEVEL_UP_ITEM: AddProgress("UPGRADER", action.Amount); break;
            case Trigger.FUSE_ITEM: AddProgress("EVOLVER", action.Amount); break;
            case Trigger.LEVEL_CREW: AddProgress("CREW", action.Amount); break;
            case Trigger.COMPLETE_QUEST: AddProgress("QUESTER", action.Amount); break;
            case Trigger.DAMAGE:
                AddProgress("GUNSMOKE", action.Amount);
                foreach (var group in action.Names)
                    AddProgress("WEAPON_" + group, action.Amount);
                break;
        }
        if (Session.IsInHarbour && action.Trigger is not (Trigger.EARN_CURRENCY or Trigger.SPEND_CURRENCY))
            UpdateTotals();
    }

    /// <summary>Updates the achievements that depend on what the player has, not on what the player does: level, ships, skins, rating.</summary>
    private void UpdateTotals()
    {
        var inventory = Get<PlayerInventory>().State;
        RaiseProgress(AchievementRow.BestInfamy, BestInfamy);
        RaiseProgress("CAPTAIN_LEVEL", CaptainCurve.CaptainLevel(Account.Get<ProfileState>().Xp));
        RaiseProgress("COLLECTOR", inventory.Items.Where(item => BaseItemRow.GetRow<BaseItemRow>(item.Type) is ShipRow).DistinctBy(item => item.Type).Count());
        RaiseProgress("PAINTER", inventory.ItemsIn(InventoryItemBase.Skins).Count);
    }

    protected internal override void OnBattleFought(Match match, Fighter me)
    {
        foreach (var (medal, count) in match.Medals.Of(me))
        {
            // A medal counts for its own achievement, and for one that has it as its highlight.
            foreach (var id in StaticData.Achievements.Where(row => row.ID == medal || row.Highlight == medal).Select(row => row.ID).Distinct().ToList())
                RaiseProgress(id, State.Progress.GetValueOrDefault(id) + count);
            if (medal == IdOf("FLAG_RUNNER"))
                AddProgress("STANDARD", (int)count);
        }
        AddProgress("RINGMASTER", (int)me.CapturePoints);
        UpdateStreaks(match.IsWonBy(me), me.LaterBattles);
        RaiseProgress("RECORD_DAMAGE", me.DamageDone);
        RaiseProgress("RECORD_SINKINGS", me.Kills);
        RaiseProgress("RECORD_HEAL", me.HealingDone);
        RaiseProgress("RECORD_RANGE", (long)match.Medals.FarthestHitOf(me));
        RaiseProgress("RECORD_STREAK", State.Streak);
    }

    /// <summary>Updates the number of victories and of defeats in a row.</summary>
    /// <param name="laterBattles">Number of battles that began after this one and were counted before it, since it went on without the player.</param>
    private void UpdateStreaks(bool hasWon, int laterBattles)
    {
        // The battle belongs before the later ones: it lengthens the streak of its own kind only if that includes all of them, and ends the other there.
        var (sameStreak, otherStreak) = hasWon ? ((int)State.Streak, State.Defeats) : (State.Defeats, (int)State.Streak);
        (sameStreak, otherStreak) = (sameStreak >= laterBattles ? sameStreak + 1 : sameStreak, Math.Min(otherStreak, laterBattles));
        (State.Streak, State.Defeats) = hasWon ? ((uint)sameStreak, otherStreak) : ((uint)otherStreak, sameStreak);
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
