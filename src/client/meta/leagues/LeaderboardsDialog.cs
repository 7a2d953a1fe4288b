/*
 * Chooses what the leaderboards show each time the dialog is enabled: the flag of the player's
 * country, and the league's button and page only while the player has a tier in a season.
 */
using Zorth.Client.Accounts;
using Zorth.Client.Ui;
using Zorth.Engine;

namespace Zorth.Client.Meta.Leagues;

/// <summary>The leaderboards: of the player's league, the world, the country, friends and guilds.</summary>
public sealed class LeaderboardsDialog : Dialog
{
    [Bound] private Image m_flag = null!;
    [Bound] private SceneObject m_leagueTabButton = null!;
    [Bound] private SceneObject m_leagueTabContents = null!;
    [Bound] private SceneObject m_globalTabContents = null!;
    [Bound] private SceneObject m_league = null!;

    public static LeaderboardsDialog Create() => GetInstance<LeaderboardsDialog>(DialogAssets.Require(nameof(LeaderboardsDialog)));

    [Door("leaderboards")]
    private static void Open() => Create().Show();

    protected override void OnEnable()
    {
        m_flag.Sprite = Flags.Load(Captain.Country, true);
        var hasSeason = SeasonController.OwnTier != null;
        m_leagueTabButton.Active = m_league.Active = hasSeason;
        // Keeps the page that was open, except the league's when there is no season; with no page
        // open yet, the league's comes first and the global one stands in for it.
        if (CurrentTab == null || CurrentTab.Object == m_leagueTabContents && !hasSeason)
            (hasSeason ? m_leagueTabContents : m_globalTabContents).Active = true;
    }
}
