using Zorth.Tables;

namespace Zorth.Meta;

/// <summary>Where a thing is offered.</summary>
public interface IOffer
{
    /// <summary>Null where something else is taken for it.</summary>
    Price? Price { get; }

    void Buy();
}

/// <summary>What an information dialog may need to know besides the thing itself.</summary>
public record ItemInfoParams
{
    public IOffer? Offer { get; init; }

    /// <summary>How long until a reward can be had.</summary>
    public int DaysToAvailability { get; init; }

    /// <summary>Takes a reward that can be had now.</summary>
    public Action? Claim { get; init; }

    /// <summary>What is given for the thing.</summary>
    public InventoryItem? TransmuteFrom { get; init; }
}
