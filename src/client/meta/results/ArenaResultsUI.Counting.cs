/*
 * Plays the results of a battle as a chain of coroutines. ShowResults runs CountUp if there are
 * rewards and a result, and then ShowTables. CountUp first puts the captain, the rewards and the
 * buttons into the state from before the count, then animates the top bar, experience, league
 * bonus, medals and central rewards in turn, and shows the buttons last. The steps share
 * m_isTutorial, set by ShowResults, and the active state of m_rewardsWithAds, set by ShowFrame, so
 * those two must come before the steps that read them.
 */
using System.Collections;
using System.Globalization;
using Zorth.Client.Accounts;
using Zorth.Client.Adverts;
using Zorth.Client.Audio;
using Zorth.Client.Battle.Combat;
using Zorth.Client.Battle.Hud;
using Zorth.Client.Battle.Sim;
using Zorth.Client.Platform;
using Zorth.Client.Ui;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Match;
using Zorth.Rules.Tables;
using Location = Zorth.Data.ArenaRules.Reward.DisplayLocation;
using Match = Zorth.Data.MatchType.Type;
using Vector3 = System.Numerics.Vector3;

namespace Zorth.Client.Meta.Results;

public sealed partial class ArenaResultsUI
{
    /// <summary>
    /// ChooseHighlights applies this limit after it has kept one medal of each family, so several
    /// medals of one family take up a single place.
    /// </summary>
    private const int MaxHighlights = 8;

    /// <summary>With more medals there is no space for their names.</summary>
    private const int MaxNamedHighlights = 3;

    /// <summary>
    /// Read anew in each frame by Count and CountXp, so a change takes effect in the middle of a
    /// running count.
    /// </summary>
    private static float TimeScale => WaitForSecondsResultsScreen.timeScale;

    private static Wait Pause(float seconds) => new WaitForSecondsResultsScreen(seconds);

    /// <summary>
    /// NoCountingSfx silences what is played through here. StopCounter doesn't check it.
    /// </summary>
    private void Sound(string? name)
    {
        if (!NoCountingSfx)
            AudioPlayerWrapper.PostEvent(name);
    }

    /// <summary>
    /// Each step that starts the counter's sound must call this when its count is over.
    /// </summary>
    private static void StopCounter() => AudioPlayerWrapper.PostEvent(Sounds?.ResultsScoreCounterEvent, SoundAction.StopAll);

    /// <summary>Calls a function once a frame with a value that rises from 0 to 1 within so many seconds, or faster if the player skips.</summary>
    private static IEnumerator Count(float duration, Action<float> show)
    {
        // The function is first called after one frame, so it never gets a value for the start
        // itself. The loop goes on until the time has passed the duration, and the clamp makes the
        // last value exactly 1: with 0.5 seconds and frames of 0.2 the values are 0.4, 0.8 and 1.
        for (var t = 0f; t <= duration;)
        {
            yield return null;
            t += GameTime.Delta * TimeScale;
            show(Math.Clamp(t / duration, 0, 1));
        }
    }

    private IEnumerator ShowResults()
    {
        // Set before anything else, because the count, its buttons and the tables depend on it.
        m_isTutorial = ArenaController.Instance?.IsTutorial == true;
        m_tutorialArrowExit.Active = m_isTutorial;
        if (!HasNoRewards && Result is { } result)
            yield return CountUp(result);
        ShowTables();
    }

