using Zorth.Data;
using MatchType = Zorth.Data.MatchType;

namespace Zorth.Practice;

/// <summary>Makes the rules of every mode. Times are in frames.</summary>
public static class BattleRules
{
    private const uint Second = Frames.PerSecond;

    /// <summary>Makes the rules without respawns: the last side afloat wins, or the one that fills the ring.</summary>
    public static ArenaRules Elimination(MatchType.Type type) => new()
    {
        match_type = type,
        guild_quest_progression = type != MatchType.Type.CUSTOM,
        respawns = false,
        capture = true,
        capture_threshold = 75,
        break_capture = true,
        time_limit = 300 * Second,
        tiebreakers = { ArenaRules.Tiebreaker.KILLS, ArenaRules.Tiebreaker.CAPTURE, ArenaRules.Tiebreaker.SCORE },
    };

    public static ArenaRules Casual => Elimination(MatchType.Type.CASUAL);

    public static ArenaRules Ranked => Elimination(MatchType.Type.RANKED);

    /// <summary>The rules with which a lobby begins; its host may change them.</summary>
    public static ArenaRules Custom
    {
        get
        {
            var rules = Elimination(MatchType.Type.CUSTOM);
            (rules.kill_limit, rules.respawn_timer) = (6, 8 * Second);
            return rules;
        }
    }

    public static ArenaRules Deathmatch => new()
    {
        match_type = MatchType.Type.EVENT,
        guild_quest_progression = true,
        respawns = true,
        respawn_timer = 8 * Second,
        capture = false,
        kill_limit = 6,
        time_limit = 240 * Second,
        tiebreakers = { ArenaRules.Tiebreaker.SCORE },
    };

    /// <param name="rings">Number of rings on the map; with several, a side needs twice the points to win.</param>
    public static ArenaRules PointControl(int rings = 1) => new()
    {
        match_type = MatchType.Type.EVENT,
        guild_quest_progression = true,
        respawns = true,
        respawn_timer = 10 * Second,
        capture = true,
        retain_capture = true,
        break_capture = false,
        ship_select = true,
        capture_threshold = rings > 1 ? 120u : 60,
        time_limit = 300 * Second,
        tiebreakers = { ArenaRules.Tiebreaker.KILLS, ArenaRules.Tiebreaker.SCORE },
    };

    public static ArenaRules CaptureTheFlag => new()
    {
        match_type = MatchType.Type.EVENT,
        guild_quest_progression = true,
        respawns = true,
        respawn_timer = 10 * Second,
        capture = false,
        capture_the_flag = true,
        returnable_flag = true,
        kill_limit = 2,
        time_limit = 300 * Second,
        tiebreakers = { ArenaRules.Tiebreaker.KILLS, ArenaRules.Tiebreaker.SCORE },
    };

    public static ArenaRules FreeForAll => new()
    {
        match_type = MatchType.Type.FFA,
        guild_quest_progression = true,
        respawns = false,
        capture = false,
        time_limit = 240 * Second,
        tiebreakers = { ArenaRules.Tiebreaker.KILLS, ArenaRules.Tiebreaker.SCORE },
        safe_area =
        {
            new ArenaRules.SafeArea { activation_time = 30 * Second, radius = 45 },
            new ArenaRules.SafeArea { activation_time = 80 * Second, radius = 30 },
            new ArenaRules.SafeArea { activation_time = 130 * Second, radius = 18 },
            new ArenaRules.SafeArea { activation_time = 180 * Second, radius = 9 },
        },
    };

    /// <summary>Returns the name by which map files list the mode of these rules.</summary>
    public static string ModeOf(ArenaRules rules) => rules switch
    {
        { match_type: MatchType.Type.FFA } => "alone",
        { capture_the_flag: true } => "flags",
        { retain_capture: true } => "point",
        { respawns: true } => "deathmatch",
        _ => "elimination",
    };

    /// <summary>Shortens the time limit of a battle to this many seconds; a shorter one stays, and null changes nothing.</summary>
    public static void LimitTime(ArenaRules rules, float? seconds)
    {
        if (seconds is { } limit)
            rules.time_limit = Math.Min(rules.time_limit, (uint)(limit * Second));
    }
}
