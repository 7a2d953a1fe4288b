namespace Zorth.Practice;

/// <summary>When chests with a waiting time can be had again, by their ids; part of the account.</summary>
[Formerly("ChestClocks")]
public sealed class GachaShopState
{
    [Formerly("Next")]
    public Dictionary<uint, DateTimeOffset> NextAvailable = [];
}