    private void ShowTables()
    {
        if (Result is { } result)
        {
            var tables = m_teamResultsPrefab.Copy(m_page2);
            tables.Active = true;
            tables.MoveFirst();
            m_teamResults = tables.Require<ArenaTeamResults>();
            m_teamResults.Prepare(result);
            // Without rewards CountUp was left out, and with it the score, so it is shown here
            // instead.
            if (HasNoRewards)
                ShowScore(result);
        }
        // In a tutorial one of two arrows is shown, depending on whether the rewards with a bonus
        // are visible. The return leaves the buttons for sharing and for the next battle as they
        // are; ShowFrame has hidden them if the count has run.
        if (m_isTutorial)
        {
            m_tutorialArrowSkip.Active = m_rewardsWithAds.Active;
            m_tutorialArrowNext.Active = !m_rewardsWithAds.Active;
            return;
        }
        var plays = !PlayedMap.PlayerIsObserver;
        m_shareButton?.Active = plays;
        // Without a result m_teamResults has not been set here, and the pattern then fails for
        // null as it does for a battle with bots.
        m_shareReplayButton?.Active = plays && m_teamResults is { HasBots: false };
        // A ranked battle qualifies by its type alone, a casual one only if it belonged to an
        // event.
        m_nextBattleButton.Active = IsNextBattleOffered && (IsMatch(Match.RANKED) || IsMatch(Match.CASUAL) && PlayedMap.ArenaInfo is { event_idSpecified: true });
    }

    /// <summary>Counts up what the battle brought, one thing after the other.</summary>
    private IEnumerator CountUp(ArenaResult result)
    {
        var isVip = Account.Current.IsPremium();
        // Decided once and handed to both ShowFrame and ShowButtons, so that a video which becomes
        // available during the count can't make the two disagree. Premium needs no video; in a
        // tutorial a video counts only if the configuration allows it.
        var hasBonus = isVip || Ads.Instance != null && Ads.HaveVideoReward && (!m_isTutorial || StaticData.GetConfigBoolOrDefault("SHOW_ADS_IN_TUTORIAL", false));
        // The index in this list also selects the labels in m_resourceRewards and
        // m_resourceRewardsWithAd. Rewards beyond the number of labels are dropped.
        var centre = Rules.Rewards().Where(r => r.display_location == Location.CENTER_SPINNER).Take(m_resourceRewards.Count).ToList();
        // Null if the player was in none of the teams. The league bonus, the medals and the record
        // of the victory are then left out.
        var self = result.teams.SelectMany(team => team.players).FirstOrDefault(player => player.user_id == PlayedMap.PlayerID);
        ShowFrame(isVip, hasBonus);
        ShowNoRewardsYet(centre);
        var xp = ShowXp(result);
        var tier = ShowLeague(self);
        Analytics.Log("results_shown", new() { ["ad_available"] = hasBonus.ToString() }, false);
        if (!Rules.ShipSelect())
            ShowShips(result);
        ShowScore(result);

        yield return FillTopBar(result);
        yield return Pause(0.5f);
        if (xp is { } gain)
            yield return CountXp(result, gain);
        if (self != null && PlayedMap.GetPlayer(PlayedMap.PlayerID) != null)
        {
            if (tier?.BattleRewardMultiplier is { } multiplier)
                yield return CountLeagueBonus(multiplier);
            yield return ShowHighlights(self);
            RememberVictory(result, self);
        }
        yield return Pause(0.5f);
        // Find returns null if the battle brought nothing of a resource, and CountReward then
        // shows zero.
        for (var i = 0; i < centre.Count; i++)
            yield return CountReward(result.rewards.Find(r => r.resource_id == centre[i].resource), centre[i].resource, m_resourceRewards[i], m_resourceRewardsWithAd[i]);
        yield return Pause(0.5f);
        ShowButtons(isVip, hasBonus);
    }

    /// <summary>Shows the parts that depend on premium and on whether there is a video to watch, without the buttons that follow the count.</summary>
    private void ShowFrame(bool isVip, bool hasBonus)
    {
        m_backButton.Active = true;
        m_bonusRewardTitle.Active = !isVip;
        m_vipRewardTitle.Active = isVip;
        m_rewards.Opacity = isVip ? 0.5f : 1;
        m_vipUpsell.Active = !m_isTutorial && !isVip && StaticData.GetConfigBoolOrDefault("SHOP_RESULTS_VIP_BANNER", false);
        m_shareButton?.Active = false;
        m_shareReplayButton?.Active = false;
        m_nextBattleButton.Active = false;
        // CountReward and ShowTables later read this state to learn whether there is a bonus to
        // show.
        m_rewardsWithAds.Active = hasBonus;
        m_skip.Active = m_adButton.Active = m_footer.Active = false;
    }

