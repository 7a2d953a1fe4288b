/*
 * Fills the result tables from one of two sources: the ArenaResult of the battle just over, or the
 * BattleInfo of a past one. Both Prepare overloads choose the team or free-for-all layout, sort
 * the players, copy a template row for each one shown, and then call ShowHead, which has to come
 * after the rows because it searches them for columns. Timestamp, tag and outcome are set last,
 * and the first two can also be updated later from outside. Teams are list indexes in an
 * ArenaResult, whereas in a BattleInfo they are numbers, with a winning team of 0 meaning a tie.
 */
using System.Globalization;
using Zorth.Client.Accounts;
using Zorth.Client.Battle.Combat;
using Zorth.Client.Battle.Sim;
using Zorth.Client.Ui;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Match;
using Zorth.Rules.Tables;
using Location = Zorth.Data.ArenaRules.Reward.DisplayLocation;
using Match = Zorth.Data.MatchType.Type;
using Mode = Zorth.Rules.Match.ArenaRulesExtensions.GameMode;

namespace Zorth.Client.Meta.Results;

/// <summary>The results of a battle as tables: outcome, score, map, and a row for each player.</summary>
public sealed class ArenaTeamResults : Behaviour
{
    private const uint ShipSelectFlag = 4;

    [Bound] private Label m_result = null!;
    [Bound] private TextLocalizer m_outcome = null!;
    [Bound] private TextLocalizer m_gameMode = null!;
    [Bound] private TextLocalizer m_mapName = null!;
    [Bound] private Label m_tag = null!;
    [Bound] private Label m_date = null!;
    [Bound] private SceneObject m_friendlyPlayers = null!;
    [Bound] private SceneObject m_unfriendlyPlayers = null!;
    [Bound] private SceneObject m_ffaPlayers = null!;
    [Bound] private List<SceneObject> m_ffaObjects = [];
    [Bound] private List<SceneObject> m_teamObjects = [];
    [Bound] private List<ResultColumns> m_columns = [];
    [Bound] private SceneObject m_friendlyRow = null!;
    [Bound] private SceneObject m_enemyRow = null!;
    [Bound] private SceneObject m_friendlyRowFFA = null!;
    [Bound] private SceneObject m_enemyRowFFA = null!;

    /// <summary>The battle's tag without the "#".</summary>
    public string TagRaw { get; private set; } = "";

    /// <summary>
    /// Found only while preparing an ArenaResult, from user IDs above LastPerson. Once true, it
    /// stays true.
    /// </summary>
    public bool HasBots { get; private set; }

    /// <summary>The score as text.</summary>
    public string ScoreText => m_result.Text;

    public string? OutcomeID => m_outcome.TextID;

    public string DateText => m_date.Text;

    /// <summary>
    /// Null and an empty tag are treated alike: the label is hidden, so no lone "#" appears. "AB12"
    /// is shown as "#AB12" but kept in TagRaw without the sign.
    /// </summary>
    public void SetTag(string? tag)
    {
        TagRaw = tag ?? "";
        m_tag.Text = TagRaw.Length == 0 ? "" : "#" + TagRaw;
        m_tag.Object.Active = TagRaw.Length > 0;
    }

    /// <summary>Shows when the battle was. The time is a UTC file time.</summary>
    public void SetTimestamp(long? timestamp) => m_date.Text = timestamp is { } ticks ? StringUtils.FormatDateTime(GameTime.ToLocal(DateTime.FromFileTimeUtc(ticks)).DateTime) : "";

    /// <summary>How much of the main reward, usually stars, a player got.</summary>
    public static int GetTopReward(ArenaResult.Player player, ArenaRules? rules)
    {
        // The order of the rules decides, not that of the player's rewards. If the rules list A
        // and then B for the top bar and the player has only 5 of B, the result is 5. An entry
        // with amount 0 still counts as found.
        foreach (var type in rules.Rewards().Where(r => r.display_location == Location.TOP_BAR))
        {
            if (player.rewards.Find(r => r.resource_id == type.resource) is { } reward)
                return (int)reward.amount;
        }
        // Reached if the rules name no top bar reward or the player has none of them.
        return (int)player.tokens;
    }

    public void ActivateTeamInfoParent(Match matchType)
    {
        foreach (var part in m_ffaObjects)
            part.Active = matchType == Match.FFA;
        foreach (var part in m_teamObjects)
            part.Active = matchType != Match.FFA;
    }

