using Zorth.Data;

namespace Zorth.Practice;

/// <summary>The player's balances; part of the account.</summary>
[Formerly("Purse")]
public sealed class WalletState
{
    public Dictionary<ResourceType.Type, int> Amounts = new()
    {
        [ResourceType.Type.HC] = 30,
    };

    /// <summary>The part of each balance that was bought for money.</summary>
    public Dictionary<ResourceType.Type, int> Bought = [];
}
