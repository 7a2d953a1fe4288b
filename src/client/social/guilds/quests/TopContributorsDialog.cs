/*
 * Hands a quest board to a BoardContributorsList whenever the dialog is enabled; Create stores
 * that board, and without it the list would get the empty default.
 */
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Proto;

namespace Zorth.Client.Social.Guilds;

/// <summary>Lists who has contributed how much to a quest board.</summary>
public sealed class TopContributorsDialog : MembersDialog
{
    [Bound] private BoardContributorsList m_contributors = null!;
    private GuildQuestBoard m_board = new();

    public static TopContributorsDialog Create(GuildQuestBoard board)
    {
        var dialog = GetInstance<TopContributorsDialog>(DialogAssets.Require(nameof(TopContributorsDialog)));
        dialog.m_board = board;
        return dialog;
    }

    protected override void OnEnable() => m_contributors.Prepare(m_board);
}
