using Zorth.Engine;

namespace Zorth.Rules.Tables;

public sealed partial class LeagueTierRow : BaseRow
{
    public uint TierID;
    public uint MinInfamy;
    public string Name = "";
    public string? Description;
    public uint LeagueNumber;
    public uint? TierNumber;
    public string? Icon;
    public Colour Color;
    public float? BattleRewardMultiplier;
}