    private void ShowButtons(bool isVip, bool hasBonus)
    {
        // The first two conditions are exact opposites, so either m_skip or m_footer is active.
        // Someone without premium who has a bonus on offer gets m_skip, until the second page is
        // open.
        m_skip.Active = !isVip && hasBonus && !m_page2.Active;
        m_footer.Active = isVip || !hasBonus || m_page2.Active;
        m_adButton.Active = !isVip && !m_page2.Active;
        m_onwardButton.Active = isVip;
    }

    /// <summary>Shows a zero for each reward that will be counted, and hides the places that are left.</summary>
    private void ShowNoRewardsYet(List<Data.ArenaRules.Reward> rewards)
    {
        for (var i = 0; i < m_resourceRewards.Count; i++)
        {
            m_resourceRewards[i].Object.Active = m_resourceRewardsWithAd[i].Object.Active = i < rewards.Count;
            // ShowAmount returns the amount it was given, so the nested call sets both labels to
            // the same zero.
            if (i < rewards.Count)
                ShowAmount(m_resourceRewardsWithAd[i], ShowAmount(m_resourceRewards[i], 0, rewards[i].resource), rewards[i].resource);
        }
    }

    /// <summary>The captain's experience within the level, before and after the battle, and how much the level takes.</summary>
    private readonly record struct XpGain(uint Before, uint After, uint Max);

    /// <summary>Shows the captain with the experience from before the battle. Returns what is to be counted; null at the highest level.</summary>
    private XpGain? ShowXp(ArenaResult result)
    {
        var level = Captain.Level;
        var isMaxLevel = CaptainCurve.IsCaptainMaxLevel(level);
        m_xpBarBackground.Object.Active = m_captainLevelNext.Object.Parent!.Active = !isMaxLevel;
        m_captainName.Text = PlayerName.Name;
        m_captainIcon.Prepare(Captain.Badge);
        m_captainLevelCurrent.Text = level.ToString(CultureInfo.InvariantCulture);
        if (isMaxLevel)
            return null;
        // The captain must still have the level and experience from before the battle here, since
        // result.xp is added on top.
        var (xp, max) = (CaptainCurve.CaptainXP(Captain.XP, level), CaptainCurve.CaptainXPMax(level));
        // The bar stops at the end of the level: with 80 of 100 and a gain of 50, After is 100,
        // not 130. CountXp finds out from result.xp whether the level was exceeded.
        var gain = new XpGain(xp, Math.Min(result.xp + xp, max), max);
        m_captainLevelNext.Text = (level + 1).ToString(CultureInfo.InvariantCulture);
        // Marks where the bar will end before it starts to move: a width of 200 with 75 of 100
        // gives 150.
        m_xpBarTarget?.SetInset(RectEdge.Left, 0, m_xpBarBackground.Width * gain.After / max);
        UpdateXp(gain.Before, max);
        return gain;
    }

    /// <summary>Shows the captain's league and the change of infamy, and returns the league; null if the battle wasn't ranked.</summary>
    private LeagueTierRow? ShowLeague(ArenaResult.Player? self)
    {
        // The result is also null in a ranked battle if the player is unknown, has no border or
        // has one that matches no tier.
        var tier = IsMatch(Match.RANKED) && PlayedMap.GetPlayer(PlayedMap.PlayerID) is { border: > 0 } player ? StaticData.LeagueTiers.FirstOrDefault(row => row.TierID == player.border) : null;
        m_leagueBonuses.Active = tier != null;
        m_leagueBonus.Object.Active = false;
        if (tier != null)
            m_leagueIcon.Prepare(tier.LeagueNumber, tier.TierNumber);
        // Doesn't depend on the league: the change is shown whenever the result has both the old
        // and the new value.
        m_infamyChange.Object.Active = self is { old_infamySpecified: true, new_infamySpecified: true };
        // Both values are cast before the subtraction, so that a loss is negative: from 1000 to
        // 980 gives -20.
        if (m_infamyChange.Object.Active)
            ResultPlayerStats.ShowChange(m_infamyChange, (int)self!.new_infamy - (int)self.old_infamy);
        return tier;
    }

