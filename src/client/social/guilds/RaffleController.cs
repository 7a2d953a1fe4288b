using Zorth.Client.Accounts;
using Zorth.Client.Net;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Tables;

namespace Zorth.Client.Social.Guilds;

/// <summary>The guild's two wheels as the server last told: first the one for tokens, then the golden one.</summary>
public sealed class RaffleController : SingletonBehaviour<RaffleController>
{
    private sealed class State
    {
        public RaffleState? Raffle;
        public uint Last;
    }

    public static readonly ZorthEvent OnRaffleChanged = new();

    /// <summary>What a turn won, once the slot holds its next prize.</summary>
    public static readonly ZorthEvent<RaffleResult> OnRaffleResult = new();

    private static State My => Account.Current.Get<State>();

    public static RaffleState? Raffle => My.Raffle;

    private static bool IsFedBy(RaffleState.Raffle eater, RaffleState.Raffle feeder) =>
        StaticData.RaffleBoards.SingleOrDefault(row => row.RaffleBoard == feeder.raffle_id)?.GiveCurrency is { } currency
        && StaticData.RaffleBoards.SingleOrDefault(row => row.RaffleBoard == eater.raffle_id)?.UseCurrency == currency;

    public static RaffleBoardRow RowOf(RaffleState.Raffle raffle) => StaticData.RaffleBoards.Single(row => row.RaffleBoard == raffle.raffle_id);

    protected override void OnCreate()
    {
        base.OnCreate();
        this.Listen<RaffleState>(message =>
        {
            // The one whose turns bring the other's currency comes first.
            if (message.raffles is not [var first, var second, ..])
                Log.Warning($"The guild has {message.raffles.Count} wheels and not two");
            else if (IsFedBy(first, second))
                message.raffles.Reverse(0, 2);
            My.Raffle = message;
            OnRaffleChanged.Invoke();
        });
        this.Listen<RaffleResult>(message =>
        {
            if (My.Raffle?.raffles.Find(raffle => raffle.raffle_id == My.Last)?.slots.ElementAtOrDefault((int)Math.Min(message.slot, int.MaxValue)) is { } slot)
                (slot.bundle_id, slot.level) = (message.next_bundle_id, message.next_level);
            OnRaffleResult.Invoke(message);
        });
    }

    public static void UseRaffle(uint raffle)
    {
        My.Last = raffle;
        RealtimeConnection.Send(new UseRaffle { raffle_id = raffle });
    }
}
