using Zorth.Proto;
using Zorth.Rules.Tables;

namespace Zorth.Practice;

/// <summary>The guild's two wheels. A card that was won comes back better; all begin anew each week.</summary>
public static class Raffle
{
    private const int HighestLevel = 3;

    /// <param name="board">A row of the raffle boards; the last of them is the golden round.</param>
    /// <param name="wins">How often each card was won this week.</param>
    public static IReadOnlyList<RaffleSlot> Cards(RaffleBoardRow board, IReadOnlyList<int> wins) =>
        [.. Enumerable.Range(0, board.Slots).Select(slot => Card(board, slot, slot < wins.Count ? wins[slot] : 0))];

    public static RaffleSlot Card(RaffleBoardRow board, int slot, int wins)
    {
        var level = board.GiveCurrency == null ? 1 : Math.Min(1 + wins, HighestLevel);
        var name = board.GiveCurrency == null ? $"RAFFLE_BONUS_{slot + 1}" : $"RAFFLE_{level}_{slot + 1}";
        return new RaffleSlot { bundle_id = StaticData.Bundles.Single(row => row.BundleID == name).ID, level = (uint)level };
    }
}
