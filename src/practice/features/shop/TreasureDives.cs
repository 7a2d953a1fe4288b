using Zorth.Data;
using Zorth.Proto;
using Zorth.Rules.Tables;

namespace Zorth.Practice;

/// <summary>The dive that the player is on, and when the next one is free; part of the account.</summary>
public sealed class DiveLog
{
    public uint Number = 1;

    /// <summary>Whether a chest was opened in this dive; else nothing has happened yet.</summary>
    public bool IsUnderWay;
    public int Level = 1;

    /// <summary>Chests that can be chosen on this level: one fewer after its mine.</summary>
    public int Chests = TreasureDive.Chests;
    public bool HasHitMine;
    public int? LastChest;
    public int Rescues;
    public Dictionary<uint, int> Things = [];
    public Dictionary<ResourceType.Type, int> Resources = [];
    public DateTimeOffset NextFree;

    /// <summary>Paid for, or a gift of premium: it can begin before the next free one.</summary>
    public bool IsPaid;

    /// <summary>The free dive whose wait premium has shortened already.</summary>
    public DateTimeOffset PremiumFor;
}

/// <summary>Keeps the treasure dive: what the chests hold is drawn when one is opened, and what was found is kept until it is claimed or lost.</summary>
[HubOrder(HubStep.Services)]
public sealed class TreasureDives : Feature
{
    private bool m_isTold, m_isWaitTold;

    private DiveLog Log => Account.Get<DiveLog>();

    private Means Means => Get<PlayerInventory>().Means;

    private bool IsPremium => Account.Get<Profile>().PremiumUntil > UtcNow;

    /// <summary>Premium dives once more while the next free dive is still to come.</summary>
    private bool IsForPremium => IsPremium && !Log.IsUnderWay && !Log.IsPaid && Log.NextFree > UtcNow && Log.PremiumFor != Log.NextFree;

    private bool MustWait => !Log.IsUnderWay && !Log.IsPaid && Log.NextFree > UtcNow && !IsForPremium;

    private bool IsAtBottom => Log.Level > TreasureDive.Levels;

    protected internal override void Start() => On<TOFPull>(Answer);

    protected internal override void EnterHub()
    {
        m_isTold = Means.Level >= TreasureDive.FirstCaptainLevel;
        if (m_isTold)
            SendState(true);
    }

    protected internal override void Turn()
    {
        if (!m_isTold)
            EnterHub();
    }

    protected internal override void Step()
    {
        if (m_isWaitTold && Session.IsInHarbour && !MustWait)
            SendState(false);
    }

    private void SendState(bool withCatch)
    {
        m_isWaitTold = MustWait;
        var state = new TOFState
        {
            tof_id = Log.Number,
            level = (uint)Log.Level,
            slot_count = IsAtBottom ? 0 : (uint)Log.Chests,
            max_level = TreasureDive.Levels,
            failed = Log.HasHitMine,
            for_vip = IsForPremium,
            retry_price = new Resource { type = ResourceType.Type.HC, amount = (uint)(Log.HasHitMine ? TreasureDive.RescuePrice(Log.Rescues) : TreasureDive.AnotherDive) },
        };
        if (MustWait)
            state.next_available = Session.FrameAt(Log.NextFree);
        if (Log.LastChest is { } last)
            state.last_slot = (uint)last;
        for (var level = 1; level <= TreasureDive.Levels; level++)
        {
            if (TreasureDive.RaritiesAt(level) is not { Length: > 0 } rarities)
                continue;
            var rich = new TOFState.LootLevel { level = (uint)level };
            rich.rarities.AddRange(rarities.Select(rarity => (uint)rarity));
            state.loot_levels.Add(rich);
        }
        if (withCatch)
        {
            state.restored_rewards.AddRange(Log.Resources.Select(found => new Reward { resource = new Resource { type = found.Key, amount = (uint)found.Value } }));
            foreach (var (thing, count) in Log.Things)
                state.restored_rewards.AddRange(Enumerable.Range(0, count).Select(_ => new Reward { item_id = thing }));
        }
        Send(state);
    }

