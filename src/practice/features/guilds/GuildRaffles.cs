/*
 * Draws prizes from raffle boards, where a slot's content depends on how often it was won this
 * week. All boards are sent on entering the hub, when the week has changed, and after a refused
 * draw; a successful draw sends just the won slot's next content and the balances. The counts are
 * kept in the account and reached through State, which empties them on first access in a new week.
 */
using Zorth.Proto;
using Zorth.Rules.Tables;

namespace Zorth.Practice;

/// <summary>Runs the guild's raffles: one that costs guild tokens, and a golden one for whoever has played the first often enough.</summary>
[HubOrder(HubStep.GuildRaffles)]
public sealed class GuildRaffles : Feature
{
    private int m_sentWeek;

    private GuildRaffleState State
    {
        get
        {
            var state = Account.Get<GuildRaffleState>();
            if (state.Week != GameDates.WeekOf(UtcNow))
                (state.Week, state.Wins) = (GameDates.WeekOf(UtcNow), []);
            return state;
        }
    }

    /// <summary>Returns how often each slot of a raffle was won this week; the caller may count on in the array.</summary>
    private int[] WinsOf(RaffleBoardRow board)
    {
        // A count array whose length no longer matches the board's slots is replaced by zeros, so
        // a slot index below board.Slots always fits.
        if (!State.Wins.TryGetValue(board.RaffleBoard, out var wins) || wins.Length != board.Slots)
            State.Wins[board.RaffleBoard] = wins = new int[board.Slots];
        return wins;
    }

    protected internal override void Start() => On<UseRaffle>(message => DrawPrize(message.raffle_id));

    protected internal override void EnterHub() => SendState();

    protected internal override void Refresh()
    {
        if (m_sentWeek != GameDates.WeekOf(UtcNow))
            SendState();
    }

    private void SendState()
    {
        // Set before the loop, which derives the reset time from it: the start of the following
        // week.
        m_sentWeek = GameDates.WeekOf(UtcNow);
        var message = new RaffleState();
        foreach (var board in StaticData.RaffleBoards)
        {
            var raffle = new RaffleState.Raffle { raffle_id = board.RaffleBoard, reset_time = Session.FrameAt(GameDates.StartOfWeek(m_sentWeek + 1)) };
            raffle.slots.AddRange(Raffle.MakeSlots(board, WinsOf(board)));
            message.raffles.Add(raffle);
        }
        Send(message);
    }

    private void DrawPrize(uint id)
    {
        // Pay comes last, so nothing is charged without a guild or for an unknown raffle.
        if (World.Guilds.PlayersGuild == null || StaticData.RaffleBoards.FirstOrDefault(row => row.RaffleBoard == id) is not { } board || !Get<Wallet>().Pay(board.UseCurrency, board.UsePrice))
        {
            Get<Wallet>().SendBalances();
            SendState();
            return;
        }
        var (slot, wins) = (Session.Random.Next(board.Slots), WinsOf(board));
        // The prize follows from the count before this win. With 2 earlier wins, it is made from
        // 2, and the next content from 3.
        var prize = StaticData.Bundles.Single(row => row.ID == Raffle.MakeSlot(board, slot, wins[slot]).bundle_id);
        // This counts in the stored array itself, so the win stays in the account's state.
        wins[slot]++;
        var next = Raffle.MakeSlot(board, slot, wins[slot]);
        Send(new RaffleResult { slot = (uint)slot, next_bundle_id = next.bundle_id, next_level = next.level });
        foreach (var resource in prize.Resources)
            Get<Wallet>().Add(resource.Type, resource.Value);
        foreach (var item in prize.Items)
            Get<PlayerInventory>().Give(BaseItemRow.GetRow<BaseItemRow>(item)!.ID);
        if (board.GiveCurrency is { } extra)
            Get<Wallet>().Add(extra, 1);
        Get<Wallet>().SendBalances();
    }
}
