namespace Zorth.Practice;

/// <summary>One period in which an offer can be bought; part of <see cref="OfferState"/>.</summary>
public sealed class OfferPeriod
{
    public DateTimeOffset Start;
    public DateTimeOffset End;
    public bool IsSold;

    /// <summary>The items in the offer, as the player saw them last: once it is sold they stay the same, though skins that the player has are replaced by others.</summary>
    [Formerly("Things")]
    public List<uint> Items = [];

    /// <summary>For the offer of materials after a new level: that level, and the best rarity of the player's fitted items at that time.</summary>
    public int Milestone;
    public int Rarity;
}
