using Zorth.Client.Accounts;
using Zorth.Client.Net;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Tables;

namespace Zorth.Client.Social.Guilds;

/// <summary>Keeps the guild's two raffles as the server last sent them: first the one for tokens, then the bonus raffle.</summary>
public sealed class RaffleController : SingletonBehaviour<RaffleController>
{
    private sealed class State
    {
        public RaffleState? Raffle;
        /// <summary>The id of the raffle that was drawn last.</summary>
        public uint Last;
    }

    public static readonly ZorthEvent OnRaffleChanged = new();

    /// <summary>Raised with the result of a draw. By then the slot has its next prize already.</summary>
    public static readonly ZorthEvent<RaffleResult> OnRaffleResult = new();

    private static State My => Account.Current.Get<State>();

    public static RaffleState? Raffle => My.Raffle;

    /// <summary>Whether draws of the raffle cost the currency that draws of the source give.</summary>
    private static bool IsPaidBy(RaffleState.Raffle raffle, RaffleState.Raffle source) =>
        StaticData.RaffleBoards.SingleOrDefault(row => row.RaffleBoard == source.raffle_id)?.GiveCurrency is { } currency
        && StaticData.RaffleBoards.SingleOrDefault(row => row.RaffleBoard == raffle.raffle_id)?.UseCurrency == currency;

    public static RaffleBoardRow RowOf(RaffleState.Raffle raffle) => StaticData.RaffleBoards.Single(row => row.RaffleBoard == raffle.raffle_id);

    protected override void OnCreate()
    {
        base.OnCreate();
        this.Listen<RaffleState>(message =>
        {
            // The one whose draws give the other's currency comes first.
            if (message.raffles is not [var first, var second, ..])
                Log.Warning($"The guild has {message.raffles.Count} wheels and not two");
            else if (IsPaidBy(first, second))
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

    /// <summary>Asks the server for a draw.</summary>
    public static void UseRaffle(uint raffle)
    {
        My.Last = raffle;
        RealtimeConnection.Send(new UseRaffle { raffle_id = raffle });
    }
}
