namespace Zorth.Client.Accounts;

/// <summary>One of the best rewards that an event offers.</summary>
/// <param name="Reward">The text id of an item or the name of a resource.</param>
public sealed record EventTopReward(string Reward, bool IsNew);
