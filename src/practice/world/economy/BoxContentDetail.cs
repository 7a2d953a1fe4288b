using Zorth.Rules.Tables;

namespace Zorth.Practice;

/// <summary>The columns of a box's content that only the server reads; from the same table as <see cref="BoxUIDescriptionRow"/>.</summary>
public sealed partial class BoxContentDetail : BaseRow
{
    public string IDText = "";
    public string? Icon;
    public string? Count;
    public float? Probability_R1;
    public float? Probability_R2;
    public float? Probability_R3;
    public float? Probability_R4;
    public float? Probability_R5;

    /// <summary>
    /// What the box gives: ITEM or PERK for a random one by <see cref="Odds"/>, SHIP_PIECE, or EXACT for the item that <see cref="Icon"/> names. If it
    /// is null, the icon names a resource.
    /// </summary>
    public string? Grant;

    /// <summary>The captain level from which on the box holds this.</summary>
    public int? MinLevel;

    /// <summary>The probability of each rarity, from the lowest.</summary>
    public float[] Odds => [Probability_R1 ?? 0, Probability_R2 ?? 0, Probability_R3 ?? 0, Probability_R4 ?? 0, Probability_R5 ?? 0];
}
