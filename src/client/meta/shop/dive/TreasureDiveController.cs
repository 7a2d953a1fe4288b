using Zorth.Client.Accounts;
using Zorth.Client.Net;
using Zorth.Proto;
using Zorth.Rules.Tables;

namespace Zorth.Client.Meta.Shops;

/// <summary>Keeps the state of the treasure dive as the server last sent it, and the rewards found so far. Sends the player's choices.</summary>
public sealed class TreasureDiveController : SingletonBehaviour<TreasureDiveController>
{
    /// <summary>An item or resource that was found, with its amount.</summary>
    public sealed class Find(Reward reward)
    {
        public uint Item { get; } = reward.item_idSpecified ? reward.item_id : 0;

        public Data.ResourceType.Type Resource { get; } = reward.resource?.type ?? default;

        public int Amount { get; set; }

        public bool IsLike(Reward other) => other.item_idSpecified ? Item == other.item_id : Item == 0 && other.resource?.type == Resource;
    }

    /// <summary>The data that is kept for a session.</summary>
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

    /// <summary>Null while the dive isn't unlocked.</summary>
    public static TOFState? TOFState => My.State;

    /// <summary>All that was found in this dive.</summary>
    public static IReadOnlyList<Find> Catch => My.Catch;

    /// <summary>Returns the server's last result, but only once; then null until the next one.</summary>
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
        // An old result is out of date: the server sends the state on each arrival in the harbour.
        My.Result = null;
    }

    private static void OnResult(TOFResult result)
    {
        My.Result = result;
        if (result is { claimed: false, success: true } && Opened >= 0 && Opened < result.all_rewards.Count)
            Add(result.all_rewards[Opened]);
        else if (result is { claimed: false, success: false })
            PredictMine();
        OnTOFResult.Invoke(result);
    }

    /// <summary>The index of the chest that was opened last; -1 for none in this dive.</summary>
    public static int Opened => My.Opened;

    private static void OnState(TOFState state)
    {
        if (My.State?.tof_id != state.tof_id)
            My.Catch.Clear();
        My.State = state;
        if (state.last_slotSpecified)
            My.Opened = (int)state.last_slot;
        // All that was found so far, sent when the player returns to the dive.
        if (state.restored_rewards.Count > 0)
        {
            My.Catch.Clear();
            foreach (var reward in state.restored_rewards)
                Add(reward);
        }
        OnTOFState.Invoke(state);
    }

    /// <summary>Whether a chest's content is a mine: that is an empty reward.</summary>
    public static bool IsMine(Reward reward) => !reward.item_idSpecified && reward.resource == null;

    public static int AmountOf(Reward reward) => reward.item_idSpecified ? 1 : (int)(reward.resource?.amount ?? 0);

    /// <summary>Adds a reward to what was found, together with others of the same kind.</summary>
    private static void Add(Reward reward)
    {
        if (IsMine(reward))
            return;
        var found = My.Catch.Find(found => found.IsLike(reward));
        if (found == null)
            My.Catch.Add(found = new Find(reward));
        found.Amount += AmountOf(reward);
    }

    /// <summary>Changes the state as the server will do after a mine.</summary>
    private static void PredictMine()
    {
        if (My.State is not { failed: false } state)
            return;
        state.slot_count--;
        state.failed = true;
        state.last_slot = (uint)Math.Max(Opened, 0);
    }

    /// <summary>Makes a message for the player's next choice.</summary>
    private static TOFPull NewMessage() => new() { tof_id = My.State?.tof_id ?? 0 };

    public static void Open(int chest)
    {
        My.Opened = chest;
        var message = NewMessage();
        (message.slot_index, message.for_vip) = ((uint)chest, My.State?.for_vip == true);
        RealtimeConnection.Send(message);
    }

    public static void Claim()
    {
        var message = NewMessage();
        message.claim_rewards = true;
        RealtimeConnection.Send(message);
    }

    public static void GiveUp()
    {
        var message = NewMessage();
        message.use_revive = false;
        RealtimeConnection.Send(message);
    }

    /// <summary>The price of going on after a mine, or of another dive.</summary>
    public static Price Price => My.State?.retry_price is { } price ? new Price(price.type, price.amount) : new Price(Data.ResourceType.Type.HC, 0);

    /// <summary>Pays to go on after a mine, or for another dive.</summary>
    /// <param name="sent">Called when the player has paid, before the request is sent.</param>
    public static void PayAndDive(Action sent) => ZorthResources.Spend(() =>
    {
        sent();
        var message = NewMessage();
        message.use_revive = true;
        RealtimeConnection.Send(message);
    }, null, Price);

    /// <summary>Goes on after a mine because the player has watched a video.</summary>
    public static void DiveForVideo()
    {
        var message = NewMessage();
        message.is_ad_view = true;
        RealtimeConnection.Send(message);
    }
}
