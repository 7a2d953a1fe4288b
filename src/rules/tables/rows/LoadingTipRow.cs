namespace Zorth.Rules.Tables;

/// <summary>A tip on the loading screen, with conditions for the players who see it.</summary>
public sealed partial class LoadingTipRow : BaseRow
{
    public string TextID = "";
    public string? Icon;
    public int? MinLevel;
    public int? MaxLevel;
    public bool? IsInGuild;
    public bool? HasBuyableShip;
}
