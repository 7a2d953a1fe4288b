using Zorth.Rules.Items;

namespace Zorth.Client.Items;

/// <summary>Further parameters of the dialogs that show information about a thing.</summary>
public record ItemInfoParams
{
    /// <summary>The terms on which the thing can be bought or traded for; null if it can't.</summary>
    public Deal? Deal { get; init; }

    /// <summary>A special value of <see cref="DaysToAvailability"/>: the reward can be claimed once all days of its week are open.</summary>
    public const int AvailableWithWeek = -9999;

    /// <summary>The number of days until a reward can be claimed.</summary>
    public int DaysToAvailability { get; init; }

    /// <summary>Claims the reward; null if it can't be claimed from the dialog.</summary>
    public Action? Claim { get; init; }

    /// <summary>The item that is traded for the thing, if it is a trade.</summary>
    public InventoryItem? TransmuteFrom { get; init; }
}
