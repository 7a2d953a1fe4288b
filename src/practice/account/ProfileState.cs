using System.Globalization;
using Zorth.Engine;

namespace Zorth.Practice;

/// <summary>Stores the player's name, level, rating and premium; part of the account.</summary>
[Formerly("Profile")]
public sealed class ProfileState
{
    public string AccountId = Guid.NewGuid().ToString("N");

    /// <summary>The player's id in messages; simulated captains have higher ones.</summary>
    public uint UserId = 1001;

    public string Name = "Captain";

    /// <summary>Whether the player has chosen a name.</summary>
    public bool IsNamed;

    /// <summary>The tag by which others find the player; links to replays name the captain by it too.</summary>
    [Formerly("OwnTag")]
    public string Tag = PlayerTags.Make(Chance.Dice);

    /// <summary>The captain's experience points, which decide the level.</summary>
    public uint Xp;

    /// <summary>The country in the machine's settings, as <see cref="Countries.CodeOf"/> numbers it; 0 if there is none.</summary>
    public uint Country = RegionInfo.CurrentRegion.TwoLetterISORegionName is [>= 'A' and <= 'Z', >= 'A' and <= 'Z'] letters and not "IV" ? Countries.CodeOf(letters) : 0;

    /// <summary>The number of the badge beside the player's name.</summary>
    public uint Badge;

    /// <summary>The text id of the active ship's type.</summary>
    public string Ship = "SHIP_SHOOTER";

    /// <summary>The rating in ranked battles; null before the first one.</summary>
    public uint? Infamy;

    public uint CasualMatches;
    public uint RankedMatches;
    public uint FreeForAllMatches;

    /// <summary>When the last ranked battle was fought, in Unix seconds.</summary>
    public ulong RankedPlayedAt;

    public DateTimeOffset? PremiumUntil;
    public uint PremiumLevel;
}