    private IEnumerator CountLeagueBonus(float multiplier)
    {
        yield return Pause(0.5f);
        m_leagueBonus.SetArguments(0, 30);
        m_leagueBonus.Object.Active = true;
        if (multiplier > 0)
            Sound(Sounds?.ResultsScoreCounterEvent);
        // Turns the multiplier into a percentage on top of the normal reward. Rounding matters,
        // because 1.15 as a float yields slightly less than 15, which a plain cast would cut to
        // 14.
        yield return Count(0.5f, share => m_leagueBonus.SetArguments((int)MathF.Round((multiplier - 1) * 100 * share), 30));
        StopCounter();
    }

    /// <summary>Remembers a victory for the harbour's music, and one with the ship afloat for the question about a rating.</summary>
    private void RememberVictory(ArenaResult result, ArenaResult.Player self)
    {
        var isVictory = result.result == ArenaResult.Result.VICTORY;
        // Set after a defeat or a tie too, which clears what an earlier victory has left.
        Sounds?.PlayAfterVictoryMusicInHub = isVictory;
        if (self.health >= 1 && isVictory && !m_isTutorial)
            Preferences.Set(NumberOfSurvivedWins, Preferences.GetInt(NumberOfSurvivedWins) + 1);
    }

    /// <summary>Shows both teams' ships beside the score, the players with the highest ratings next to it.</summary>
    private void ShowShips(ArenaResult result)
    {
        for (var team = 0; team < result.teams.Count; team++)
        {
            var isOwn = team == PlayedMap.PlayerTeam;
            var known = PlayedMap.ArenaInfo?.teams.ElementAtOrDefault(team)?.players ?? [];
            // Pairs each player of the result with the entry from the battle's start, which the
            // indicator needs. Players without such an entry get no icon.
            var ships = result.teams[team].players.Select(player => (Player: player, Info: known.Find(info => info.user_id == player.user_id))).Where(ship => ship.Info != null);
            // The two orders mirror each other around the score: ratings of 10, 20 and 30 are
            // added in that order for the own team and as 30, 20, 10 for the other. The captain's
            // level settles equal ratings, mirrored as well.
            ships = isOwn
                ? ships.OrderBy(ship => ship.Player.old_infamy).ThenByDescending(ship => ship.Info!.captain_level)
                : ships.OrderByDescending(ship => ship.Player.old_infamy).ThenBy(ship => ship.Info!.captain_level);
            foreach (var (player, info) in ships)
            {
                var icon = (isOwn ? m_friendlyShipIconPrefab : m_enemyShipIconPrefab).Copy(isOwn ? m_friendlyShips : m_enemyShips);
                icon.Active = true;
                var indicator = icon.Require<StatusBarPlayerIndicator>();
                indicator.Init(info!);
                // Where ships respawn, no health at the end doesn't mark a ship as lost.
                indicator.SetDead(!Rules.Respawns() && player.health < 1, true);
            }
        }
    }

    private static int ShowAmount(PriceLabel label, int amount, ResourceType.Type resource)
    {
        label.Prepare(amount, resource, overrideColor: true, showIconWhenZero: true);
        return amount;
    }

