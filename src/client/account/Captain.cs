using Zorth.Rules.Tables;

namespace Zorth.Client.Accounts;

/// <summary>The local player's level, ratings and season, as the server last sent them.</summary>
public static class Captain
{
    private sealed class State
    {
        public readonly ZorthEvent OnCaptainLevelChanged = new(), OnInfamyChanged = new(), OnBadgeChanged = new(), OnSeasonChanged = new();
        public uint Level = 1, CelebratedLevel, Country, Badge, XP;
        public bool IsKnown;
        public ulong BestInfamy;
        public uint? Infamy;
        public (uint League, uint EndFrame)? Season;
    }

    private static State My => Account.Current.Get<State>();

    public static ZorthEvent OnCaptainLevelChanged => My.OnCaptainLevelChanged;

    public static ZorthEvent OnInfamyChanged => My.OnInfamyChanged;

    public static ZorthEvent OnBadgeChanged => My.OnBadgeChanged;

    /// <summary>Raised whenever the server has sent the season.</summary>
    public static ZorthEvent OnSeasonChanged => My.OnSeasonChanged;

    public static uint Level
    {
        get => My.Level;
        set => (My.Level, My.IsKnown) = (value, true);
    }

    /// <summary>The level for which the fanfare was last heard: once for each, in the battle's results or else in the harbour.</summary>
    public static uint CelebratedLevel
    {
        get => My.CelebratedLevel;
        set => My.CelebratedLevel = value;
    }

    /// <summary>Whether the server has sent the level. Before that it is 1, like a new player's.</summary>
    public static bool IsKnown => My.IsKnown;

    /// <summary>The ranked rating; null until it is known.</summary>
    public static uint? Infamy
    {
        get => My.Infamy;
        set => My.Infamy = value;
    }

    /// <summary>The number of the country whose flag the player has.</summary>
    public static uint Country
    {
        get => My.Country;
        set => My.Country = value;
    }

    /// <summary>The id of the season's badge that the player has.</summary>
    public static uint Badge
    {
        get => My.Badge;
        set => My.Badge = value;
    }

    /// <summary>All experience ever gained.</summary>
    public static uint XP
    {
        get => My.XP;
        set => My.XP = value;
    }

    /// <summary>The best ranked rating ever reached, as the achievements count it.</summary>
    public static ulong BestInfamy
    {
        get => My.BestInfamy;
        set => My.BestInfamy = value;
    }

    /// <summary>The player's league in the current season, and the server frame at which that ends; null between seasons.</summary>
    public static (uint League, uint EndFrame)? Season
    {
        get => My.Season;
        set => My.Season = value;
    }

    /// <summary>The ranked rating; 0 while it isn't known.</summary>
    public static uint EffectiveInfamy => Infamy ?? 0;

    public static bool IsRankedGameModeUnlocked => Level >= StaticData.GetConfigIntOrDefault("INFAMY_ACTIVE_CAPTAIN_LEVEL", 5);

    public static bool IsAutoPilotAllowed => Level < StaticData.GetConfigIntOrDefault("AUTOPILOT_CAPTAIN_LEVEL_THRESHOLD", 10);
}
