using Zorth.Client.Accounts;
using Zorth.Client.Battle.Sim;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Proto;

namespace Zorth.Client.Social.Guilds;

/// <summary>Lists who has contributed how much to a quest board. The player's own row always stays visible.</summary>
public sealed class BoardContributorsList : Behaviour
{
    [Bound] private RecyclingScroll m_list = null!;
    [Bound] private PinnedRow m_own = null!;
    [Bound] private SceneObject m_loadingSpinner = null!;
    private GuildQuestBoard? m_board;

    protected override void OnCreate() => m_list.OnPopulate += (row, index) => row.Require<QuestContributorEntry>().Prepare(m_board!.top_trophies[index], index);

    protected override void OnEnable() => this.Listen(QuestsController.OnBoardContributorsChanged, board =>
    {
        if (board.level != m_board?.level || board.epoch != m_board.epoch)
            return;
        m_loadingSpinner.Active = false;
        Show(board, false);
    });

    /// <summary>Shows the list as far as it is known, and asks the server for the latest.</summary>
    public void Prepare(GuildQuestBoard board)
    {
        m_loadingSpinner.Active = true;
        Show(board, true);
        QuestsController.RequestBoardContributors(board.level, board.epoch);
    }

    private void Show(GuildQuestBoard board, bool fromTop)
    {
        m_board = board;
        var best = board.top_trophies;
        best.Sort((a, b) => (b.trophies, b.user_id).CompareTo((a.trophies, a.user_id)));
        // With the same number of trophies they share a rank.
        for (var i = 0; i < best.Count; i++)
            best[i].rank = i > 0 && best[i].trophies == best[i - 1].trophies ? best[i - 1].rank : (uint)i;
        m_list.Prepare(best.Count, fromTop);
        m_list.ForceUpdate(true);
        m_own.Index = best.FindIndex(line => line.user_id == PlayedMap.PlayerID);
        if (m_own.Index >= 0)
            m_own.Row<QuestContributorEntry>().Prepare(best[m_own.Index], m_own.Index);
    }
}