    /// <summary>Shows the outcome, the score or rank, and what decided the battle.</summary>
    private void ShowScore(ArenaResult result)
    {
        var (own, other) = ArenaTeamResults.ScoresOf(result, Rules);
        if (IsMatch(Match.FFA))
            m_scoreText.Text = string.Create(CultureInfo.InvariantCulture, $"#{FreeForAll.PlaceOf(PlayedMap.PreferredPlayerToObserve, result, Rules)}");
        else
            m_scoreText.Text = string.Create(CultureInfo.InvariantCulture, $"<color=#5CE6D6>{own}</color> - <color=#FF8166>{other}</color>");

        var outcome = result.result;
        // Only a loss changes the colours; other outcomes keep those that the title already has.
        if (outcome == ArenaResult.Result.LOSS)
            (m_title.Text.Colour, m_title.Text.ColourBelow, m_title.Text.OutlineColour, m_title.Text.ShadowColour) =
                (Colour.Parse("#EAF4FB"), Colour.Parse("#8DB3CF"), Colour.Parse("#23465F"), Colour.Parse("#152D40"));
        m_badgeVictory.Active = outcome == ArenaResult.Result.VICTORY;
        m_badgeDefeat.Active = outcome == ArenaResult.Result.LOSS;
        m_title.TextID = outcome switch
        {
            ArenaResult.Result.VICTORY => "MT_COMBAT_RESULT_VICTORY",
            ArenaResult.Result.TIE => "MT_COMBAT_RESULT_TIE",
            _ => "MT_COMBAT_RESULT_LOSS",
        };
        // Looked up only if the score is even and there is a winner all the same. In a
        // free-for-all the rank is shown instead of two scores.
        var tiebreaker = own == other && outcome != ArenaResult.Result.TIE && !IsMatch(Match.FFA) ? TiebreakerOf(result) : null;
        // A capture comes first, then the tiebreaker, then the gap between the scores: 4 to 3
        // gives the low text whoever won, 5 to 0 the high one and 3 to 1 the medium one. A tie
        // gets a text as well, but the label is then hidden below.
        m_matchEndReason.TextID = EndedByCapture() ? "MT_COMBAT_RESULT_CAPTURE" : tiebreaker ?? Math.Abs((int)own - (int)other) switch
        {
            1 => "MT_COMBAT_RESULT_LOW",
            5 => outcome == ArenaResult.Result.VICTORY ? "MT_COMBAT_RESULT_VICTORY_HIGH" : "MT_COMBAT_RESULT_LOSS_HIGH",
            _ => outcome == ArenaResult.Result.VICTORY ? "MT_COMBAT_RESULT_VICTORY_MEDIUM" : "MT_COMBAT_RESULT_LOSS_MEDIUM",
        };
        // Always explain a victory with an even score.
        m_matchEndReason.Object.Active = tiebreaker != null || outcome != ArenaResult.Result.TIE && (IsMatch(Match.RANKED) || IsMatch(Match.CUSTOM))
            && Rules.GuessGameMode() == ArenaRulesExtensions.GameMode.TEAM_ELIMINATION;
    }

    /// <summary>The text id of what decided a battle with an even score: the first of the rules' tiebreakers in which the teams differ.</summary>
    private static string TiebreakerOf(ArenaResult result)
    {
        // The order of the rules decides. If they have no tiebreakers, or the teams are equal in
        // those checked here, damage is given as the reason.
        foreach (var breaker in Rules?.tiebreakers ?? [])
        {
            if (breaker == Data.ArenaRules.Tiebreaker.KILLS && Differ(player => player.kills))
                return "MT_COMBAT_RESULT_SUNK";
            if (breaker == Data.ArenaRules.Tiebreaker.CAPTURE && Differ(player => player.capture_points))
                return "MT_COMBAT_RESULT_CAPTURE";
        }
        return "MT_COMBAT_RESULT_DAMAGE";

        // Compares the teams' sums and ignores teams without players: 3 and 3 leave one distinct
        // value, so they don't differ, while 3 and 2 do.
        bool Differ(Func<ArenaResult.Player, uint> count) =>
            result.teams.Where(team => team.players.Count > 0).Select(team => team.players.Sum(player => count(player))).Distinct().Skip(1).Any();
    }

    /// <summary>Whether the battle ended because a team has captured the point in the middle.</summary>
    private static bool EndedByCapture() => Scenes.FindOne<CaptureProgress>(true) is { MatchEndedByCapturing: true };

