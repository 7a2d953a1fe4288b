namespace Zorth.Practice;

/// <summary>When the shop's chests with a waiting time are available again, by their ids; part of the account.</summary>
[Formerly("ChestClocks")]
public sealed class GachaShopState
{
    [Formerly("Next")]
    public Dictionary<uint, DateTimeOffset> NextAvailable = [];
}
