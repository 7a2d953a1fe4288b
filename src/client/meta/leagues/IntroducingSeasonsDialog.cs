/*
 * Fills a dialog about seasons with the player's own league tier and the top prize of the active
 * season. Create does this only if the tier is known; without one, the dialog is returned with its
 * texts and prizes unprepared.
 */
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Rules.Tables;

namespace Zorth.Client.Meta.Leagues;

/// <summary>Explains what seasons are. Shown once.</summary>
public sealed class IntroducingSeasonsDialog : Dialog
{
    [Bound] private LeagueIcon m_leagueIcon = null!;
    [Bound] private TextLocalizer m_title = null!;
    [Bound] private TextLocalizer m_text = null!;
    [Bound] private TextLocalizer m_topPrize = null!;
    [Bound] private PrizeList m_prize = null!;

    public static IntroducingSeasonsDialog Create()
    {
        var dialog = GetInstance<IntroducingSeasonsDialog>(DialogAssets.Require(nameof(IntroducingSeasonsDialog)));
        // A known tier must come with a controller and an active season, since both are read here
        // without a check.
        if (SeasonController.OwnTier is { } tier)
            dialog.Prepare(tier, SeasonController.Instance!.ActiveSeason!.season_id);
        return dialog;
    }

    private void Prepare(LeagueTierRow tier, uint season)
    {
        m_leagueIcon.Prepare(tier, showGlow: true);
        m_title.SetArguments(new LocalizedText(tier.Name));
        m_text.SetArguments(StaticData.GetConfigInt("SEASON_REWARDS_RANKED_REQUIREMENT"));
        m_topPrize.SetArguments(new LocalizedText(tier.Name));
        m_prize.ShowTop(tier, season);
    }

    public void OkClicked() => Close();
}
