/*
 * Fills the dialog in two stages. Create runs Prepare, which sets the season's texts, the prize
 * and the ladder of league cards; OnEnable then adds the current infamy and builds the pillars
 * from the cards' colours. While the dialog is open, OnLateUpdate keeps each pillar behind the
 * card with the same index, so both lists must stay in the same order. Seen records a season that
 * was news, and OnDisable hides the pillars.
 */
using Zorth.Client.Accounts;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Tables;

namespace Zorth.Client.Meta.Leagues;

/// <summary>Shows the current season: its leagues, the time left, and the reward for the best player of the league.</summary>
public sealed class NewSeasonDialog : Dialog
{
    private const string NewSeason = "MT_NEW_SEASON";
    private const string CurrentSeason = "MT_CURRENT_SEASON";
    private const string OtherLeagueToday = "MI_OTHER_LEAGUE_TODAY";

    [Bound] private TextLocalizer m_title = null!;
    [Bound] private LeagueIcon m_leagueIcon = null!;
    [Bound] private Label m_leagueName = null!;
    [Bound] private TextLocalizer m_leagueDescription = null!;
    [Bound] private Label m_infamy = null!;
    [Bound] private TextLocalizer m_topPrize = null!;
    [Bound] private PrizeList m_prize = null!;
    [Bound] private SceneObject m_bonusGroup = null!;
    [Bound] private TextLocalizer m_bonus = null!;
    [Bound] private CountdownTimer m_countdown = null!;
    [Bound] private SceneObject m_back = null!;
    [Bound] private SceneObject m_next = null!;
    [Bound] private SceneObject m_table = null!;
    [Bound] private SceneObject m_ladder = null!;
    [Bound] private SceneObject m_ladderLeague = null!;
    private readonly List<LadderLeague> m_leagueIcons = [];
    private LeaguePillars? m_pillars;
    /// <summary>
    /// Zero until Prepare has run; OnEnable does nothing before that.
    /// </summary>
    private int m_seasonId;
    private bool m_isNews;

    public static NewSeasonDialog Create(ActiveSeason season)
    {
        var dialog = GetInstance<NewSeasonDialog>(DialogAssets.Require(nameof(NewSeasonDialog)));
        dialog.Prepare(season);
        return dialog;
    }

    private void Prepare(ActiveSeason season)
    {
        m_seasonId = (int)season.season_id;
        // Decided once here, because Seen raises the stored id, after which IsNews would say no
        // for the same season.
        m_isNews = SeasonController.IsNews(season);
        var isSeen = !m_isNews;
        var tier = SeasonController.TierOf(season.league_tier) ?? StaticData.LeagueTiers.MinBy(row => row.MinInfamy)!;
        // The league of the top bar changes with each battle, and battles pay its bonus.
        var today = LeagueTierRow.ForInfamy(Captain.EffectiveInfamy) ?? tier;
        SetupLadder(tier);
        (m_back.Active, m_table.Active, m_next.Active) = (isSeen, isSeen, !isSeen);
        m_title.Object.Rect.MoveToInset(RectEdge.Left, isSeen ? 176 : 48);
        m_leagueIcon.Prepare(tier);
        m_title.TextID = isSeen ? CurrentSeason : NewSeason;
        m_leagueName.SetText(() => SeasonController.NameOf(tier));
        m_topPrize.SetArguments(new LocalizedText(() => SeasonController.NameOf(tier)));
        if (today == tier)
            m_leagueDescription.SetTextAndArguments(tier.Description);
        else
            m_leagueDescription.SetTextAndArguments(OtherLeagueToday, new LocalizedText(() => SeasonController.NameOf(today)));
        m_countdown.TargetFrame = season.end_time;
        m_bonusGroup.Active = today.BattleRewardMultiplier != null;
        // Rounds, since a cast alone cuts off: a multiplier of 1.15 gives about 14.999998 as a
        // float, which must show as 15.
        if (today.BattleRewardMultiplier is { } multiplier)
            m_bonus.SetArguments((int)MathF.Round((multiplier - 1) * 100), "60%");
        m_prize.ShowTop(tier, season.season_id);
        // The pillars can be shown only in the harbour. Then the dialog doesn't dim it.
        m_pillars = HubView.ActiveView == null ? Scenes.FindOne<LeaguePillars>(true) : null;
        Modal = m_pillars == null;
    }

    /// <summary>Creates a card for each league, from the lowest to the highest.</summary>
    private void SetupLadder(LeagueTierRow own)
    {
        // Removes the cards of an earlier call, or the ladder would show them beside the new ones.
        foreach (var league in m_leagueIcons)
            league.Object.Destroy();
        m_leagueIcons.Clear();
        // Grouping keeps the order by infamy, so the first tier in each group is the league's
        // lowest, on which the limit below relies.
        var leagues = StaticData.LeagueTiers.OrderBy(tier => tier.MinInfamy).GroupBy(tier => tier.LeagueNumber).OrderBy(group => group.Key).Select(group => group.ToList()).ToList();
        for (var i = 0; i < leagues.Count; i++)
        {
            var league = m_ladderLeague.Copy(m_ladder);
            league.Active = true;
            var row = league.Require<LadderLeague>();
            // A league ends one point below the start of the next: if that starts at 1000, this
            // one ends at 999. The last has no upper limit, for which uint.MaxValue stands.
            row.Prepare(leagues[i], i + 1 < leagues.Count ? leagues[i + 1][0].MinInfamy - 1 : uint.MaxValue);
            row.EnableHilight(own.LeagueNumber, own.TierNumber);
            m_leagueIcons.Add(row);
        }
    }

    protected override void OnEnable()
    {
        if (m_seasonId == 0)
            return;
        m_infamy.Text = StringUtils.FormatInfamy(Captain.EffectiveInfamy);
        SeasonController.AskForBattles();
        if (!m_pillars.IsAlive())
            return;
        // The pillars are built at each opening and not in Prepare, because LeaguePillars destroys
        // them when it is disabled.
        m_pillars.Object.Active = true;
        m_pillars.Show(m_leagueIcons.Select(league => league.Colour));
    }

    public override void Seen()
    {
        // Who looks at one that is over may not have had their first yet, with which seasons are explained.
        if (m_isNews)
            SeasonController.SeenSeasonPopup = m_seasonId;
    }

    protected override void OnLateUpdate()
    {
        if (!m_pillars.IsAlive())
            return;
        for (var i = 0; i < m_leagueIcons.Count; i++)
        {
            var card = m_leagueIcons[i].Object;
            // The world x is used as a screen position without a camera, so the canvas must have
            // one world unit per pixel.
            float ScreenX(float x) => card.Transform.ToWorld(new System.Numerics.Vector3(x, 0, 0)).X;
            var rect = card.Rect.Rect;
            var (left, right) = (ScreenX(rect.Min.X), ScreenX(rect.Max.X));
            // Place takes the width as a share of the screen's height: a card 200 pixels wide on a
            // screen 1000 high gives 200 * 0.92 / 1000 = 0.184.
            m_pillars.Place(i, (left + right) / 2, (right - left) * 0.92f / Device.ScreenHeight);
        }
    }

    protected override void OnDisable()
    {
        if (m_pillars.IsAlive())
            m_pillars.Object.Active = false;
    }

    public void OkClicked() => Close();
}
