using System.Globalization;
using Zorth.Engine;

namespace Zorth.Practice;

/// <summary>Who the player is; part of the account.</summary>
[Formerly("Profile")]
public sealed class ProfileState
{
    public string AccountId = Guid.NewGuid().ToString("N");

    /// <summary>The player's number; bots have far higher ones.</summary>
    public uint UserId = 1001;

    public string Name = "Captain";

    /// <summary>The player has chosen the name.</summary>
    public bool IsNamed;

    /// <summary>By which others find the player, and the captain in a link to a battle.</summary>
    public string OwnTag = PlayerTags.Make(Chance.Dice);

    /// <summary>Captain's experience, which decides the level.</summary>
    public uint Xp;

    /// <summary>The machine's own country, if it tells one.</summary>
    public uint Country = RegionInfo.CurrentRegion.TwoLetterISORegionName is [>= 'A' and <= 'Z', >= 'A' and <= 'Z'] letters and not "IV" ? Countries.CodeOf(letters) : 0;
    public uint Badge;

    /// <summary>Text id of the active ship's row.</summary>
    public string Ship = "SHIP_SHOOTER";

    /// <summary>Null before the first ranked battle.</summary>
    public uint? Infamy;

    public uint CasualMatches;
    public uint RankedMatches;
    public uint FreeForAllMatches;

    /// <summary>Unix seconds.</summary>
    public ulong RankedPlayedAt;

    public DateTimeOffset? PremiumUntil;
    public uint PremiumLevel;
}
