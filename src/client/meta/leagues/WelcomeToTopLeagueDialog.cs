/*
 * Fills the dialog from the league tier with the highest MinInfamy and the id of the active
 * season. Create fetches the instance and runs Prepare on it before handing it over; showing it is
 * left to the caller.
 */
using Zorth.Client.Accounts;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Rules.Tables;

namespace Zorth.Client.Meta.Leagues;

/// <summary>Welcomes a player who starts a season in the top league, with the reward for the best player and the infamy that remains after the season.</summary>
public sealed class WelcomeToTopLeagueDialog : Dialog
{
    [Bound] private LeagueIcon m_leagueIcon = null!;
    [Bound] private TextLocalizer m_title = null!;
    [Bound] private TextLocalizer m_text = null!;
    [Bound] private TextLocalizer m_topPrize = null!;
    [Bound] private TextLocalizer m_infamyReset = null!;
    [Bound] private Label m_infamy = null!;
    [Bound] private PrizeList m_prize = null!;

    public static WelcomeToTopLeagueDialog Create()
    {
        var dialog = GetInstance<WelcomeToTopLeagueDialog>(DialogAssets.Require(nameof(WelcomeToTopLeagueDialog)));
        // Prepare needs a season id for the prize list. With no active season the dialog is still
        // returned, but nothing is filled in.
        if (SeasonController.Instance?.ActiveSeason is { } season)
            dialog.Prepare(StaticData.LeagueTiers.MaxBy(tier => tier.MinInfamy)!, season.season_id);
        return dialog;
    }

    private void Prepare(LeagueTierRow top, uint season)
    {
        var name = new LocalizedText(top.Name);
        m_leagueIcon.Prepare(top, showGlow: true);
        m_title.SetArguments(name);
        m_topPrize.SetArguments(name);
        m_infamyReset.SetArguments(name);
        m_text.SetArguments(PlayerName.Name);
        // The figure shown is the tier's lower bound, the same value by which Create picked the
        // tier.
        m_infamy.Text = StringUtils.FormatInfamy(top.MinInfamy);
        m_prize.ShowTop(top, season);
    }

    public void OkClicked() => Close();
}
