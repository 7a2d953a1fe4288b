using Zorth.Rules.Tables;

namespace Zorth.Rules.Match;

/// <summary>Casual battles pay less with each one of a day.</summary>
public static class CasualRewards
{
    /// <summary>What the next one pays, in per cent.</summary>
    public static int Percent(uint captainLevel, int played)
    {
        var start = captainLevel < StaticData.GetConfigIntOrDefault("CASUAL_REWARDS_SCALING_CAPTAIN_LEVEL", 35)
            ? 100
            : StaticData.GetConfigFloatOrDefault("CASUAL_REWARDS_START_PERCENT_FOR_HIGHER_LEVEL", 50);
        return (int)Math.Max(0, start - StaticData.GetConfigFloatOrDefault("CASUAL_REWARDS_DECREASE_PERCENT_PER_MATCH", 10) * played);
    }
}
