using Zorth.Rules.Tables;

namespace Zorth.Rules.Match;

/// <summary>Rewards of casual battles, which decrease with each battle of a day.</summary>
public static class CasualRewards
{
    /// <summary>The share of the full reward that the next casual battle of the day pays, in per cent.</summary>
    public static int Percent(uint captainLevel, int playedToday)
    {
        var start = captainLevel < StaticData.GetConfigIntOrDefault("CASUAL_REWARDS_SCALING_CAPTAIN_LEVEL", 35)
            ? 100
            : StaticData.GetConfigFloatOrDefault("CASUAL_REWARDS_START_PERCENT_FOR_HIGHER_LEVEL", 50);
        return (int)Math.Max(0, start - StaticData.GetConfigFloatOrDefault("CASUAL_REWARDS_DECREASE_PERCENT_PER_MATCH", 10) * playedToday);
    }
}
