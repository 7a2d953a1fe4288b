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

    /// <summary>Finds the tier that an amount of infamy belongs to; null if it is less than any tier needs.</summary>
    public static LeagueTierRow? ForInfamy(uint infamy) => StaticData.LeagueTiers.Where(row => row.MinInfamy <= infamy).MaxBy(row => row.MinInfamy);
}
