/*
 * Answers questions about a match's rules through extension methods that accept null, so callers
 * need no check of their own. Most readers return the rule if it is set and a default otherwise;
 * the default may be a constant, a config value or a built-in list. GuessGameMode derives the mode
 * from the combination of rules, and GetGameModeName turns that into a text id.
 * CreateFromBattleInfo goes the other way and builds rules from a finished battle, which the same
 * readers can then evaluate.
 */
using Zorth.Data;
using Zorth.Rules.Tables;

namespace Zorth.Rules.Match;

/// <summary>Reads the rules of a match, with the defaults for a match without rules or with some left out.</summary>
public static class ArenaRulesExtensions
{
    /// <summary>
    /// The member names become part of text ids in GetGameModeName, such as
    /// GAME_MODE_POINT_CONTROL, so renaming one changes the text that is looked up.
    /// </summary>
    public enum GameMode
    {
        TEAM_ELIMINATION,
        TEAM_DEATHMATCH,
        POINT_CONTROL,
        CAPTURE_THE_FLAG,
        ERROR,
    }

    public static Data.MatchType.Type MatchType(this ArenaRules? rules) => rules?.match_type ?? Data.MatchType.Type.RANKED;

    public static bool Respawns(this ArenaRules? rules) => rules is { respawns: true };

    public static bool ShipSelect(this ArenaRules? rules) => rules is { ship_select: true };

    public static bool CaptureTheFlag(this ArenaRules? rules) => rules is { capture_the_flag: true };

    /// <summary>
    /// True unless the rules explicitly say false, unlike Respawns, which needs an explicit true.
    /// </summary>
    public static bool InfamyProgression(this ArenaRules? rules) => rules is not { infamy_progressionSpecified: true } || rules.infamy_progression;

    public static uint TimeLimit(this ArenaRules? rules) => rules is { time_limitSpecified: true } ? rules.time_limit : 300;

    public static bool Capture(this ArenaRules? rules) => rules is not { captureSpecified: true } || rules.capture;

    public static uint CaptureThreshold(this ArenaRules? rules) =>
        rules is { capture_thresholdSpecified: true } ? rules.capture_threshold : StaticData.GetConfigUInt("CAPTURE_POINT_REQUIREMENT");

    /// <summary>
    /// An empty list counts as left out, so rules can't express a match without rewards this way.
    /// </summary>
    public static List<ArenaRules.Reward> Rewards(this ArenaRules? rules) => rules is { rewards.Count: > 0 } ? rules.rewards :
    [
        Reward(ArenaRules.Reward.SourceFormula.GOLD, ResourceType.Type.SC_ITEM, ArenaRules.Reward.DisplayLocation.CENTER_SPINNER),
        Reward(ArenaRules.Reward.SourceFormula.SUGAR, ResourceType.Type.SC_CREW, ArenaRules.Reward.DisplayLocation.CENTER_SPINNER),
        Reward(ArenaRules.Reward.SourceFormula.PEARLS, ResourceType.Type.HC, ArenaRules.Reward.DisplayLocation.CENTER_SPINNER),
        Reward(ArenaRules.Reward.SourceFormula.VICTORY_TOKENS, ResourceType.Type.VICTORY_TOKEN, ArenaRules.Reward.DisplayLocation.TOP_BAR),
    ];

    private static ArenaRules.Reward Reward(ArenaRules.Reward.SourceFormula formula, ResourceType.Type resource, ArenaRules.Reward.DisplayLocation location) =>
        new() { source_formula = formula, resource = resource, multiplier = 1, ad_bonus = true, display_location = location };

    /// <summary>The game mode that follows from the rules; ERROR if they fit none.</summary>
    public static GameMode GuessGameMode(this ArenaRules? rules)
    {
        if (rules == null)
            return GameMode.TEAM_ELIMINATION;
        if (rules.capture_the_flag)
            return GameMode.CAPTURE_THE_FLAG;
        // The flag mode is already decided above, so it wins whether or not ships respawn.
        if (!rules.respawns)
            return GameMode.TEAM_ELIMINATION;
        // Either limit is enough, but retain_capture rules deathmatch out: respawns with a time
        // limit of 300 give TEAM_DEATHMATCH, and with retain_capture too they go on to the next
        // check.
        if ((rules.kill_limitSpecified || rules.time_limitSpecified) && !rules.retain_capture)
            return GameMode.TEAM_DEATHMATCH;
        // break_capture must be set to false explicitly; leaving it out gives ERROR, as does a
        // kill limit. A time limit is allowed.
        if (rules is { retain_capture: true, break_captureSpecified: true, break_capture: false, kill_limitSpecified: false })
            return GameMode.POINT_CONTROL;
        return GameMode.ERROR;
    }

    /// <summary>The text id of the mode's name.</summary>
    public static string GetGameModeName(this ArenaRules? rules) => rules.GuessGameMode() switch
    {
        GameMode.ERROR => "MT_ERROR",
        var mode => "GAME_MODE_" + mode,
    };

    /// <summary>Makes the rules of a past battle, as far as its summary contains them.</summary>
    public static ArenaRules CreateFromBattleInfo(Proto.BattleInfo battleInfo)
    {
        var rules = new ArenaRules
        {
            match_type = battleInfo.typeSpecified ? battleInfo.type : Data.MatchType.Type.RANKED,
            respawns = battleInfo.respawns,
            infamy_progression = battleInfo.participants.Any(p => p.infamy_changeSpecified),
        };
        // Copied only if present: an unset limit makes TimeLimit return 300, and GuessGameMode
        // doesn't count it as a sign of deathmatch.
        if (battleInfo.time_limitSpecified)
            rules.time_limit = battleInfo.time_limit;
        if (battleInfo.kill_limitSpecified)
            rules.kill_limit = battleInfo.kill_limit;
        if (battleInfo.capture_the_flagSpecified)
            rules.capture_the_flag = battleInfo.capture_the_flag;
        return rules;
    }
}
