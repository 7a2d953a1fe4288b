using Zorth.Client.Accounts;
using Zorth.Client.Net;
using Zorth.Proto;
using Zorth.Rules.Tables;

namespace Zorth.Client.Meta.Shops;

/// <summary>The treasure dive as the server last told it, and what was found in it so far.</summary>
public sealed class TreasureDiveController : SingletonBehaviour<TreasureDiveController>
{
    /// <summary>So many of one thing or resource.</summary>
    public sealed class Find(Reward reward)
    {
        public uint Item { get; } = reward.item_idSpecified ? reward.item_id : 0;

        public Data.ResourceType.Type Resource { get; } = reward.resource?.type ?? default;

        public int Amount { get; set; }

        public bool IsLike(Reward other) => other.item_idSpecified ? Item == other.item_id : Item == 0 && other.resource?.type == Resource;
    }

    private sealed class Held
    {
        public TOFState? State;
        public TOFResult? Result;
        public readonly List<Find> Catch = [];
        public int Opened = -1;
    }

    public static readonly ZorthEvent<TOFState> OnTOFState = new();
    public static readonly ZorthEvent<TOFResult> OnTOFResult = new();

    private static Held My => Account.Current.Get<Held>();

    /// <summary>Null as long as the captain may not dive.</summary>
    public static TOFState? TOFState => My.State;

    public static IReadOnlyList<Find> Catch => My.Catch;

    /// <summary>The latest result that no screen has shown; taking it away hands it over.</summary>
    public static TOFResult? TakeResult()
    {
        var result = My.Result;
        My.Result = null;
        return result;
    }

    protected override void OnCreate()
    {
        base.OnCreate();
        this.Listen<TOFState>(OnState);
        this.Listen<TOFResult>(OnResult);
        // With each visit the server tells how the dive stands.
        My.Result = null;
    }

    private static void OnResult(TOFResult result)
    {
        My.Result = result;
        if (result is { claimed: false, success: true } && Opened >= 0 && Opened < result.all_rewards.Count)
            Add(result.all_rewards[Opened]);
        else if (result is { claimed: false, success: false })
            ForetellMine();
        OnTOFResult.Invoke(result);
    }

    /// <summary>The chest that was opened last; -1 for none in this dive.</summary>
    public static int Opened => My.Opened;

    private static void OnState(TOFState state)
    {
        if (My.State?.tof_id != state.tof_id)
            My.Catch.Clear();
        My.State = state;
        if (state.last_slotSpecified)
            My.Opened = (int)state.last_slot;
        // The whole catch, told when the player comes back to it.
        if (state.restored_rewards.Count > 0)
        {
            My.Catch.Clear();
            foreach (var reward in state.restored_rewards)
                Add(reward);
        }
        OnTOFState.Invoke(state);
    }

    /// <summary>A mine holds nothing.</summary>
    public static bool IsMine(Reward reward) => !reward.item_idSpecified && reward.resource == null;

    public static int AmountOf(Reward reward) => reward.item_idSpecified ? 1 : (int)(reward.resource?.amount ?? 0);

    /// <summary>Joins what is there of the same kind.</summary>
    private static void Add(Reward reward)
    {
        if (IsMine(reward))
            return;
        var found = My.Catch.Find(found => found.IsLike(reward));
        if (found == null)
            My.Catch.Add(found = new Find(reward));
        found.Amount += AmountOf(reward);
    }

    /// <summary>What the server will say next of a mine.</summary>
    private static void ForetellMine()
    {
        if (My.State is not { failed: false } state)
            return;
        state.slot_count--;
        state.failed = true;
        state.last_slot = (uint)Math.Max(Opened, 0);
    }

    private static TOFPull Move() => new() { tof_id = My.State?.tof_id ?? 0 };

    public static void Open(int chest)
    {
        My.Opened = chest;
        var move = Move();
        (move.slot_index, move.for_vip) = ((uint)chest, My.State?.for_vip == true);
        RealtimeConnection.Send(move);
    }

    public static void Claim()
    {
        var move = Move();
        move.claim_rewards = true;
        RealtimeConnection.Send(move);
    }

    public static void GiveUp()
    {
        var move = Move();
        move.use_revive = false;
        RealtimeConnection.Send(move);
    }

    public static Price Price => My.State?.retry_price is { } price ? new Price(price.type, price.amount) : new Price(Data.ResourceType.Type.HC, 0);

    /// <summary>Goes on after a mine, or dives again before its time.</summary>
    /// <param name="sent">Called when it is paid.</param>
    public static void PayAndDive(Action sent) => ZorthResources.Spend(() =>
    {
        sent();
        var move = Move();
        move.use_revive = true;
        RealtimeConnection.Send(move);
    }, null, Price);

    /// <summary>Goes on after a mine for a video.</summary>
    public static void DiveForVideo()
    {
        var move = Move();
        move.is_ad_view = true;
        RealtimeConnection.Send(move);
    }
}