    private IEnumerator FillTopBar(ArenaResult result)
    {
        // These values hold if the rules have no reward for the top bar. If they have several, the
        // last one decides the amount and the resource.
        var (amount, places, resource) = ((int)result.stars, 3, ResourceType.Type.VICTORY_TOKEN);
        foreach (var type in Rules.Rewards().Where(r => r.display_location == Location.TOP_BAR))
        {
            amount = (int)(result.rewards.Find(r => r.resource_id == type.resource)?.amount ?? 0);
            resource = type.resource;
            // A maximum in the rules takes precedence. Otherwise the number of places follows from
            // the multiplier, such as 6 for victory tokens with a multiplier of 2; for other
            // formulas it stays as it is.
            if (type.max_valueSpecified)
                places = (int)type.max_value;
            else if (type.source_formula == Data.ArenaRules.Reward.SourceFormula.VICTORY_TOKENS)
                places = (int)(type.multiplier * 3);
            else if (type.source_formula == Data.ArenaRules.Reward.SourceFormula.CONTRIB)
            {
                places = (int)(type.multiplier * 10);
                Log.Error($"Missing max value for {type.source_formula} -> {resource} reward curve");
            }
        }
        var icons = new List<ArenaResultsTopBarReward>();
        for (var i = 0; i < places; i++)
        {
            var icon = m_topBarRewardPrefab.Copy(m_topBarRewardsRoot);
            icon.Active = true;
            icons.Add(icon.Require<ArenaResultsTopBarReward>());
            icons[i].Prepare(resource);
        }
        // Spreads the icons over about the same time: up to 3 places wait 0.75 seconds each, 10
        // wait 0.225, and from 12 on the lower limit of 0.2 applies.
        var pause = Math.Clamp(2.25f / Math.Max(places, 1), 0.2f, 0.75f);
        var sounds = Sounds?.ResultsStarsEvents ?? [];
        // An amount above the number of places fills them all and no more. The sounds start over
        // when there are fewer of them than icons.
        for (var i = 0; i < Math.Min(amount, places); i++)
        {
            yield return Pause(pause);
            icons[i].Enable();
            if (sounds.Length > 0)
                Sound(sounds[i % sounds.Length]);
        }
        // Fewer were credited than the stars earned, and the store has no room, so the title gives
        // that as the reason.
        if (amount < result.stars && ZorthResources.IsFull(resource))
            m_normalRewardsTitle.TextID = "MI_STORE_FULL";
    }

    private IEnumerator CountXp(ArenaResult result, XpGain gain)
    {
        if (result is { resultSpecified: true, xp: > 0 })
        {
            m_xpGainText.SetText(() => TextLocalizer.Fill(Localization.Instance.Get("MI_CAPTAIN_XP"), [StringUtils.ToStringWithThousandSeparators((int)result.xp)]));
            m_xpGainText.Object.Active = true;
            // The text shrinks from nearly one and a half times its size to its normal size.
            yield return Count(0.2f, share => m_xpGainText.Transform.LocalScale = new Vector3(1 + 0.5f * (1 - share)));
            Sound(Sounds?.AddFuseEvent);
            yield return Pause(0.3f);
        }
        // A full bar is no new level yet: that needs more than gain.Max.
        var (xp, speed, leveled) = ((float)gain.Before, 0f, gain.Before + result.xp <= gain.Max);
        if (gain.Before != gain.After)
            Sound(Sounds?.ResultsScoreCounterEvent);
        // The smoothing only creeps towards its target, so the rounded value is compared: with a
        // target of 100, 99.6 ends the loop. Without a gain the loop doesn't run at all.
        while (result.xp > 0 && (uint)MathF.Round(xp) != gain.After)
        {
            yield return null;
            // The smoothing time is divided by the time scale, so a higher scale fills the bar
            // sooner.
            xp = SmoothDamp.Step(xp, gain.After, ref speed, 0.3f / TimeScale, GameTime.Delta);
            UpdateXp(xp, gain.Max);
            // The effect below comes at most once, when the bar is full and the gain goes beyond
            // it. From 80 of 100, a gain of 50 triggers it at 100; a gain of 20 also fills the
            // bar, but leveled was true from the start.
            if (leveled || (uint)MathF.Round(xp) != gain.Max)
                continue;
            leveled = true;
            m_captainLevelNext.Object.GetInParents<SinScaler>()?.Enabled = true;
            m_levelUpEffect.Active = true;
            Sound(Sounds?.CrewLevelupEvent);
            // The new level is recorded as celebrated only if the count isn't silenced.
            if (!NoCountingSfx)
                Captain.CelebratedLevel = Captain.Level + 1;
        }
        StopCounter();
        yield return Pause(0.5f);
    }

