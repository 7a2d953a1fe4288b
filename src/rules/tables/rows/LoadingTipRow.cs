namespace Zorth.Rules.Tables;

/// <summary>A tip with the players it is for.</summary>
public sealed partial class LoadingTipRow : BaseRow
{
    public string TextID = "";
    public string? Icon;
    public int? MinLevel;
    public int? MaxLevel;
    public bool? IsInGuild;
    public bool? HasBuyableShip;
}
