using Zorth.Data;
using Zorth.Proto;
using Zorth.Rules.Tables;

namespace Zorth.Practice;

/// <summary>Runs the treasure dive, where players open chests level by level until they hit a mine. Rewards are drawn when a chest is opened, and given when they are claimed.</summary>
[HubOrder(HubStep.TreasureDives)]
public sealed class TreasureDives : Feature
{
    /// <summary>Whether the client has the state of the dives.</summary>
    private bool m_isStateSent;

    /// <summary>What the client was told of the next dive: whether to wait for it, and whether it is the extra one of premium.</summary>
    private (bool MustWait, bool IsPremiumDive) m_sent;

    private TreasureDiveState State => Account.Get<TreasureDiveState>();

    private PlayerProgress Progress => Get<PlayerInventory>().Progress;

    private bool IsPremium => Account.Get<ProfileState>().PremiumUntil > UtcNow;

    /// <summary>Whether the extra dive of premium can begin: there is one while the player waits for the next free dive.</summary>
    private bool IsPremiumDive => IsPremium && !State.IsStarted && !State.IsPaid && State.NextFree > UtcNow && State.PremiumUsedFor != State.NextFree;

    /// <summary>Whether the player must wait for the next free dive, or pay for one.</summary>
    private bool MustWait => !State.IsStarted && !State.IsPaid && State.NextFree > UtcNow && !IsPremiumDive;

    private bool IsAtBottom => State.Level > TreasureDive.LevelCount;

    protected internal override void Start() => On<TOFPull>(OnPull);

    protected internal override void EnterHub()
    {
        m_isStateSent = Progress.Level >= TreasureDive.FirstCaptainLevel;
        if (m_isStateSent)
            SendState(withRewards: true);
    }

    protected internal override void Refresh()
    {
        if (!m_isStateSent)
            EnterHub();
    }

    protected internal override void Step()
    {
        // The next free dive may be due, or premium may have begun or ended.
        if (m_isStateSent && Session.IsInHarbour && m_sent != (MustWait, IsPremiumDive))
            SendState(withRewards: false);
    }

    /// <param name="withRewards">Whether to send what was found in this dive, too.</param>
    private void SendState(bool withRewards)
    {
        m_sent = (MustWait, IsPremiumDive);
        var state = new TOFState
        {
            tof_id = State.Number,
            level = (uint)State.Level,
            slot_count = IsAtBottom ? 0 : (uint)State.Chests,
            max_level = TreasureDive.LevelCount,
            failed = State.HasHitMine,
            for_vip = IsPremiumDive,
            retry_price = new Resource { type = ResourceType.Type.HC, amount = (uint)(State.HasHitMine ? TreasureDive.RescuePrice(State.Rescues) : TreasureDive.ExtraDivePrice) },
        };
        if (MustWait)
            state.next_available = Session.FrameAt(State.NextFree);
        if (State.LastChest is { } last)
            state.last_slot = (uint)last;
        for (var level = 1; level <= TreasureDive.LevelCount; level++)
        {
            if (TreasureDive.RaritiesAt(level) is not { Length: > 0 } rarities)
                continue;
            var lootLevel = new TOFState.LootLevel { level = (uint)level };
            lootLevel.rarities.AddRange(rarities.Select(rarity => (uint)rarity));
            state.loot_levels.Add(lootLevel);
        }
        if (withRewards)
        {
            state.restored_rewards.AddRange(State.Resources.Select(found => new Reward { resource = new Resource { type = found.Key, amount = (uint)found.Value } }));
            foreach (var (item, count) in State.Items)
                state.restored_rewards.AddRange(Enumerable.Range(0, count).Select(_ => new Reward { item_id = item }));
        }
        Send(state);
    }

    private void OnPull(TOFPull message)
    {
        if (Progress.Level < TreasureDive.FirstCaptainLevel || message.tof_id != State.Number || !TryPull(message))
        {
            // The client has paid already, or waits for an answer.
            Get<Wallet>().SendBalances();
            SendState(withRewards: true);
        }
    }

