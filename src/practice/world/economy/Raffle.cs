using Zorth.Proto;
using Zorth.Rules.Tables;

namespace Zorth.Practice;

/// <summary>Lists the prizes of the guild raffle. A prize that was won is replaced by a better one, until the week ends.</summary>
public static class Raffle
{
    private const int HighestLevel = 3;

    /// <summary>Makes the messages of all slots of a board, each with its present prize.</summary>
    /// <param name="board">A row of the raffle boards; the last of them is the bonus round.</param>
    /// <param name="wins">How often each slot's prize was won this week.</param>
    public static IReadOnlyList<RaffleSlot> MakeSlots(RaffleBoardRow board, IReadOnlyList<int> wins) =>
        [.. Enumerable.Range(0, board.Slots).Select(slot => MakeSlot(board, slot, slot < wins.Count ? wins[slot] : 0))];

    /// <summary>Makes the message of one slot with its present prize.</summary>
    public static RaffleSlot MakeSlot(RaffleBoardRow board, int slot, int wins)
    {
        var level = board.GiveCurrency == null ? 1 : Math.Min(1 + wins, HighestLevel);
        var name = board.GiveCurrency == null ? $"RAFFLE_BONUS_{slot + 1}" : $"RAFFLE_{level}_{slot + 1}";
        return new RaffleSlot { bundle_id = StaticData.Bundles.Single(row => row.BundleID == name).ID, level = (uint)level };
    }
}