    /// <summary>
    /// Chooses template and parent by the same two flags, so a row always lands in the table it was
    /// designed for. The copy is activated explicitly and so shows even if its template is
    /// inactive.
    /// </summary>
    private ResultPlayerStats AddRow(bool isFFA, bool isOwn)
    {
        var template = isFFA ? isOwn ? m_friendlyRowFFA : m_enemyRowFFA : isOwn ? m_friendlyRow : m_enemyRow;
        var row = template.Copy(isFFA ? m_ffaPlayers : isOwn ? m_friendlyPlayers : m_unfriendlyPlayers);
        row.Active = true;
        return row.Require<ResultPlayerStats>();
    }

    /// <summary>Shows the battle just over.</summary>
    public void Prepare(ArenaResult result)
    {
        var rules = PlayedMap.ArenaRules;
        var matchType = rules.MatchType();
        ActivateTeamInfoParent(matchType);
        // Overwrites the outcome in the caller's object, so later readers of the same result see
        // this value too.
        result.result = ArenaController.OutcomeOf(result);
        var items = ArenaController.Instance?.ArenaItemInfo;
        for (var team = 0; team < result.teams.Count; team++)
        {
            var isOwn = team == PlayedMap.PlayerTeam;
            // Sorted by main reward, with damage plus healing breaking ties. The index in this
            // list is the place passed to the row.
            var players = result.teams[team].players.OrderByDescending(p => GetTopReward(p, rules)).ThenByDescending(p => p.damage_done + p.healing_done).ToList();
            HasBots |= players.Exists(p => p.user_id > ResultPlayerStats.LastPerson);
            // For a free-for-all the loop adds no rows, but the bots above have still been
            // counted. The rows follow below in one ranking across teams.
            for (var i = 0; i < players.Count && matchType != Match.FFA; i++)
                AddRow(false, isOwn).Init(players[i], isOwn, i, players.Count, items?.GetValueOrDefault(players[i].user_id), null, rules);
        }
        if (matchType == Match.FFA)
        {
            var ranked = FreeForAll.Rank(result.teams.SelectMany(team => team.players), rules);
            for (var i = 0; i < ranked.Count; i++)
            {
                // Without two sides, a row counts as own by its user ID instead of by team.
                var isOwn = ranked[i].user_id == PlayedMap.PreferredPlayerToObserve;
                AddRow(true, isOwn).Init(ranked[i], isOwn, i, ranked.Count, items?.GetValueOrDefault(ranked[i].user_id), null, rules);
            }
        }
        var (own, other) = ScoresOf(result, rules);
        ShowHead(matchType, rules, own, other, PlayedMap.MapData?.Name);
        SetTimestamp(ArenaController.Instance?.Timestamp);
        SetTag(ArenaController.Instance?.BattleTag);
        ShowOutcome(result.result);
    }

    /// <summary>A team's score, which depends on the game mode; null if it has none.</summary>
    public static uint? ScoreOf(ArenaResult.Team team, ArenaRules? rules) =>
        rules.GuessGameMode() == Mode.POINT_CONTROL ? team.capture_points : team.scoreSpecified ? team.score : null;

    /// <summary>The scores of both teams. For spectators the first one is that of the team shown as their own.</summary>
    public static (uint Own, uint Other) ScoresOf(ArenaResult result, ArenaRules? rules)
    {
        // A team index beyond the list and a team without a score both give 0, so a result with a
        // single team still yields a pair such as 3 and 0.
        uint Of(uint team) => result.teams.ElementAtOrDefault((int)team) is { } side ? ScoreOf(side, rules) ?? 0 : 0;
        return (Of(PlayedMap.PlayerTeam), Of(PlayedMap.EnemyTeam));
    }

    private void ShowHead(Match matchType, ArenaRules? rules, uint own, uint other, string? map)
    {
        var rows = GetAllInChildren<ResultPlayerStats>();
        // One row with a change of infamy is enough to give the column to all rows and headings.
        // They must agree, or the cells would no longer line up.
        var hasInfamy = rows.Exists(row => row.HasInfamyChange);
        foreach (var columns in rows.Select(row => row.Columns).Concat(m_columns))
            columns.Prepare(rules, hasInfamy);
        // A free-for-all has no pair of team scores, so the text stays empty.
        m_result.Text = matchType == Match.FFA ? "" : string.Create(CultureInfo.InvariantCulture, $"{own}-{other}");
        m_mapName.TextID = map;
        m_gameMode.TextID = matchType switch
        {
            Match.RANKED => "MT_RANKED",
            Match.CUSTOM => "MT_CUSTOM",
            Match.EVENT => rules.GetGameModeName(),
            Match.CASUAL => "MT_CASUAL",
            Match.FFA => "MT_FFA",
            _ => m_gameMode.TextID,
        };
    }