    private void Answer(TOFPull message)
    {
        if (Means.Level < TreasureDive.FirstCaptainLevel || message.tof_id != Log.Number || !Act(message))
        {
            // The client has paid already, or waits for an answer.
            Get<Wallet>().SendBalances();
            SendState(true);
        }
    }

    /// <summary>False for what can't be done now.</summary>
    private bool Act(TOFPull message)
    {
        if (message.claim_rewards)
            return Claim();
        if (message.slot_indexSpecified)
            return Open(message.slot_index);
        if (message is { use_reviveSpecified: true, use_revive: false })
            return GiveUp();
        // Nobody shows videos here.
        if (!message.use_revive)
            return false;
        return Log.HasHitMine ? Rescue() : DiveAgain();
    }

    private static bool IsMine(Reward reward) => !reward.item_idSpecified && reward.resource == null;

    private bool Open(uint chest)
    {
        if (Log.HasHitMine || MustWait || IsAtBottom || chest >= Log.Chests)
            return false;
        if (!Log.IsUnderWay)
            Begin();
        var chests = TreasureDive.ChestsAt(Log.Level, Means, Session.Dice).Where(reward => Log.Chests == TreasureDive.Chests || !IsMine(reward)).ToList();
        var found = chests[(int)chest];
        Log.LastChest = (int)chest;
        var result = new TOFResult { tof_id = Log.Number, success = !IsMine(found) };
        result.all_rewards.AddRange(chests);
        if (result.success)
        {
            if (found.item_idSpecified)
                Log.Things[found.item_id] = Log.Things.GetValueOrDefault(found.item_id) + 1;
            else
                Log.Resources[found.resource!.type] = Log.Resources.GetValueOrDefault(found.resource.type) + (int)found.resource.amount;
            (Log.Level, Log.Chests) = (Log.Level + 1, TreasureDive.Chests);
        }
        else
        {
            (Log.HasHitMine, Log.Chests) = (true, Log.Chests - 1);
        }
        Send(result);
        // The client foretells the mine from the result: a state before it would count twice.
        SendState(false);
        return true;
    }

    private void Begin()
    {
        Log.IsUnderWay = true;
        if (IsPremium && Log.NextFree > UtcNow && !Log.IsPaid)
            Log.PremiumFor = Log.NextFree;
        else if (!Log.IsPaid)
            Log.NextFree = UtcNow + TreasureDive.Pause;
        Log.IsPaid = false;
    }

    private bool Rescue()
    {
        if (!Get<Wallet>().Pay(ResourceType.Type.HC, TreasureDive.RescuePrice(Log.Rescues)))
            return false;
        Log.Rescues++;
        Log.HasHitMine = false;
        SendState(false);
        return true;
    }

    private bool DiveAgain()
    {
        if (!MustWait || !Get<Wallet>().Pay(ResourceType.Type.HC, TreasureDive.AnotherDive))
            return false;
        Log.IsPaid = true;
        SendState(false);
        return true;
    }

    private bool GiveUp()
    {
        if (!Log.HasHitMine)
            return false;
        Surface();
        SendState(false);
        return true;
    }

    private bool Claim()
    {
        if (Log.HasHitMine || Log.Level == 1)
            return false;
        var result = new TOFResult { tof_id = Log.Number, success = true, claimed = true };
        var given = Get<PlayerInventory>().Give(Log.Things.SelectMany(thing => Enumerable.Repeat(thing.Key, thing.Value)).Where(type => BaseItemRow.GetRow<BaseItemRow>(type) != null));
        result.transient_id.AddRange(given.Select(thing => thing.Id));
        foreach (var (type, amount) in Log.Resources)
            Get<Wallet>().Add(type, amount);
        Get<Wallet>().SendBalances();
        Surface();
        Send(result);
        SendState(false);
        return true;
    }

    private void Surface()
    {
        var old = Log;
        (old.Number, old.IsUnderWay, old.Level, old.Chests, old.HasHitMine, old.LastChest, old.Rescues) = (old.Number + 1, false, 1, TreasureDive.Chests, false, null, 0);
        old.Things.Clear();
        old.Resources.Clear();
    }
}