    /// <summary>Selects the medals to show: the most important one of each family, the most important first.</summary>
    public static List<(AchievementRow Row, uint Count)> ChooseHighlights(IEnumerable<ArenaResult.Highlight> earned) =>
    [
        .. earned
            .Select(h => (Row: StaticData.Achievements.FirstOrDefault(row => row.ID == h.id)!, Count: h.count))
            .Where(h => h.Row != null)
            .GroupBy(h => h.Row.Family ?? (int)h.Row.ID)
            .Select(family => family.MaxBy(h => h.Row.Priority))
            .OrderByDescending(h => h.Row.Priority).ThenByDescending(h => h.Count)
            .Take(MaxHighlights),
    ];

    private IEnumerator ShowHighlights(ArenaResult.Player self)
    {
        var medals = new List<Animator>();
        var earned = ChooseHighlights(self.highlights);
        foreach (var (row, count) in earned)
        {
            var medal = m_highlightMessagePrefab.Copy(m_highlights);
            // The number of medals chosen, not earned, decides whether names fit.
            medal.Require<HighlightMedal>().Prepare(row, count, earned.Count <= MaxNamedHighlights);
            medals.Add(medal.Require<Animator>());
            medal.Active = true;
            // All medals are created and hidden before the second loop reveals the first, so none
            // is added to the row while they appear.
            medals[^1].SetTrigger("hide");
        }
        foreach (var medal in medals)
        {
            yield return Pause(0.15f);
            medal.SetTrigger("entry");
            Sound("ui/achievement/inbattle_achievement_gain");
        }
        yield return Pause(0.5f);
    }

    private IEnumerator CountReward(ArenaResult.Reward? reward, ResourceType.Type resource, PriceLabel plain, PriceLabel withBonus)
    {
        var amount = (int)(reward?.amount ?? 0);
        var total = amount + (int)(reward?.bonus_amount ?? 0);
        // Marks both labels only if nothing at all was credited and the store is full; a partial
        // credit doesn't count.
        plain.HadNoRoom = withBonus.HadNoRoom = total == 0 && ZorthResources.IsFull(resource);
        // This resource isn't counted up: each label gets its value at once, followed by a pause.
        // The one with the bonus is left out if its part is hidden.
        if (resource == ResourceType.Type.HC)
        {
            foreach (var (label, value) in new[] { (plain, amount), (withBonus, total) })
            {
                if (label == withBonus && !m_rewardsWithAds.Active)
                    break;
                if (value >= 1)
                    Sound(Sounds?.ResultsPearlsEvent);
                ShowAmount(label, value, resource);
                yield return Pause(0.5f);
            }
            yield break;
        }
        // Without a base amount there is nothing to divide by, and 1 lets the bonus count take its
        // full time.
        var ratio = amount >= 1 ? (float)total / amount : 1;
        Sound(Sounds?.ResultsScoreCounterEvent);
        yield return Count(0.5f, share => ShowAmount(plain, (int)(share * amount), resource));
        StopCounter();
        yield return Pause(0.1f);
        if (m_rewardsWithAds.Active)
        {
            if (total >= 1)
                Sound(Sounds?.ResultsScoreCounterEvent);
            // Goes on from the plain amount, and the ratio makes a larger bonus count faster. With
            // 100 and a total of 150 the ratio is 1.5: halfway through the label shows 137, and it
            // reaches 150 after two thirds of the time.
            yield return Count(0.5f, share => ShowAmount(withBonus, amount + (int)((total - amount) * Math.Clamp(share * ratio, 0, 1)), resource));
        }
        StopCounter();
        yield return Pause(0.1f);
    }
}
