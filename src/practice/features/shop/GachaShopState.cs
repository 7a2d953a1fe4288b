using Zorth.Data;
using Zorth.Proto;
using Zorth.Rules.Tables;

namespace Zorth.Practice;

/// <summary>When the chests that take time can be had again, by their numbers; part of the account.</summary>
[Formerly("ChestClocks")]
public sealed class GachaShopState
{
    [Formerly("Next")]
    public Dictionary<uint, DateTimeOffset> NextAvailable = [];
}
