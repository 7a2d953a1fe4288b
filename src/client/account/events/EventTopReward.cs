namespace Zorth.Client.Accounts;

/// <summary>A reward that an event shows off: an item's text id or a resource's name.</summary>
public sealed record EventTopReward(string Reward, bool IsNew);
