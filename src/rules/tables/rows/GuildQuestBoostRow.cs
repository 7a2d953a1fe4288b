/*
 * Holds a guild quest boost's type, amount, price and display texts; ParentType can tie it to
 * another type.
 */
using Zorth.Data;

namespace Zorth.Rules.Tables;

public sealed partial class GuildQuestBoostRow : BaseRow
{
    public GuildQuestBoostType.Type Type;
    public uint Amount;
    public ResourceType.Type BuyCurrency;
    public int BuyPrice;
    public uint? GuildTokens;
    public string Name = "";
    public string? Description;
    public string? Icon;
    public GuildQuestBoostType.Type? ParentType;
}