    /// <summary>Does what the player has chosen. Returns false if it isn't possible now.</summary>
    private bool TryPull(TOFPull message)
    {
        if (message.claim_rewards)
            return Claim();
        if (message.slot_indexSpecified)
            return OpenChest(message.slot_index);
        if (message is { use_reviveSpecified: true, use_revive: false })
            return GiveUp();
        // What is left is a rescue for watching an advert, which isn't offered.
        if (!message.use_revive)
            return false;
        return State.HasHitMine ? BuyRescue() : BuyDive();
    }

    private static bool IsMine(Reward reward) => !reward.item_idSpecified && reward.resource == null;

    private bool OpenChest(uint chest)
    {
        if (State.HasHitMine || MustWait || IsAtBottom || chest >= State.Chests)
            return false;
        if (!State.IsStarted)
            Begin();
        var chests = TreasureDive.DrawChests(State.Level, Progress, Session.Random).Where(reward => State.Chests == TreasureDive.ChestsPerLevel || !IsMine(reward)).ToList();
        var found = chests[(int)chest];
        State.LastChest = (int)chest;
        var result = new TOFResult { tof_id = State.Number, success = !IsMine(found) };
        result.all_rewards.AddRange(chests);
        if (result.success)
        {
            if (found.item_idSpecified)
                State.Items[found.item_id] = State.Items.GetValueOrDefault(found.item_id) + 1;
            else
                State.Resources[found.resource!.type] = State.Resources.GetValueOrDefault(found.resource.type) + (int)found.resource.amount;
            (State.Level, State.Chests) = (State.Level + 1, TreasureDive.ChestsPerLevel);
        }
        else
        {
            (State.HasHitMine, State.Chests) = (true, State.Chests - 1);
        }
        Send(result);
        // After the result, not before it: the client counts the mine from the result, and would count it twice.
        SendState(withRewards: false);
        return true;
    }

    /// <summary>Begins a dive: the paid one, the extra one of premium, or the free one.</summary>
    private void Begin()
    {
        State.IsStarted = true;
        if (IsPremium && State.NextFree > UtcNow && !State.IsPaid)
            State.PremiumUsedFor = State.NextFree;
        else if (!State.IsPaid)
            State.NextFree = UtcNow + TreasureDive.FreeDiveInterval;
        State.IsPaid = false;
    }

    /// <summary>Lets the player go on after a mine, for pearls.</summary>
    private bool BuyRescue()
    {
        if (!Get<Wallet>().Pay(ResourceType.Type.HC, TreasureDive.RescuePrice(State.Rescues)))
            return false;
        State.Rescues++;
        State.HasHitMine = false;
        SendState(withRewards: false);
        return true;
    }

    /// <summary>Lets the player dive without waiting for the next free dive, for pearls.</summary>
    private bool BuyDive()
    {
        if (!MustWait || !Get<Wallet>().Pay(ResourceType.Type.HC, TreasureDive.ExtraDivePrice))
            return false;
        State.IsPaid = true;
        SendState(withRewards: false);
        return true;
    }

    /// <summary>Ends the dive after a mine; what was found is lost.</summary>
    private bool GiveUp()
    {
        if (!State.HasHitMine)
            return false;
        PrepareNextDive();
        SendState(withRewards: false);
        return true;
    }

    /// <summary>Ends the dive, and gives the player what was found.</summary>
    private bool Claim()
    {
        if (State.HasHitMine || State.Level == 1)
            return false;
        var result = new TOFResult { tof_id = State.Number, success = true, claimed = true };
        var given = Get<PlayerInventory>().Give(State.Items.SelectMany(item => Enumerable.Repeat(item.Key, item.Value)).Where(type => BaseItemRow.GetRow<BaseItemRow>(type) != null));
        result.transient_id.AddRange(given.Select(item => item.Id));
        foreach (var (type, amount) in State.Resources)
            Get<Wallet>().Add(type, amount);
        Get<Wallet>().SendBalances();
        PrepareNextDive();
        Send(result);
        SendState(withRewards: false);
        return true;
    }

    private void PrepareNextDive()
    {
        var state = State;
        (state.Number, state.IsStarted, state.Level, state.Chests, state.HasHitMine, state.LastChest, state.Rescues) = (state.Number + 1, false, 1, TreasureDive.ChestsPerLevel, false, null, 0);
        state.Items.Clear();
        state.Resources.Clear();
    }
}
