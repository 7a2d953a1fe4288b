namespace Zorth.Practice;

/// <summary>One period in which an offer can be bought; part of <see cref="OfferState"/>.</summary>
public sealed class OfferPeriod
{
    public DateTimeOffset Start;
    public DateTimeOffset End;
    public bool IsSold;

    /// <summary>The items in it, as the player saw them. They are kept because skins that the player has are replaced by others.</summary>
    [Formerly("Things")]
    public List<uint> Items = [];

    /// <summary>The captain level that the offer is for, and the best rarity that the player had then. Only for the offer that helps with a new level.</summary>
    public int Milestone;
    public int Rarity;
}