    /// <summary>
    /// Any value other than victory or tie is shown as a loss.
    /// </summary>
    private void ShowOutcome(ArenaResult.Result result) => m_outcome.TextID = result switch
    {
        ArenaResult.Result.VICTORY => "MT_COMBAT_RESULT_VICTORY",
        ArenaResult.Result.TIE => "MT_COMBAT_RESULT_TIE",
        _ => "MT_COMBAT_RESULT_LOSS",
    };

    /// <summary>Shows a past battle.</summary>
    public void Prepare(BattleInfo info, uint? rulesFlags)
    {
        var rules = ArenaRulesExtensions.CreateFromBattleInfo(info);
        // Tests one bit: flags of 6 contain 4 and give true, flags of 3 don't. Missing flags count
        // as 0.
        rules.ship_select = ((rulesFlags ?? 0) & ShipSelectFlag) != 0;
        // Only where the ring decides do the teams have its points. Older logs have them for every mode, but with a limit of sunk ships where these decided.
        if (!info.kill_limitSpecified && info.teams.Exists(team => team.capture_pointsSpecified))
            (rules.retain_capture, rules.break_capture) = (true, false);
        var matchType = rules.MatchType();
        ActivateTeamInfoParent(matchType);
        // These tables may already show another battle, whose rows would otherwise remain above
        // the new ones.
        m_friendlyPlayers.DestroyChildren();
        m_unfriendlyPlayers.DestroyChildren();
        m_ffaPlayers.DestroyChildren();
        // A player who wasn't in the battle sees it from the side of team 1.
        var ownTeam = info.participants.Find(p => p.user_id == PlayedMap.PlayerID)?.team ?? 1;
        var (own, other) = (0u, 0u);
        foreach (var team in info.participants.GroupBy(p => p.team))
        {
            var isOwn = team.Key == ownTeam;
            // Fleets are numbered from 1 in the order of their best captains.
            var fleets = new Dictionary<uint, uint>();
            foreach (var participant in team.OrderByDescending(p => p.infamy))
            {
                if (!participant.fleet_idSpecified)
                    continue;
                // The number is taken from the count before adding, so the first fleet gets 1.
                // Captains sorted by infamy from fleets 70, 31 and 70 get 1, 2 and 1. The numbers
                // replace the IDs in the message itself and start again for the next team.
                fleets.TryAdd(participant.fleet_id, (uint)fleets.Count + 1);
                participant.fleet_id = fleets[participant.fleet_id];
            }
            // Battles without tokens are sorted by keys instead.
            var players = team.OrderByDescending(p => p.tokensSpecified ? p.tokens : p.keys).ThenByDescending(p => p.damage + p.healing).ToList();
            for (var i = 0; i < players.Count; i++)
                AddRow(matchType == Match.FFA, isOwn).Init(players[i], isOwn, i, players.Count, players[i].items, ReportContext.Battle(info.battle_id), rules);
            if (info.teams.Count > 0)
                continue;
            // Without team entries the score is worked out from losses, which count for the
            // opposing side: if three of the own team and five of the other died, the score is
            // 5-3.
            var deaths = (uint)team.Count(p => p.died);
            if (isOwn)
                other += deaths;
            else
                own += deaths;
        }
        // Where team entries exist, the loop above has skipped the losses, and these scores are
        // used as they are.
        foreach (var team in info.teams)
        {
            if (team.team == ownTeam)
                own = team.score;
            else
                other = team.score;
        }
        // An unknown map gives no name, but two maps with the same ID would throw an exception.
        ShowHead(matchType, rules, own, other, StaticData.Maps.Data.SingleOrDefault(row => row.ID == info.map_id)?.Name);
        SetTimestamp(info.timestamp);
        SetTag(info.tag);
        ShowOutcome(info.winning_team == ownTeam ? ArenaResult.Result.VICTORY : info.winning_team == 0 ? ArenaResult.Result.TIE : ArenaResult.Result.LOSS);
    }
}
