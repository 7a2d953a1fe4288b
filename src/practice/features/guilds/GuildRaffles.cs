using Zorth.Proto;
using Zorth.Rules.Tables;

namespace Zorth.Practice;

/// <summary>The guild's raffle: one wheel for tokens, and a golden one for whoever has turned the first often enough.</summary>
public sealed class GuildRaffles : Feature
{
    private int m_toldWeek;

    private GuildRaffleState Book
    {
        get
        {
            var book = Account.Get<GuildRaffleState>();
            if (book.Week != GameDates.WeekOf(UtcNow))
                (book.Week, book.Wins) = (GameDates.WeekOf(UtcNow), []);
            return book;
        }
    }

    private int[] WinsOf(RaffleBoardRow board)
    {
        if (!Book.Wins.TryGetValue(board.RaffleBoard, out var wins) || wins.Length != board.Slots)
            Book.Wins[board.RaffleBoard] = wins = new int[board.Slots];
        return wins;
    }

    protected internal override void Start() => On<UseRaffle>(message => Turn(message.raffle_id));

    protected internal override void EnterHub() => SendState();

    protected internal override void Refresh()
    {
        if (m_toldWeek != GameDates.WeekOf(UtcNow))
            SendState();
    }

    private void SendState()
    {
        m_toldWeek = GameDates.WeekOf(UtcNow);
        var message = new RaffleState();
        foreach (var board in StaticData.RaffleBoards)
        {
            var told = new RaffleState.Raffle { raffle_id = board.RaffleBoard, reset_time = Session.FrameAt(GameDates.StartOfWeek(m_toldWeek + 1)) };
            told.slots.AddRange(Raffle.Cards(board, WinsOf(board)));
            message.raffles.Add(told);
        }
        Send(message);
    }

    private void Turn(uint id)
    {
        if (World.Guilds.PlayersGuild == null || StaticData.RaffleBoards.FirstOrDefault(row => row.RaffleBoard == id) is not { } board || !Get<Wallet>().Pay(board.UseCurrency, board.UsePrice))
        {
            Get<Wallet>().SendBalances();
            SendState();
            return;
        }
        var (slot, wins) = (Session.Random.Next(board.Slots), WinsOf(board));
        var prize = StaticData.Bundles.Single(row => row.ID == Raffle.Card(board, slot, wins[slot]).bundle_id);
        wins[slot]++;
        var next = Raffle.Card(board, slot, wins[slot]);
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
