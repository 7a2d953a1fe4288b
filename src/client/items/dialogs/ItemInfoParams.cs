using Zorth.Rules.Items;

namespace Zorth.Client.Items;

/// <summary>What an information dialog may need to know besides the thing itself.</summary>
public record ItemInfoParams
{
    /// <summary>On what terms the thing can be had, where it is bought or traded for.</summary>
    public Deal? Deal { get; init; }

    /// <summary>Instead of a number of days: it comes once all days of its week are open.</summary>
    public const int WithItsWeek = -9999;

    /// <summary>How long until a reward can be had.</summary>
    public int DaysToAvailability { get; init; }

    /// <summary>Takes a reward that can be had now.</summary>
    public Action? Claim { get; init; }

    /// <summary>What is given for the thing.</summary>
    public InventoryItem? TransmuteFrom { get; init; }
}
